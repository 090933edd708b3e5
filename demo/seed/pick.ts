import type { OrderGoods } from '@/types/order'
import type { PickJob } from '../pick'
import type { Random } from '../random'
import { seconds } from '../time'
import type { Merchant } from '../world'

/** How goods are made ready for the customer, by a part of their name. */
export const machining: [part: string, note: string][] = [
  ['法棍', '切片装袋'],
  ['欧包', '切片装袋'],
  ['可颂', '复热 2 分钟'],
  ['花束', '剪根后包保水棉'],
]

/** Every platform calls one goods the same, whatever ids it gives it. */
export const titleOf = ({ goods_name, sku_attributes = [] }: OrderGoods) =>
  [goods_name, ...sku_attributes.map(({ name }) => name)].join(' ')

/** The pickers of a merchant, with what they picked so far. */
export function seedPick({ accounts, orders }: Merchant, random: Random) {
  const jobs = new Map<string, PickJob>()
  const job = (picker: PickJob['picker'], claimed: number): PickJob => ({
    picker,
    claimed,
    batch: '',
    picked: new Set(),
    missing: new Map(),
  })

  for (const { id, status, meal_status, goods, log } of orders) {
    if (!meal_status || !['delivering', 'done'].includes(status)) continue
    const claimed = log[1]!.time + random.int(20, 180)
    const begun = claimed + random.int(10, 90)
    const past = { ...job(random.pick(accounts), claimed), begun, done: begun + random.int(90, 420) }
    if (random.chance(0.1)) past.missing.set(titleOf(goods[0]!), 1)
    jobs.set(id, past)
  }
  const waiting = orders.filter(({ status }) => status === 'confirm').slice(4)
  for (const [at, { id }] of waiting.slice(0, 5).entries()) {
    jobs.set(id, job(accounts[at < 3 ? 0 : at % accounts.length]!, seconds() - random.int(10, 90)))
  }

  return {
    /** By order id. */
    jobs,
    nextBatch: 101,
  }
}
