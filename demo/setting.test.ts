/*
 * Changes settings through the client's API and checks what follows from them in order lists,
 * rights, pushes, charges, print jobs and a mounted settings page. The set-up starts a new demo
 * and keeps its first merchant, the object that the back end works on too, so tests can both save
 * through $api and read or alter that merchant directly. Orders are put in with receive() and
 * moved on with the functions of the orders module, and tests then look at the list or at the
 * counts of jobs and charges.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { $api } from '@/api'
import AutoDispatch from '@/pages/setting/delivery/auto/index.vue'
import { useSettingStore } from '@/store/modules/setting'
import type { Order } from '@/types/order'
import { listOf } from '@/utils/data'
import * as life from './orders'
import { printingOf } from './printers'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { seedWallets } from './seed/logistics'
import { signIn, startDemo } from './testing'
import { seconds, seedPace } from './time'
import type { Merchant } from './world'

let merchant: Merchant
const random = createRandom('setting')

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
})

/**
 * The confirmation print has a path of its own. The type 'setting' is not among the own types in
 * setting.ts, so the value counts for the whole merchant and not for one account.
 */
function set(field: string, val: number) {
  const path = field === 'order_print_confirm' ? '/printer/printerSettingSubmit/' : '/setting/submit/'
  return $api.call(path, { type: 'setting', field, val })
}
/** A new order arrives on the main back end. */
function receive(own: Partial<life.DemoOrder> = {}) {
  // Given fields come last and win over the defaults, so a test can ask for is_subscribe 1 or
  // another shop.
  const order = newOrder(merchant, random, { channel_tag: 'velmora', is_subscribe: 0, ...own })
  life.receiveOrder(merchant, order)
  return order
}
/**
 * Reads just the first page of 50, so an order that a test looks for has to be among those.
 */
async function list(status: string) {
  const { data } = await $api.call<Order[]>('/order/list/', { status, page: 1, count: 50 }, 'get')
  return data!
}
const tomorrow = seconds() + 24 * 3600

test('orders have the number that the merchant wants to see', async () => {
  const { id, sn } = receive({ source_sn: '971' })
  const shown = async () => (await list('created')).find((order) => order.id === id)!.sn
  expect(await shown()).toBe(sn)
  await set('show_sn', 1)
  expect(await shown()).toBe('971')
})

test.each([
  // The order list, the wallet and the notices save settings too, and are open to everybody.
  [
    'dianyuan',
    ['simple_show', 'auto_reply_remind', 'channel_offline'],
    ['auto_order', 'auto_confirm', 'order_print_confirm'],
  ],
  ['dianzhang', ['auto_order', 'print_cluster'], ['auto_confirm', 'auto_delivery']],
  ['demo', ['auto_order', 'auto_confirm', 'auto_delivery'], []],
])('%s changes for the whole chain only what the account has the right to', async (name, own, others) => {
  await signIn(name)
  for (const field of own) await set(field, 1)
  // A copy is needed, since saveSetting writes into merchant.setting itself and a mere reference
  // would equal itself in the end. It is taken after the permitted saves of 1, so a 7 that slipped
  // through would show.
  const before = { ...merchant.setting }
  const refusal = { message: '您没有该操作的权限' }
  for (const field of others) await expect(set(field, 7)).rejects.toMatchObject(refusal)
  expect(merchant.setting).toEqual(before)
})

test('饿了么自动打印 is switched only with the right to 打印设置', async () => {
  const turnOff = () => $api.call('/printer/eleme/', { is_print: 0 }, 'get')
  await signIn('dianyuan')
  await expect(turnOff()).rejects.toMatchObject({ message: '您没有该操作的权限' })
  await signIn('dianzhang')
  await turnOff()
  expect(printingOf(merchant).eleme_printer).toBe(0)
})

test('a new order of the tabs reaches the merchant’s other phones', async () => {
  const heard: unknown[] = []
  // A second demo is started because the set-up keeps a merchant but not its world, which is
  // needed to sign in and listen. From here on, the outer merchant belongs to the earlier demo.
  const world = await startDemo()
  // The second phone has its own cid, since tellOfSettings leaves out the phone that made the
  // change.
  world.signIn(world.merchants[0]!.accounts[1]!, { cid: 'other' })
  onTestFinished(world.listen('other', ({ type }) => heard.push(type)))
  await $api.call('/setting/setOrderTabsSort/', { tabs: 'confirm,created' })
  expect(heard).toEqual(['update_setting'])
})

