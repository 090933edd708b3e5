import type { Key } from '@/components/kit/choices'
import type { MakerLevel } from '@/types/make'
import { listOf } from '@/utils/data'
import { toFen, toYuan } from '@/utils/money'

/** Shown instead of a limit of 0, on the level that all makers start with. */
export const UNLIMITED = '不限制'

/** The fields of a level's card, as typed and chosen. */
interface LevelForm {
  name: string
  members: Key[]
  order_number: string | number
  /** In yuan. */
  amount: string | number
}

export function readLevel(level?: MakerLevel): LevelForm {
  if (!level) return { name: '', members: [], order_number: '', amount: '' }
  const { name, account_list, order_number, amount, disable_del } = level
  const shown = (limit: string | number) =>
    Number(disable_del) > 0 && Number(limit) === 0 ? UNLIMITED : limit
  return {
    name,
    members: listOf(account_list).map(({ account_id }) => account_id),
    order_number: shown(order_number),
    amount: shown(toYuan(amount)),
  }
}

/** Digits typed into a field that shows "不限制" replace that text. */
export const typedOver = (limit: string | number, typed: string | number) =>
  limit === UNLIMITED && typed !== UNLIMITED ? String(typed).replaceAll(/[^\d.]/g, '') : typed

/** An empty field is sent as null, because 0 would remove the limit. */
function limitOf(typed: string | number, read: (text: string) => number) {
  if (typed === UNLIMITED) return 0
  const limit = read(String(typed))
  return Number.isNaN(limit) ? null : limit
}

export const levelFields = ({ name, members, order_number, amount }: LevelForm) => ({
  name,
  order_number: limitOf(order_number, Number.parseInt),
  amount: limitOf(amount, (text) => toFen(Number.parseFloat(text))),
  account_ids: members.join(','),
})
