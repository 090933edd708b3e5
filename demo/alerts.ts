import { NOTIFY_MODE_PHONE, NOTIFY_MODE_PRINTER } from '@/lib/const/notify'
import type { OrderStatus } from '@/types/order'
import { answerRemind, currentDelivery, EDITED, orderTitle, type DemoOrder } from './orders'
import { sendReminder } from './paidServices'
import { print, printingOf, serves } from './printers'
import type { Merchant } from './world'

/*
 * What the service does by itself when a customer asks where an order is, or when something of an order must not be
 * overlooked, as the merchant's settings say.
 */

const replies: Partial<Record<OrderStatus, string>> = {
  delivery: '正在为您呼叫骑手，请稍候',
  pickup: '骑手已接单，正赶往门店取货',
  delivering: '骑手正在配送中，请保持电话畅通',
}

/** On a ticket printer of the order's shop that works; without one nobody reads it. */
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

/** Acts on what has just happened to an order, by the event of its push. */
export function alertMerchant(merchant: Merchant, order: DemoOrder, event: string) {
  if (event === 'remind' && order.remind.at(-1)?.status === 0) return answerCustomer(merchant, order)
  const isEdited = event === 'edit' && order.log.at(-1)?.text === EDITED
  const field = isEdited ? 'order_edit_notify_type' : event === 'expect' && 'delivery_except'
  if (!field) return
  const text = `${orderTitle(merchant, order)}${isEdited ? '已修改' : '配送异常'}`
  const mode = Number(merchant.setting[field])
  if (mode === NOTIFY_MODE_PRINTER) printAlert(merchant, order, text)
  if (mode === NOTIFY_MODE_PHONE) sendReminder(merchant, 'vms', text)
}