test('every dispatch starts with the default remark', async () => {
  await $api.call('/delivery/saveDefRemark/', { remark: '易碎，轻放' })
  const { data } = await $api.call('/delivery/getSendInfo/', { order_id: receive({ status: 'confirm' }).id })
  expect(data).toMatchObject({ delivery_remark: '易碎，轻放' })
})

test('new orders for another day can stay out of the list', async () => {
  const { id } = receive({ delivery_time: tomorrow })
  const isThere = async (status: string) => listOf(await list(status)).some((order) => order.id === id)
  expect(await isThere('created')).toBe(true)
  await set('show_delivery_order', 1)
  expect(await isThere('created')).toBe(false)
})

test('a customer who asks is answered, the courier told and a ticket printed', async () => {
  const [shop] = merchant.shops
  // Each call makes a new order with a courier on the way, lets the customer ask, and returns the
  // first entry of that order's reminders.
  const remind = () => {
    const order = receive({ status: 'delivering', shop_id: shop!.id })
    order.deliveries.push({ status: life.UNDERWAY, delivery_phone: '13700001234' } as life.DemoDelivery)
    life.remindOrder(merchant, order)
    return order.remind[0]
  }
  const { jobs } = printingOf(merchant)
  const { charges } = merchant.part(seedWallets).product
  // The ticket is switched off explicitly, so the first reminder must stay unanswered, with status
  // 0, and add neither a job nor a charge.
  await set('auto_print_remind', 0)
  const before = [jobs.length, charges.length]
  expect(remind()).toMatchObject({ status: 0 })
  expect([jobs.length, charges.length]).toEqual(before)
  for (const field of ['auto_reply_remind', 'auto_send_remind_sms', 'auto_print_remind']) await set(field, 1)
  expect(remind()).toMatchObject({ status: 1, content: '骑手正在配送中，请保持电话畅通' })
  // With the three settings on, one reminder adds one ticket and one charge: counts of 4 and 9
  // would become 5 and 10.
  expect([jobs.length, charges.length]).toEqual(before.map((count) => count + 1))
})

test('the merchant is told of what waits too long, in the way that is set for it', async () => {
  // Shortens the demo's minute, so that waits counted in minutes end within the time that
  // vi.waitFor allows.
  merchant.part(seedPace).minute = 1
  const { jobs } = printingOf(merchant)
  const { charges } = merchant.part(seedWallets).product
  const [shop] = merchant.shops
  const own = { shop_id: shop!.id, is_picker: 0, delivery_distance: 1200 }
  const soon = seconds() + 40 * 60
  const before = jobs.length
  life.confirmOrder(merchant, receive({ ...own, is_subscribe: 1, send_time: soon, delivery_time: soon }))
  await vi.waitFor(() => expect(jobs.slice(before)).toHaveLength(1))

  // Counted anew after the first reminder, so that charges made up to then do not mix with the one
  // expected next.
  const calls = charges.length
  await set('delivery_timeout_confirm', 2)
  const order = receive(own)
  life.confirmOrder(merchant, order)
  life.dispatchOrder(merchant, order, { tag: 'dada' })
  await vi.waitFor(() => expect(charges).toHaveLength(calls + 1))
  // With the value 2, the late delivery costs a charge and prints nothing, so the job of the first
  // order remains the single new one.
  expect(jobs).toHaveLength(before + 1)
})

test('a rule that the service has but nobody has set yet can be switched on', async () => {
  // A key with null is a rule that the service knows but that has no value yet, and the page must
  // offer it. Further down the key is deleted, and then the rule must disappear.
  Object.assign(merchant.setting, { overweight_auto_delivery: null })
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const app = createApp(AutoDispatch).use(createPinia()).use(router)
  const page = document.createElement('div')
  app.mount(page)
  onTestFinished(() => app.unmount())
  // Installing Pinia on the app also makes it the active one, so this is the same store that the
  // page reads.
  const settings = useSettingStore()
  await settings.getSetting()
  expect(page.textContent).toContain('设置超重自动发单')
  delete merchant.setting.overweight_auto_delivery
  await settings.getSetting(true)
  expect(page.textContent).not.toContain('设置超重自动发单')
})
