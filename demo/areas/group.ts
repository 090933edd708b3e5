/*
 * Lets a shop hand several waiting orders to one courier trip: it lists candidates for the map,
 * shows the chosen orders with the couriers on offer, prices them together and sends them out. The
 * last three calls name their orders in `ids`, and `ordersOf` looks them up and checks them anew
 * each time, since an order may have moved on in between. The price call returns one `preId` per
 * order joined by "-", and the sending call matches them to the orders by position, so both calls
 * need `ids` in the same order.
 */
import type { GroupQuote, MapOrder, OrderGroup } from '@/types/group'
import { ACCOUNT_EMPTY, callProvider, moneyFor, quote, seedTerms } from '../deliveryPrices'
import { orderOf, showOrder, visibleOrders } from '../orderList'
import { serialOf, type DemoOrder } from '../orders'
import { needNotices } from '../paidServices'
import { refuse } from '../reply'
import { needAccess } from '../rights'
import { ownDelivery } from '../seed/logistics'
import { ridersOf, sendRider } from '../riders'
import { area, type Call } from '../service'
import { clock, dayName, seconds } from '../time'
import { accountsOf } from '../wallets'
import type { Merchant } from '../world'

/** Courier companies whose couriers carry several orders in one go. */
const carriers = ['dada', 'shunfeng', 'uupt', 'caosong', 'jdps']
/**
 * The limit is inclusive: ten orders pass, eleven are refused.
 */
const MOST = 10

/**
 * The map and `ordersOf` share this test, so an order offered on the map is refused later only if
 * its status or picker has changed meanwhile.
 */
const waits = ({ status, is_picker }: DemoOrder) => ['confirm', 'expect'].includes(status) && !is_picker

/** For each `filter_time`: whether an order was placed in the last `span` seconds, or is due in the next. */
const times: Record<string, (order: DemoOrder, span: number) => boolean> = {
  // With an infinite span the bound is minus infinity, so the age of an order no longer matters.
  order_time: ({ order_time }, span) => order_time > seconds() - span,
  // There is no lower bound, so orders whose time has already passed are kept as well.
  send_time: ({ send_time }, span) => send_time < seconds() + span,
  delivery_time: ({ delivery_time }, span) => delivery_time < seconds() + span,
  // The span plays no part here: what counts is that the order is a subscription and its delivery
  // day is named tomorrow.
  subscribe_time: ({ is_subscribe, delivery_time }) => is_subscribe > 0 && dayName(delivery_time) === '明天',
}

/** The orders that a call names. The ids keep the "e" of the second back end, whichever one is asked. */
function ordersOf(call: Call, shopId = call.fields.shop_id) {
  const { merchant, fields } = call
  // Splitting an empty text gives one empty piece. Dropping it makes missing `ids` an empty list,
  // which the next line refuses.
  const ids = (fields.ids ?? '').split(',').filter(Boolean)
  if (!ids.length) throw refuse('请选择订单')
  if (ids.length > MOST) throw refuse('最多可拼十单')
  const orders = ids.map((id) => orderOf({ ...call, root: 'main' }, id))
  // One order that no longer waits refuses the whole group, and its serial number tells staff
  // which one to drop.
  const gone = orders.find((order) => !waits(order))
  if (gone) throw refuse(`${serialOf(merchant, gone)}号订单已不在待配送，请刷新后重新选择`)
  // The form field is text, so the order's shop id is turned into text too. A missing shop id
  // equals none of them and is refused here.
  if (orders.some(({ shop_id }) => String(shop_id) !== shopId)) throw refuse('只能拼同一门店的订单')
  return orders
}

/** What a courier company charges for all orders together, or why it can't deliver them. */
function quoteAll(merchant: Merchant, group: DemoOrder[], logisticTag: string): GroupQuote {
  // Each order gets its own quote. If one of them has no amount, its code and message stand for
  // the group and no total is given.
  const quotes = group.map((order) => quote(merchant, order, { logisticTag }))
  const refused = quotes.find(({ amount }) => amount === undefined)
  if (refused) return { code: refused.code, message: refused.message }
  // Sums in hundredths and rounds, so that binary fractions don't leave a residue: 7.1 and 8.2
  // become 1530, which is divided by 100 to 15.3 below. A missing coupon counts as 0.
  const total = (field: 'amount' | 'coupon') =>
    Math.round(quotes.reduce((sum, each) => sum + Number(each[field] ?? 0) * 100, 0))
  // The first order can speak for all, because `ordersOf` lets through neither an empty list nor
  // orders of different shops. The balance is compared with the undivided total, so it must be in
  // hundredths too.
  const balance = moneyFor(merchant, group[0]!.shop_id, logisticTag)
  return {
    amount: total('amount') / 100,
    coupon: total('coupon') / 100,
    preId: quotes.map(({ preId }) => preId).join('-'),
    dispatch_type: quotes[0]!.dispatch_type,
    ...(balance < total('amount') && { code: ACCOUNT_EMPTY, message: '账号余额不足' }),
  }
}

