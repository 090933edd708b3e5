import { orderRoot } from '@/api/orderRoot'
import type { BatchProvider, BatchQuote, BatchQuoteRow } from '@/types/delivery'
import { listOf } from '@/utils/data'
import { toFen } from '@/utils/money'

/** These have no price for several orders at once: own riders, other couriers, customers who pick up. */
const unpriced = ['other', 'rider', 'picker']
export const isPriced = ({ tag }: BatchProvider) => !unpriced.includes(tag)

/** Each order's own row of a quote, in the order of `ids`; undefined if one of the orders has no price. */
export function quotedOrders(ids: string[], quote?: BatchQuote) {
  // All ids belong to the same back end, so the number alone identifies an order.
  const number = (id: string | number) => orderRoot(id).orderId
  const quoted = listOf(quote?.orders)
  const rows = ids.map((id) => quoted.find(({ order_id }) => number(order_id) === number(id)))
  return rows.length && rows.every((row) => !!row) ? rows : undefined
}

/** The request that sends one order to the courier company chosen for its group. */
export function batchRequest(
  id: string,
  { id: logisticId, tag: logisticTag }: BatchProvider,
  row: BatchQuoteRow,
) {
  const { baseUrl, orderId } = orderRoot(id)
  const price = { amount: toFen(row.amount), preId: row.preId ?? '' }
  const fields = { id: orderId, ...price, logisticId, logisticTag, isNotify: false, sendMode: 'batch' }
  return { url: `${baseUrl}/delivery/submit/`, fields }
}
