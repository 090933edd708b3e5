/*
 * Answers calls about what a merchant's orders earned: today's total, settled and unsettled sums,
 * a paged list of bills and the orders in one bill. Apart from today's total, each answer starts
 * at `billed`, which checks the right to see amounts and yields finished orders. `inPeriod`
 * narrows these by day and `billsOf` groups them. Bills are not stored but worked out anew on each
 * call, so their ids must come out the same each time.
 */
import dayjs from 'dayjs'
import type { DemoOrder } from '../orders'
import { sourceId } from '../orderDetail'
import { visibleOrders } from '../orderList'
import { found, pageOf } from '../reply'
import { soldOn } from '../report'
import { needAmounts } from '../rights'
import { shopWith } from '../shops'
import { area, type Call } from '../service'
import { seconds, stamp } from '../time'

/** The orders of a day are settled together, this many days later. */
const SETTLED_AFTER = 2

const dayOf = ({ ctime }: DemoOrder) => stamp(ctime).slice(0, 10)
/**
 * Adds up whole fen and divides once at the end, so 1250 and 399 give "16.49". An empty list gives
 * "0.00".
 */
const yuan = (orders: DemoOrder[]) =>
  (orders.reduce((sum, { balance_price }) => sum + Number(balance_price), 0) / 100).toFixed(2)
/**
 * Whole days are compared, so the orders of one day change sides together: on the 13th those of
 * the 10th are settled and those of the 11th are not.
 */
const isSettled = ({ ctime }: DemoOrder) =>
  dayjs.unix(ctime).startOf('day').isBefore(dayjs().startOf('day').subtract(SETTLED_AFTER, 'day'))

/**
 * The finished orders of the account's shops, the newest first. Bills hold no others, as they may still be cancelled.
 * Only for staff who may see amounts.
 */
function billed({ merchant, account }: Call) {
  needAmounts(account)
  const orders = [false, true].flatMap((isSecond) => visibleOrders(merchant, account, isSecond, {}))
  // The two lists are only joined end to end, so they need sorting here. Bills and their orders
  // keep this order later on.
  return orders.filter(({ status }) => status === 'done').sort((one, other) => other.ctime - one.ctime)
}

/** The billed orders in the period that a call names. */
function inPeriod(call: Call) {
  const { type, start_time = '', end_time = '' } = call.fields
  const days = dayjs.unix(seconds()).startOf('day')
  const from: Record<string, string> = {
    7: days.subtract(6, 'day').format('YYYY-MM-DD'),
    30: days.startOf('month').format('YYYY-MM-DD'),
    9999: start_time,
  }
  const first = from[type ?? ''] ?? ''
  // Days can be compared as text because year, month and day come in that order with fixed widths.
  return billed(call).filter(
    (order) => dayOf(order) >= first && (type !== '9999' || dayOf(order) <= end_time),
  )
}

/** A bill holds the orders of one shop on one day. */
function billsOf(orders: DemoOrder[]) {
  const bills = new Map<string, DemoOrder[]>()
  for (const order of orders) {
    // Day 2030-01-05 and shop 7 give "203001057". The day always fills the first eight digits, so
    // two different pairs can't share an id.
    const id = `${dayOf(order).replaceAll('-', '')}${order.shop_id}`
    bills.set(id, [...(bills.get(id) ?? []), order])
  }
  return bills
}

/** What the merchant's orders earned. */
export default area(({ goods }) => {
  goods.post('/order/today/', (call) => {
    needAmounts(call.account)
    const orders = soldOn({ ...call, fields: {} })
    return { total_price: yuan(orders), total_order: orders.length }
  })
  goods.post('/order/count/', (call) => {
    const orders = inPeriod(call)
    return {
      balance_total_price: yuan(orders.filter((order) => !isSettled(order))),
      balanced_total_price: yuan(orders.filter(isSettled)),
    }
  })
  goods.post('/order/list/', (call) => {
    const side = call.fields.is_balance === '1'
    const orders = inPeriod(call).filter((order) => isSettled(order) === side)
    const bills = [...billsOf(orders)].map(([id, own]) => ({
      id,
      shop_name: shopWith(call.merchant, own[0]!.shop_id).title,
      ctime: dayOf(own[0]!),
      total: own.length,
      total_fee: yuan(own),
    }))
    const { data } = pageOf(bills, { page: call.fields.page, count: call.fields.pagesize }, 20)
    // The totals cover every bill in the period, while `data` holds one page of them.
    return { count: { total_price: yuan(orders), total_order: orders.length }, data }
  })
  goods.post('/order/detail/', (call) => {
    const { fields } = call
    // The search covers all billed orders, as a bill is named by its id alone and may lie outside
    // any period.
    const orders = found(billsOf(billed(call)).get(fields.id ?? ''), '账单不存在')
    return pageOf(orders, { page: fields.page, count: fields.pagesize }, 20).data.map((order) => ({
      source_order_id: sourceId(order),
      pay_time: stamp(order.ctime),
      total_fee: yuan([order]),
      goods: order.goods.map(({ goods_name, number, goods_price }) => ({
        goods_name,
        number,
        amount: ((Number(goods_price) * Number(number)) / 100).toFixed(2),
      })),
    }))
  })
})