export default area(({ orders }) => {
  orders.get('/group/data/', ({ merchant, account, fields, root }): MapOrder[] => {
    const { filter_time = '', filter_interval, shop_id } = fields
    // Hours become seconds: "2" gives 7200. A missing interval gives NaN and "0" gives 0, and both
    // fall back to Infinity, which means no time limit.
    const span = Number(filter_interval) * 3600 || Infinity
    // An unknown or missing `filter_time` finds no test, and the optional call then yields
    // undefined, so the map stays empty.
    return visibleOrders(merchant, account, root === 'eleme', { shop_id })
      .filter((order) => waits(order) && times[filter_time]?.(order, span))
      .map((order) => ({
        id: order.id,
        sn: serialOf(merchant, order),
        is_subscribe: order.is_subscribe,
        order_tags: order.order_tags,
        longitude: order.longitude,
        latitude: order.latitude,
        gcj02_longitude: order.gcj02_longitude,
        gcj02_latitude: order.gcj02_latitude,
      }))
  })

  orders.get('/group/groups/', (call): OrderGroup => {
    const { merchant, fields } = call
    // The shop's own riders appear as one more entry beside the courier companies, and only if the
    // shop has riders. The sending call recognises them by the tag "rider".
    const own = { id: Number(fields.shop_id) * 10, tag: 'rider', name: ownDelivery.rider! }
    return {
      // The courier delivers the nearest order first.
      orders: ordersOf(call)
        .toSorted((a, b) => a.delivery_distance - b.delivery_distance)
        .map((order) => {
          const { id, sn, address, real_name, phone } = showOrder(merchant, order)
          const delivery_time = `${dayName(order.delivery_time)} ${clock(order.delivery_time)}`
          return { id, sn, address, real_name, phone, delivery_time }
        }),
      logistics: [
        ...accountsOf(merchant, Number(fields.shop_id))
          .filter(({ tag }) => carriers.includes(tag))
          .map(({ id, tag, name }) => ({ id, tag, name, is_default: tag === 'dada' ? 1 : 0 })),
        ...(ridersOf(merchant, [fields.shop_id!]).length ? [own] : []),
      ],
    }
  })

  orders.get('/group/amount/', async (call): Promise<GroupQuote> => {
    const { merchant, fields } = call
    const logisticTag = fields.logistic_tag ?? ''
    // A courier company without terms for this merchant answers without delay.
    const { delay = 0 } = merchant.part(seedTerms)[logisticTag] ?? {}
    // The orders are looked up after the wait, so the quote reflects their state at the time of
    // the answer.
    await new Promise((resolve) => setTimeout(resolve, delay))
    return quoteAll(merchant, ordersOf(call), logisticTag)
  })

  orders.post('/group/sends/', (call) => {
    needAccess(call.account, 4)
    const { merchant, fields } = call
    // This call names the shop in `shopId`, not in `shop_id` as the others do, so it is handed to
    // `ordersOf` explicitly.
    const { shopId = '', logistic_tag: logisticTag = '', rider_id = '', remark } = fields
    const group = ordersOf(call, shopId)
    // Own riders have no price and no `preId`, so this path leaves before quoting.
    if (logisticTag === 'rider') return sendRider(merchant, group, rider_id, { remark })
    // All prices are asked for first: a courier is called for all orders or for none.
    const { code, message = '' } = quoteAll(merchant, group, logisticTag)
    if (code) throw refuse(message, Number(code))
    // Asked once for the whole group ahead of the loop, while no courier has been called yet.
    needNotices(merchant, group.length)
    // "a-b" gives "a" to the first order and "b" to the second. An order without a counterpart is
    // sent with an empty `preId`.
    const promises = fields.preId?.split('-') ?? []
    for (const [at, order] of group.entries()) {
      const wishes = { logisticTag, preId: promises[at] ?? '', remark: remark ?? '' }
      const refusal = callProvider(merchant, order, wishes, `${seconds()} ${fields.ids}`)
      if (refusal) return refusal
    }
  })
})
