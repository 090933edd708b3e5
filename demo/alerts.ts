import { NOTIFY_MODE_PHONE, NOTIFY_MODE_PRINTER } from '@/lib/const/notify'
import type { OrderStatus } from '@/types/order'
import { answerRemind, currentDelivery, EDITED, orderTitle, WAITING, type DemoOrder } from './orders'
import { sendReminder } from './paidServices'
import { print, printingOf, serves } from './printers'
import { seconds, wait } from './time'
import type { Merchant } from './world'

/*
 * What the service does by itself, as the merchant's settings say: it answers customers who ask where their
 * order is, and warns the merchant about orders that are late, changed or in trouble.
 */

const replies: Partial<Record<OrderStatus, string>> = {
  delivery: '正在为您呼叫骑手，请稍候',
  pickup: '骑手已接单，正赶往门店取货',
  delivering: '骑手正在配送中，请保持电话畅通',
}

/** Prints an alert on an online ticket printer of the order's shop. If there is none, the alert is dropped. */
function printAlert(merchant: Merchant, order: DemoOrder, content: string) {
  const { tickets } = printingOf(merchant)
  const printer = tickets.find((each) => each.printer_status === 'online' && serves(each, order.shop_id))
  if (printer) print(merchant, printer, { kind: 'ticket', order: order.id, content })
}

function answerCustomer(merchant: Merchant, order: DemoOrder) {
  const isOn = (field: string) => Number(merchant.setting[field]) > 0
  const text = `${orderTitle(merchant, order)}顾客催单`
  if (isOn('auto_print_remind')) printAlert(merchant, order, text)
  if (isOn('auto_send_remind_sms') && currentDelivery(order)?.delivery_phone)
    sendReminder(merchant, 'sms', text)
  if (isOn('auto_reply_remind'))
    answerRemind(merchant, order, replies[order.status] ?? '商家正在准备您的订单，请稍候')
}

/** Warns the merchant about an order, on paper or by phone: the setting `field` says how. */
function warn(merchant: Merchant, order: DemoOrder, field: string, news: string) {
  const text = `${orderTitle(merchant, order)}${news}`
  const mode = Number(merchant.setting[field])
  if (mode === NOTIFY_MODE_PRINTER) printAlert(merchant, order, text)
  if (mode === NOTIFY_MODE_PHONE) sendReminder(merchant, 'vms', text)
}

async function remindOfReserved(merchant: Merchant, order: DemoOrder) {
  const { subscribe_send_notify_time: minutes, subscribe_send_notify_time_type: type } = merchant.setting
  const due = Number(type) === 1 ? order.send_time : order.delivery_time
  const left = (due - seconds()) / 60 - (Number(minutes) || 15)
  if (!order.is_subscribe || left < 0) return
  await wait(merchant, left)
  if (order.status === 'confirm') warn(merchant, order, 'subscribe_send_notify_type', '即将发单')
}

async function missCourier(merchant: Merchant, order: DemoOrder) {
  const delivery = currentDelivery(order)
  await wait(merchant, Number(merchant.setting.delivery_timeout_confirm_time))
  if (delivery?.status === WAITING) warn(merchant, order, 'delivery_timeout_confirm', '配送超时未接单')
}

/** The merchant gets a call if the courier who has accepted an order doesn't reach the shop within 15 minutes. */
async function hurryCourier(merchant: Merchant, order: DemoOrder) {
  await wait(merchant, 15)
  const isOn = Number(merchant.setting.arrive_shop_overtime_auto_call) > 0
  if (isOn && order.status === 'pickup')
    sendReminder(merchant, 'vms', `${orderTitle(merchant, order)}骑手超时未到店`)
}

/** Answers the customer or warns the merchant after an event of an order, such as "remind" or "expect". */
export function alertMerchant(merchant: Merchant, order: DemoOrder, event: string) {
  if (event === 'remind' && order.remind.at(-1)?.status === 0) answerCustomer(merchant, order)
  if (event === 'edit' && order.log.at(-1)?.text === EDITED)
    warn(merchant, order, 'order_edit_notify_type', '已修改')
  if (event === 'expect') warn(merchant, order, 'delivery_except', '配送异常')
  if (event === 'confirm') void remindOfReserved(merchant, order)
  if (event === 'delivery') void missCourier(merchant, order)
  if (event === 'pickup') void hurryCourier(merchant, order)
}
