/*
 * Sends several orders out together: one call sorts the chosen orders by shop and lists the
 * courier accounts each shop can use, the other prices them all with one courier company. Both
 * take the orders from the comma-separated `ids`.
 */
import type { BatchQuote, BatchSendGroup } from '@/types/delivery'
import { quote, seedTerms } from '../logistics'
import { orderOf } from '../orderList'
import { refuse } from '../reply'
import { ownDelivery, seedWallets } from '../seed/logistics'
import { area, type Call } from '../service'

const ordersOf = (call: Call) => (call.fields.ids ?? '').split(',').map((id) => orderOf(call, id))

/** Several orders that go out together. */
export default area(({ orders }) => {
  orders.post('/delivery/getsOrderSendInfo/', (call): BatchSendGroup[] => {
    const wanted = ordersOf(call)
    const accounts = call.merchant.part(seedWallets).providers
    const { rider, other } = ownDelivery
    // The merchant's own ways to deliver need no account with a company, hence id 0. They are
    // offered for every shop.
    const own = Object.entries({ rider, other }).map(([tag, name]) => ({ id: 0, tag, name: name! }))
    // Starts from the shops, so groups follow their order; shops without a chosen order drop out
    // at the end.
    return call.merchant.shops
      .map((shop) => ({
        shop: { title: shop.title },
        orders: wanted.filter(({ shop_id }) => shop_id === shop.id).map(({ id }) => ({ id })),
        logistic: [
          ...accounts
            .filter(({ shop_id }) => shop_id === shop.id)
            .map(({ id, tag, name }) => ({ id, tag, name })),
          ...own,
        ],
      }))
      .filter((group) => group.orders.length)
  })

  orders.post('/delivery/multiAmount/', async (call): Promise<BatchQuote> => {
    const { merchant, fields } = call
    const logisticTag = fields.logistic_tag ?? ''
    // A tag without terms is quoted without waiting.
    const { delay = 0 } = merchant.part(seedTerms)[logisticTag] ?? {}
    await new Promise((resolve) => setTimeout(resolve, delay))
    const quotes = ordersOf(call).map((order) => {
      const { amount, fee, coupon, preId, distance, distance_fmt, message } = quote(merchant, order, {
        logisticTag,
      })
      // One order that can't be priced refuses the whole batch, and the message names it by its
      // `sn`.
      if (amount === undefined) throw refuse(`${order.sn}号订单${message}`)
      return { order_id: order.id, amount, fee, coupon, preId, distance, distance_fmt }
    })
    const total = (field: 'fee' | 'coupon') => quotes.reduce((sum, each) => sum + Number(each[field] ?? 0), 0)
    // The coupon total is multiplied by 100 and the fee total isn't. Rounding removes
    // floating-point remains: 1.1 + 2.2 gives 330, not 330.00000000000006.
    return {
      total_fee: total('fee'),
      total_coupon: Math.round(total('coupon') * 100),
      orders: quotes.map(({ fee: _fee, coupon: _coupon, ...row }) => row),
    }
  })
})
