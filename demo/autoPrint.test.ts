/*
 * Checks which orders the demo service prints or confirms by itself. Settings are written to the
 * merchant first, then receive brings in an order, and printed lists the kinds of its print jobs.
 * A demo minute lasts one millisecond here, so waits of nearly an hour pass quickly.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { SettingConfig } from '@/types/setting'
import * as life from './orders'
import { printingOf } from './printers'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { startDemo } from './testing'
import { seconds, seedPace } from './time'
import type { Merchant } from './world'

let merchant: Merchant
const random = createRandom('print')

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
  merchant.part(seedPace).minute = 1
})

function receive(own: Partial<life.DemoOrder> = {}) {
  const order = newOrder(merchant, random, { channel_tag: 'velmora', is_subscribe: 0, shop_id: 302, ...own })
  life.receiveOrder(merchant, order)
  return order
}
const printed = ({ id }: life.DemoOrder) =>
  printingOf(merchant)
    .jobs.filter(({ order }) => order === id)
    .map(({ kind }) => kind)

test.each<[what: string, setting: SettingConfig, own: Partial<life.DemoOrder>, printed: string[]]>([
  ['nothing is set', {}, {}, []],
  ['tickets', { auto_print: 1 }, {}, ['ticket']],
  ['饿了么 prints itself', { auto_print: 1 }, { channel_tag: 'eleme' }, []],
  ['the printer has no paper', { auto_print: 1 }, { shop_id: 305 }, []],
  ['pages', { print_cloud: 1 }, {}, ['a4']],
  ['labels', { auto_print_label: 1 }, { shop_id: 301 }, ['label']],
])('a new order is printed once: %s', (_what, setting, own, kinds) => {
  Object.assign(merchant.setting, setting)
  // At 0, orders from 饿了么 are left to its own printing. This must be set before the order comes
  // in, as printing starts at once.
  printingOf(merchant).eleme_printer = 0
  const order = receive(own)
  // No waiting is needed: for an order that isn't reserved, whenDue prints before its first await.
  expect([order.status, printed(order)]).toEqual(['created', kinds])
  // Only the shop without a usable printer logs a failure; the skipped 饿了么 order never gets as far
  // as trying.
  expect(order.log.some(({ text }) => text.startsWith('自动打印失败'))).toBe(own.shop_id === 305)
  // Tickets and A4 pages share print_num, while labels have a counter that is unset until the
  // first one.
  expect([order.print_num, order.label_print_count ?? 0]).toEqual([
    kinds.filter((kind) => kind !== 'label').length,
    kinds.filter((kind) => kind === 'label').length,
  ])
  // Confirming must add no job, since printNew reacts only to the created event.
  life.confirmOrder(merchant, order)
  expect(printed(order)).toEqual(kinds)
})

test('a reserved order is printed when it is due, unless it was cancelled meanwhile', async () => {
  const setting = { auto_print: 1, auto_subscribe_print: 1, auto_subscribe_print_time: 10 }
  // Type 2 counts back from delivery_time: due in 60 minutes, less 10, makes a wait of 50.
  Object.assign(merchant.setting, setting, { auto_subscribe_print_time_type: 2 })
  const later = { is_subscribe: 1, delivery_time: seconds() + 60 * 60 }
  const [order, cancelled] = [receive(later), receive(later)]
  // Cancelled during the wait; whenDue checks the status again before it prints.
  life.requestCancel(merchant, cancelled, { reason: '' })
  expect(printed(order)).toEqual([])
  await vi.waitFor(() => expect(printed(order)).toEqual(['ticket']))
  // Both orders share a delivery_time, so the cancelled one has had its turn too.
  expect(printed(cancelled)).toEqual([])
})

test('with 自动接单 every new order is confirmed, however it comes', async () => {
  merchant.setting.auto_order = 1
  const post = (path: string, fields: Record<string, string> = {}) =>
    fetch(`${location.origin}/demo/control/${path}`, { method: 'POST', body: new URLSearchParams(fields) })
  const { id, goods, phone, map_address } = merchant.orders.find(({ status }) => status === 'done')!
  await post('order', { channel_tag: 'eleme' })
  await $api.call('/order/copy/', { id, goods: JSON.stringify(goods), phone, map_address })
  // The newest order comes first, so the copy precedes the 饿了么 order made before it.
  const [copy, eleme] = merchant.orders
  expect([copy!.is_hand, copy!.status, eleme!.channel_tag, eleme!.status]).toEqual([
    1,
    'confirm',
    'eleme',
    'confirm',
  ])
})
