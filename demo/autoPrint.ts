import { COULD_TYPE_A4 } from '@/lib/const/printer'
import type { DemoOrder } from './orders'
import { print, printingOf, serves } from './printers'
import type { PrintJob } from './seed/printers'
import { seconds, wait } from './time'
import type { Merchant } from './world'

/*
 * The service prints new orders by itself, as the merchant's print settings say: tickets, A4 pages and labels.
 */

type Device = Parameters<typeof print>[1]

const ruleOf = ({ setting }: Merchant, field: string) => Number(setting[field] || 0)

/** Prints an order on devices of its shop, or on one of them. Returns whether any of them could print. */
function printOn(
  merchant: Merchant,
  order: DemoOrder,
  kind: PrintJob['kind'],
  devices: Device[],
  onlyOne = false,
) {
  const able = devices.filter((device) => device.printer_status === 'online' && serves(device, order.shop_id))
  const { jobs } = printingOf(merchant)
  const load = ({ id }: Device) => jobs.filter(({ device }) => device === id).length
  const chosen = onlyOne ? able.toSorted((a, b) => load(a) - load(b)).slice(0, 1) : able
  for (const device of chosen) print(merchant, device, { kind, order: order.id })
  return chosen.length > 0
}

/**
 * Prints an order's ticket in its shop. With the setting `print_cluster` the shop's printers take turns. Returns whether
 * any of them could print.
 */
export function printTicket(merchant: Merchant, order: DemoOrder) {
  const isSpread = ruleOf(merchant, 'print_cluster') > 0
  const isPrinted = printOn(merchant, order, 'ticket', printingOf(merchant).tickets, isSpread)
  if (isPrinted) order.print_num += 1
  return isPrinted
}

const isGone = ({ status }: DemoOrder) => ['cancel', 'delete', 'done'].includes(status)

/** Prints a new order at once, or a reserved one when it is due, if the merchant has set so with `field`. */
async function whenDue(merchant: Merchant, order: DemoOrder, field: string, printIt: () => void) {
  if (!order.is_subscribe || !ruleOf(merchant, field)) return printIt()
  const isArrival = ruleOf(merchant, `${field}_time_type`) === 2
  const due = isArrival ? order.delivery_time : order.send_time
  const minutes = ruleOf(merchant, `${field}_time`)
  await wait(merchant, Math.max((due - seconds()) / 60 - (minutes > 0 ? minutes : 60), 0))
  if (!isGone(order)) printIt()
}

function printPages(merchant: Merchant, order: DemoOrder) {
  const { boxes, eleme_printer } = printingOf(merchant)
  // 饿了么 may print its orders itself, on the same printers.
  const isOwn = order.channel_tag !== 'eleme' || order.is_hand > 0 || eleme_printer > 0
  // No client waits for a reply, so a failure goes into the order's log.
  if (ruleOf(merchant, 'auto_print') && isOwn && !printTicket(merchant, order))
    order.log.push({ time: seconds(), text: '自动打印失败：门店没有可用的打印机' })
  const papers = boxes.filter(({ type }) => Number(type) === COULD_TYPE_A4)
  if (ruleOf(merchant, 'print_cloud') && printOn(merchant, order, 'a4', papers)) order.print_num += 1
}

function printLabels(merchant: Merchant, order: DemoOrder) {
  if (!ruleOf(merchant, 'auto_print_label')) return
  const { labels } = printingOf(merchant)
  if (printOn(merchant, order, 'label', labels)) order.label_print_count = (order.label_print_count ?? 0) + 1
}

/** Prints an order that has just come in. */
export function printNew(merchant: Merchant, order: DemoOrder, event: string) {
  if (event !== 'created') return
  void whenDue(merchant, order, 'auto_subscribe_print', () => printPages(merchant, order))
  void whenDue(merchant, order, 'auto_subscribe_label_print', () => printLabels(merchant, order))
}

/** Prints the ticket of an order that another shop has taken over, if the merchant wants that. */
export function printMoved(merchant: Merchant, order: DemoOrder) {
  if (ruleOf(merchant, 'check_auto_print')) printTicket(merchant, order)
}
