import type { AccountInfo } from '@/types/account'
import type { GoodsSku } from '@/types/goods'
import type { OrderGoods } from '@/types/order'
import type { DemoOrder } from '../orders'
import type { PickJob } from '../pick'
import type { Random } from '../random'
import { accessShops } from '../rights'
import { seconds } from '../time'
import type { Merchant } from '../world'

const MINUTE = 60

/** How goods are made ready for the customer, by a part of their name. */
export const machining: [part: string, note: string][] = [
  ['法棍', '切片装袋'],
  ['欧包', '切片装袋'],
  ['可颂', '复热 2 分钟'],
  ['花束', '剪根后包保水棉'],
]

/** The name by which a goods is known when it is picked: its ids differ from platform to platform. */
export const titleOf = ({ goods_name, sku_attributes = [] }: OrderGoods) =>
  [goods_name, ...sku_attributes.map(({ name }) => name)].join(' ')

/** The pickers of a merchant, with what they have picked so far and what they will pick next. */
export function seedPick(merchant: Merchant, random: Random) {
  const { accounts, orders } = merchant
  const jobs = new Map<string, PickJob>()
  const take = (picker: AccountInfo, { id }: DemoOrder, own: Partial<PickJob>) =>
    jobs.set(id, { picker, claimed: 0, batch: '', picked: new Set(), missing: new Map(), ...own })
  const worksFor = (account: AccountInfo, { shop_id }: DemoOrder) =>
    accessShops(merchant, account).some(({ id }) => id === shop_id)

  // Orders confirmed in the last two minutes have no picker yet, even if these records are made late.
  const known = orders.filter(({ log }) => log[1] && log[1].time < seconds() - 2 * MINUTE)
  for (const order of known.filter(({ status }) => ['delivering', 'done'].includes(status))) {
    const pickers = accounts.filter((account) => worksFor(account, order))
    if (!order.meal_status || !pickers.length) continue
    const claimed = order.log[1]!.time + random.int(20, 180)
    const begun = claimed + random.int(10, 90)
    const missing = new Map(random.chance(0.1) ? [[titleOf(order.goods[0]!), 1]] : [])
    take(random.pick(pickers), order, { claimed, begun, done: begun + random.int(60, 330), missing })
  }
  for (const account of accounts) {
    const isFree = (order: DemoOrder) =>
      order.status === 'confirm' && !order.meal_status && !jobs.has(order.id) && worksFor(account, order)
    for (const order of known.filter(isFree).slice(0, 3)) {
      take(account, order, { claimed: seconds() - random.int(10, 90) })
    }
  }

  return {
    /** Orders that were claimed or picked, by their id. */
    jobs,
    nextBatch: 101,
    /** The former stock of goods that were reported missing, by their titles. */
    soldOut: new Map<string, GoodsSku['stock']>(),
  }
}
