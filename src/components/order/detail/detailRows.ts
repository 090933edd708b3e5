/*
 * Turns an order record into label and text rows for the income, invoice, delivery and order parts
 * of its page. Each builder lists its rows in display order, with a condition before those that
 * may be absent, and `rows` drops the ones whose condition failed. Amounts arrive in fen and are
 * shown in yuan.
 */
import type { DetailRow } from '@/components/kit/DetailRows.vue'
import type { OrderDetail } from '@/types/orderDetail'
import { dateFormat } from '@/utils/date'
import { toYuan } from '@/utils/money'
import { above0 } from '@/components/order/card/orderFacts'

/**
 * The falsy members are what `condition && row` leaves behind when a field is false, empty or
 * undefined.
 */
type Row = DetailRow | false | '' | undefined
/**
 * Only the row itself is tested, not its text, so a row with an amount of 0 stays.
 */
const rows = (...each: Row[]) => each.filter((row) => !!row) as DetailRow[]

/**
 * A missing amount gives 0 as well, so the rows that are shown in any case never lack a value.
 */
const amount = (fen: unknown) => (above0(fen) ? toYuan(fen as number) : 0)

/** What the customer paid, and how much of it the merchant gets. */
export const incomeRows = ({ total_price, fee = {}, balance_price }: OrderDetail) =>
  rows(
    above0(total_price) && { label: '订单原价', text: amount(total_price) },
    above0(fee.send_fee) && { label: '配送费', text: amount(fee.send_fee) },
    above0(fee.package_fee) && { label: '餐盒费', text: amount(fee.package_fee) },
    { label: '顾客实付', text: amount(fee.user_fee) },
    above0(fee.coupon_fee) && { label: '活动补贴', text: `-${amount(fee.coupon_fee)}` },
    { label: '商家实收', text: amount(balance_price) },
  )

export const invoiceRows = ({ invoice_title: title, taxer_id: id }: OrderDetail) =>
  rows(title && { label: '抬头', text: title }, id && { label: '税号', text: id })

/** Rows about the current delivery; none if there is no delivery. */
export function deliveryRows({ delivery, status, finished_time }: OrderDetail) {
  // An empty delivery object counts as no delivery, because the id decides.
  if (!delivery?.id) return []
  const { track, logistic_name, send_fee, tip, delivery_name, delivery_phone } = delivery
  // The fee is compared with undefined, so a free delivery still gets its row, while a tip has to
  // be above 0. The finishing time needs the status "done" too, even if the record already has
  // one.
  return rows(
    track && { label: '配送状态', text: track },
    logistic_name && { label: '配送方式', text: logistic_name },
    send_fee !== undefined && { label: '配送费用', text: toYuan(send_fee) },
    above0(tip) && { label: '追加小费', text: toYuan(tip) },
    delivery_name && { label: '骑手姓名', text: delivery_name },
    delivery_phone && { label: '骑手电话', text: delivery_phone, tap: 'dial' },
    status === 'done' && finished_time && { label: '完成时间', text: finished_time },
  )
}

/** Seconds: an order that is expected this soon after it was placed is to be delivered at once. */
const AT_ONCE = 60

/** When the customer expects the order, or picks it up. */
function expected(order: OrderDetail) {
  const { is_picker, picker_time, delivery_time, order_time } = order
  if (above0(is_picker)) {
    // `picker_time` is in seconds and Date takes milliseconds. Without a pickup time the value
    // computed here goes unused, as the next line then leaves that part out.
    const time = order.picker_time_format || dateFormat(new Date(Number(picker_time) * 1000), 'hh:mm')
    return `到店自提${above0(picker_time) ? ` · 预计${time}自提` : ''}`
  }
  // An order placed at 1000 and due at 1030 is 30 seconds apart, so it is at once; due at 1060 it
  // shows its formatted time. If either time is undefined, the difference is NaN, the comparison
  // is false and the formatted time is used.
  const isNow = Number(delivery_time) - Number(order_time) < AT_ONCE
  return isNow ? '立即送达' : order.delivery_time_format
}

export function orderRows(order: OrderDetail) {
  const { shop_name, source_id, order_time_format } = order
  // May be undefined when the record has no formatted delivery time; the row is then left out.
  const time = expected(order)
  return rows(
    shop_name && { label: '配送门店', text: shop_name },
    time && { label: '期望送达', text: time },
    source_id && { label: '订单编号', text: source_id, tap: 'copy' },
    order_time_format && { label: '下单时间', text: order_time_format },
  )
}
