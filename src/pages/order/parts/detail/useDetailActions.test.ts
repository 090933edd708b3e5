/*
 * Runs the order page's actions with a real router, stores, dialogs and popups, while `$api.call`
 * and `back` are mocks, and checks which paths were called and where the user ends up. `page`
 * builds an order with its actions, `run` taps through the dialogs, and `posted` and `place` read
 * the outcome. Dialogs, popups, toast and mocks are shared, so they are reset before each test.
 * `router` is replaced by each call of `page`, so `place` tells of the latest page only.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter, routerKey, type Router } from 'vue-router'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { orderChanged } from '@/components/order/changeOrder'
import { API_ELEME } from '@/config/settings'
import { useAccountStore } from '@/store/modules/account'
import { useSettingStore } from '@/store/modules/setting'
import type { OrderDetail } from '@/types/orderDetail'
import { dialogs } from '@/utils/dialog'
import { endPopups, popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { useDetailActions } from './useDetailActions'

const call = vi.spyOn($api, 'call')
const back = vi.fn()
let router: Router
/**
 * Gives each order an id of its own. State kept by order id outlives a test, such as the mark that
 * `orderChanged` sets, and would otherwise reach the next order.
 */
let made = 0

/** The actions that the order's page has for such an order. */
function page(own: object, { setting = {}, access = '4' } = {}) {
  const item = {
    id: `e${++made}`,
    status: 'confirm',
    delivery: {},
    goods: [],
    ...own,
  } as unknown as OrderDetail
  const names = ['list', 'orderDetail', 'orderDelivery', 'orderForm']
  const routes = names.map((name) => ({ path: `/${name}`, name, component: {} }))
  router = createRouter({ history: createMemoryHistory(), routes })
  const app = createApp({}).use(createPinia()).provide(routerKey, router)
  // The composables inject the router, which outside a component works only within an app's
  // context.
  const actions = app.runWithContext(() => {
    useSettingStore().setSetting(setting)
    useAccountStore().setAccountDetail({ id: 1, type: '3', token: 'detail', access })
    return useDetailActions({
      order: () => item,
      shownId: () => 'e99',
      entry: 'order_query',
      orderInfo: () => undefined,
      back,
    })
  })
  return { item, actions }
}

/** Runs an action and taps the buttons of the dialogs that it opens, in turn. */
async function run(action: () => unknown, ...taps: string[]) {
  // The action isn't awaited yet, because it stays pending until its dialog is tapped. A
  // rejection, as after 取消, is swallowed, so a test that expects a failure must call the action
  // directly.
  const result = Promise.resolve(action()).catch(() => {})
  for (const text of taps) {
    await vi.waitFor(() => expect(dialogs).toHaveLength(1))
    dialogs[0]!.buttons.find((button) => button.text === text)!.tap()
  }
  await result
}

/** The paths that were called, without the checks whether a colleague has called couriers meanwhile. */
const posted = () =>
  call.mock.calls
    .map(([url]) => String(url).replace(API_ELEME, 'eleme:'))
    .filter((url) => !url.endsWith('/delivery/getSendInfo/'))
const place = () => {
  const { name, query } = router.currentRoute.value
  return { name, ...query }
}

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  dialogs.length = 0
  toast.value = undefined
  endPopups()
  back.mockReset()
  // The reset also drops one-time answers that a test left unused. The default answer has no
  // `order_id`, so a test that follows a copy to its page must supply one.
  call.mockReset().mockResolvedValue({ data: {} })
})
// Popups load their components by dynamic import, and one may still be loading when the last test
// ends.
afterAll(() => vi.dynamicImportSettled())

// Only "pickup" and "done" have a question in `resendQuestions`, so only they need a tap and end
// with `resend`. "delivering" goes straight on, though its courier counts as known.
test.each([
  ['confirm', [], {}],
  ['delivering', [], { known: 'shown' }],
  ['pickup', ['确定'], { known: 'shown', resend: '1' }],
  ['done', ['确定'], { known: 'shown', resend: '1' }],
])('a dispatch from "%s"', async (status, taps, more) => {
  const { item, actions } = page({ status })
  await run(actions.orderDeliveryResend, ...taps)
  expect(place()).toEqual({ name: 'orderDelivery', orderId: item.id, ...more })
})

test('a courier whom the page hadn’t loaded yet at the tap doesn’t count as known', async () => {
  const { item, actions } = page({ status: 'delivery' })
  // The page's order already says "delivery", but the tap was made on "expect". `dispatch` hands
  // on the status from the tap, so the query has no `known`.
  await actions.orderDeliveryResend({ ...item, status: 'expect' })
  expect(place()).toEqual({ name: 'orderDelivery', orderId: item.id })
})

test('the popup hears that another courier is wanted', async () => {
  const { actions } = page({ status: 'pickup' }, { setting: { delivery_display_mode: 1 } })
  // Not awaited, since the test looks at the popup while it is open.
  void run(actions.orderDeliveryResend, '确定')
  await vi.waitFor(() => expect(popups[0]?.options.options).toMatchObject({ resend: true }))
})

