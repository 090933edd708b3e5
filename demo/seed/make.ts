import { isSuperAdmin } from '@/utils/access'
import type { DemoLevel, MakeJob, PayRule } from '../make'
import type { Random } from '../random'
import { seconds } from '../time'
import type { Merchant } from '../world'
import { goodsPicture } from './goods'

const MINUTE = 60

/** What the production service knows of a merchant, with what was made so far. */
export function seedMake(merchant: Merchant, random: Random) {
  const makers = merchant.accounts.filter((account) => !isSuperAdmin(account))
  const ids = makers.map(({ id }) => String(id))
  const levels: DemoLevel[] = [
    { id: 1, name: '普通制作员', most: 0, dearest: 0, isFixed: true, staff: ids.slice(1) },
  ]
  if (merchant.shops.length) {
    levels.push({ id: 2, name: '高级裱花师', most: 5, dearest: 80_000, staff: ids.slice(0, 1) })
  }
  const rules: Record<number, PayRule> = {
    1: { all: 500, levels: { 1: 400, 2: 800 } },
    2: { all: 5, levels: { 1: 4, 2: 8 } },
  }
  const jobs = new Map<string, MakeJob>()

  const left = merchant.orders.filter(({ status }) => ['done', 'delivering', 'pickup'].includes(status))
  for (const { id, confirm_time, ctime, goods } of makers.length ? left : []) {
    const begun = Math.min((confirm_time || ctime) + random.int(0, 5) * MINUTE, seconds() - 10 * MINUTE)
    const done = Math.min(begun + random.int(6, 45) * MINUTE, seconds())
    const photos = goods.slice(0, 1).map((line) => goodsPicture({ id: Number(line.id), drawing: 'cake' }))
    jobs.set(id, { maker: random.pick(makers), begun, done, photos, pay: 500 })
  }

  return {
    isOpen: false,
    setting: {
      dispatch_type: 1,
      performance_type: 1,
      performance_rule_type: 1,
      account_bind_type: 2,
      is_upload_media: 2,
      upload_done_photo: 1,
      show_today_order: 2,
    },
    rules,
    levels,
    nextLevel: 3,
    /** By account id, 1: on duty, 2: off duty. Accounts that aren't in here are on duty. */
    duty: {} as Record<string, number>,
    /** Orders that somebody makes or has made, by their id. */
    jobs,
  }
}
