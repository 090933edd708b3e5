import dayjs from 'dayjs'
import type { DemoOrder } from '../orders'
import { sourceId } from '../orderDetail'
import { found, pageOf } from '../reply'
import { shopWith } from '../shops'
import { area, type Call } from '../service'
import { seconds, stamp } from '../time'
import type { Merchant } from '../world'

/** Orders are settled so many days after they came. */
const SETTLED_AFTER = 2

const dayOf = ({ ctime }: DemoOrder) => stamp(ctime).slice(0, 10)
const yuan = (orders: DemoOrder[]) =>
  (orders.reduce((sum, { balance_price }) => sum + Number(balance_price), 0) / 100).toFixed(2)
const isSettled = ({ ctime }: DemoOrder) => dayjs.unix(ctime).isBefore(dayjs().subtract(SETTLED_AFTER, 'day'))

const earning = ({ orders }: Merchant) => orders.filter(({ status }) => status !== 'cancel')

/** Those of the period that a call names. */
function inPeriod({ merchant, fields }: Call) {
  const { type, start_time = '', end_time = '' } = fields
  const days = dayjs.unix(seconds()).startOf('day')
  const from: Record<string, string> = {
    7: days.subtract(6, 'day').format('YYYY-MM-DD'),
    30: days.startOf('month').format('YYYY-MM-DD'),
    9999: start_time,
  }
  const first = from[type ?? ''] ?? ''
  return earning(merchant).filter(
    (order) => dayOf(order) >= first && (type !== '9999' || dayOf(order) <= end_time),
  )
}

/** Each shop's orders of one day make a bill. */
function billsOf(orders: DemoOrder[]) {
  const bills = new Map<string, DemoOrder[]>()
  for (const order of orders) {
    const id = `${dayOf(order).replaceAll('-', '')}${order.shop_id}`
    bills.set(id, [...(bills.get(id) ?? []), order])
  }
  return bills
}

/** What the merchant's orders earned. */
export default area(({ goods }) => {
  goods.post('/order/today/', ({ merchant }) => {
    const orders = earning(merchant).filter((order) => dayOf(order) === stamp(seconds()).slice(0, 10))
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
      shop_name: own[0]!.shop_id ? shopWith(call.merchant, own[0]!.shop_id).title : '未分配门店',
      total: own.length,
      total_fee: yuan(own),
    }))
    const { data } = pageOf(bills, { page: call.fields.page, count: call.fields.pagesize }, 20)
    return { count: { total_price: yuan(orders), total_order: orders.length }, data }
  })
  goods.post('/order/detail/', ({ merchant, fields }) => {
    const orders = found(billsOf(earning(merchant)).get(fields.id ?? ''), '账单不存在')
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