// The history starts as list, old order. `renewOld` replaces the old order with 5001 and then
// opens the dispatch, so two steps back lead to 5001 and to the list, never to the old order. The
// phone is sent unmasked, while the address falls back to the masked one because no unmasked one
// is known.
test('of an order that is too old a copy goes out, whose page takes the place of the old one', async () => {
  call.mockResolvedValueOnce({ data: { order_id: 5001 } })
  const goods = [{ goods_name: '蛋糕', number: 1 }]
  const masked = { phone: '138****1234', address: '1幢***', card: undefined, shop: {} }
  const known = { unencrypted_phone: '13800001234', expired_days: 3, goods }
  const { item, actions } = page({ status: 'done', ...masked, ...known })
  await router.push('/list')
  await router.push(`/orderDetail?orderId=${item.id}`)
  await run(actions.orderDeliveryResend, '复制并配送')
  const [path, fields] = call.mock.calls[0]!
  expect(path).toBe('/order/copy/')
  expect(fields).toMatchObject({ id: item.id, phone: '13800001234', address: '1幢***' })
  expect(JSON.parse((fields as { goods: string }).goods)).toEqual(goods)
  expect(fields).not.toHaveProperty('card')
  expect(fields).not.toHaveProperty('shop')
  expect(place()).toEqual({ name: 'orderDelivery', orderId: '5001', resend: '1' })
  const stepBack = async () => {
    // The hook is registered before the step back, as `router.back()` returns nothing to wait for
    // and the navigation ends later.
    const isDone = new Promise((resolve) => router.afterEach(resolve))
    router.back()
    await isDone
    return place()
  }
  expect(await stepBack()).toEqual({ name: 'orderDetail', orderId: '5001', entry: 'order_query' })
  expect(await stepBack()).toEqual({ name: 'list' })
})

// In turn: an old order is only copied, a limited one gets just a notice, 取消 ends the action, and
// 确定 posts the rollback. The copy has no "eleme:" prefix because it goes to the main back end. No
// case navigates, so the fresh router still has no route name.
test.each([
  [{ status: 'done', expired_days: 3 }, ['创建新订单'], ['/order/copy/']],
  [{ is_again_delivery_limit: 1 }, ['我知道了'], []],
  [{}, ['取消'], []],
  [{}, ['确定'], ['eleme:/order/rollback/']],
])('taking back an order like %o', async (own, taps, expected) => {
  await run(page(own).actions.orderRollback, ...taps)
  expect(posted()).toEqual(expected)
  expect(place().name).toBeUndefined()
})

test('what was agreed to while the last change is still to be shown is refused with a word', async () => {
  const { item, actions } = page({})
  orderChanged(item.id)
  // Called without `run`, which would swallow the rejection that is expected here. The question
  // still opens; the refusal comes after the tap, before anything is posted.
  const asking = actions.orderRollback()
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons.at(-1)!.tap()
  await expect(asking).rejects.toMatchObject({ message: expect.stringContaining('正在更新') })
  expect(posted()).toEqual([])
})

// Right 4 brings the question with two ways, where 仅删除 is the cancel button and yet goes on to
// delete. "42" alone gets the plain question, so containing the digit 4 isn't enough.
test.each([
  ['42,4', '仅删除'],
  ['42', '确定'],
])('an order is deleted after a question (rights %s)', async (access, button) => {
  await run(page({}, { access }).actions.orderDelete, button)
  expect(posted()).toEqual(['eleme:/order/delete/'])
  expect(back).toHaveBeenCalledOnce()
})

// With type 16 and a confirm status of 1 instead of 2, `orderEdit` stops at the toast. In the
// merged case `shownId` gives e99 as the order to edit, and the order's own id goes along as
// `mergedId`.
test('an order that its booker must approve is not changed before; of a merged one the order on show is, and the form hears of the merged one', async () => {
  const order_transfer = { media_confirm_status: 1 }
  await run(page({ origin_delivery_type: 16, order_transfer }).actions.orderEdit)
  expect([place().name, toast.value?.text]).toEqual([undefined, expect.stringContaining('订单未返图')])
  const { item, actions } = page({ is_group: 1 })
  await run(actions.orderEdit)
  expect(place()).toEqual({ name: 'orderForm', orderId: 'e99', mergedId: item.id })
})

test('where a refund can be agreed to in two ways, both are offered', async () => {
  const { actions } = page({ status: 'cancel', after_service_type: 2 })
  // The sheet waits for a choice that this test never makes, so the run can't be awaited. The
  // refusal, last among the answers, must not be in the list.
  void run(actions.orderCancelAgree)
  await vi.waitFor(() => expect(popups).toHaveLength(1))
  expect(popups[0]!.options.options).toMatchObject({ items: [{ text: '仅退款' }, { text: '退款并退货' }] })
})
