/*
 * Tests the actions of an order card from the tap to the requests that go out, with a real router
 * and real stores but a spy in place of `$api.call`. `card` builds an order and its actions, `run`
 * starts one action and taps through the dialogs it opens, and `posted`, `place` and `said` tell
 * which requests were sent, which page is open and what the toast says. Many replies are queued
 * with `mockResolvedValueOnce`, so their order must match the order in which an action sends its
 * requests.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter, routerKey, type Router } from 'vue-router'
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import { useAccountStore } from '@/store/modules/account'
import { useSettingStore } from '@/store/modules/setting'
import type { Order } from '@/types/order'
import { dialogs, endDialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { changePage } from '@/utils/layers'
import { endPopups, popups } from '@/utils/popup'
import { isLoading, toast } from '@/utils/toast'
import { useOrderItemActions, type OrderItemActions } from './useOrderItemActions'

const call = vi.spyOn($api, 'call')
const isTold = vi.fn()
eventBus.$on('resetOrder', isTold)

let router: Router
let made = 0

/** The actions of a card with this order, shown under a tab. */
function card(own: Partial<Order>, status = 'confirm', setting = {}, access = '4') {
  // The "e" sends requests to the second back end, and the counter gives each card an order of its
  // own, so that a change still pending for one order can't block the next test.
  const item = {
    id: `e${++made}`,
    channel_tag: 'eleme',
    sn: '12',
    delivery: {},
    meal_status: 0,
    ...own,
  } as Order
  // No route matches the start, so `place()` is undefined until an action opens one of these two
  // pages.
  router = createRouter({
    history: createMemoryHistory(),
    routes: ['orderDelivery', 'logisticSetting'].map((name) => ({
      path: `/${name}`,
      name,
      component: {},
    })),
  })
  const app = createApp({}).use(createPinia()).provide(routerKey, router)
  // The actions inject the router and use stores, which works outside a component only within the
  // context of an app.
  const actions = app.runWithContext(() => {
    useSettingStore().setSetting(setting)
    useAccountStore().setAccountDetail({ id: 1, type: '3', token: 'card', access })
    return useOrderItemActions({ item, status, orderInfo: {} })
  })
  return { item, actions }
}

/** Runs an action and taps the buttons of the dialogs that it opens, in turn. */
async function run(action: Promise<unknown>, ...taps: string[]) {
  // Both outcomes are handled before the first tap, so an action that the user leaves gives "left"
  // instead of an unhandled rejection.
  const result = action.then(
    () => 'done',
    () => 'left',
  )
  for (const text of taps) {
    // Exactly one dialog must be open, so the one tapped before has to be gone before the next
    // tap.
    await vi.waitFor(() => expect(dialogs).toHaveLength(1))
    dialogs[0]!.buttons.find((button) => button.text === text)!.tap()
  }
  return result
}

const place = () => router.currentRoute.value.name
const said = () => toast.value?.text
/**
 * The prefix "eleme:" marks requests to the second back end; a bare path went to the main one.
 */
const posted = () => call.mock.calls.map(([url]) => String(url).replace(API_ELEME, 'eleme:'))
const dispatch = (actions: OrderItemActions) => actions.deliveryOrder({ tag: 'delivery' })

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  dialogs.length = 0
  toast.value = undefined
  endPopups()
  isTold.mockReset()
  call.mockReset().mockResolvedValue({})
})
// Waits for components that are still being imported, so that none arrives after the test
// environment is gone.
afterAll(() => vi.dynamicImportSettled())

test('an order is accepted while its ticket waits for the printers', async () => {
  // The request for the printers never gets a reply, so accepting the order must not wait for the
  // printing.
  call.mockReturnValueOnce(new Promise(() => {}))
  const { actions } = card({ print_num: 0 }, 'created')
  void actions.print()
  expect(await actions.confirmOrder()).toBe(true)
  expect(posted()).toEqual(['eleme:/printer/shopPrinterList/', 'eleme:/order/work/'])
})

describe('before a dispatch', () => {
  // Two days ahead in seconds, so the delivery is on another day at whatever hour the test runs.
  const tomorrow = Math.floor(Date.now() / 1000) + 2 * 24 * 3600

  test('a reservation for another day is asked about', async () => {
    const { actions } = card({ is_subscribe: 1, delivery_time: tomorrow })
    expect(await run(dispatch(actions), '取消')).toBe('left')
    expect(place()).toBeUndefined()
    expect(await run(dispatch(actions), '确定')).toBe('done')
    await vi.waitFor(() => expect(place()).toBe('orderDelivery'))
  })

  test('the meal is reported first, and once', async () => {
    const { actions, item } = card({ show_meal_confirm: 1, meal_countdown_time: 0 })
    await run(dispatch(actions), '出餐上报并发配')
    // One tap is enough: the report sets `show_meal_confirm` to 0, so when `extraOrderConfirm`
    // calls itself again it doesn't repeat the question.
    expect(posted()).toEqual(['eleme:/order/mealComplete/', 'eleme:/delivery/getSendInfo/'])
    expect(item).toMatchObject({ meal_status: 1, show_meal_confirm: 0 })
    await vi.waitFor(() => expect(place()).toBe('orderDelivery'))
  })

  test('whoever goes elsewhere while the meal is reported stays there', async () => {
    const { actions } = card({ show_meal_confirm: 1, meal_countdown_time: 0 })
    // The page changes before the report is answered. `goOnWith` must then end the action, so the
    // couriers aren't asked for and no page opens over the new one.
    call.mockImplementationOnce(async () => {
      changePage({ key: 'another order', isBrowser: false })
      return {}
    })
    expect(await run(dispatch(actions), '出餐上报并发配')).toBe('left')
    expect([posted(), place()]).toEqual([['eleme:/order/mealComplete/'], undefined])
  })

  test('a meal that is not due, or whose report fails, stops it', async () => {
    const early = card({ show_meal_confirm: 1, meal_countdown_time: tomorrow })
    await run(dispatch(early.actions), '出餐上报并发配')
    expect([said(), posted(), place()]).toEqual(['未到出餐时间', [], undefined])

    call.mockRejectedValue({ errno: 0, message: '平台繁忙' })
    const { actions, item } = card({ show_meal_confirm: 1, meal_countdown_time: 0 })
    await run(dispatch(actions), '出餐上报并发配')
    expect([item.meal_status, place()]).toEqual([0, undefined])
  })

  test('an extra order waits for its photos, also after the meal was reported', async () => {
    // A `media_confirm_status` of 1 is not the 2 that lets the order pass. The second round of
    // `extraOrderConfirm` therefore ends at the notice about the photos, and its confirm button
    // doesn't continue the dispatch.
    const order_transfer = { confirm_time: 0, is_order_media: 1, media_confirm_status: 1 }
    const { actions } = card({ show_meal_confirm: 1, meal_countdown_time: 0, order_transfer })
    await run(actions.deliveryOrder({ tag: 'quick' }), '出餐上报并发配', '确认')
    expect(posted()).toEqual(['eleme:/order/mealComplete/'])
  })
})

test('a dispatch opens as the popup of its page where the merchant likes it so', async () => {
  const { actions, item } = card({}, 'confirm', { delivery_display_mode: '1' })
  void dispatch(actions)
  await vi.waitFor(() => expect(popups).toHaveLength(1))
  expect(popups[0]!.options.options).toMatchObject({ id: item.id, baseInfo: item })
  expect(place()).toBeUndefined()
})

test('a further dispatch has its limit, the first has none', async () => {
  // The limit counts only for the mode "again"; the same card can still open a dispatch without
  // it.
  const { actions } = card({ is_again_delivery_limit: 1 })
  await run(actions.deliveryOrder({ tag: 'delivery', mode: 'again' }), '我知道了')
  expect(place()).toBeUndefined()
  await dispatch(actions)
  await vi.waitFor(() => expect(place()).toBe('orderDelivery'))
})

test('a provider can refuse in an accepted reply: nobody hears of a success', async () => {
  // The outer `errno` and message report a success, but `data` holds a code and a reason, and
  // these decide. Neither a toast nor a "resetOrder" event may follow.
  call.mockResolvedValue({
    errno: 1,
    message: '操作成功',
    data: { code: 1, error_tips: '余额不足', message: '发单失败' },
  })
  const { actions } = card({})
  await actions.deliveryOrder({ tag: 'quick' })
  expect(dialogs[0]).toMatchObject({ title: '发单失败', message: '余额不足' })
  expect([said(), isTold.mock.calls]).toEqual([undefined, []])
})

test('a quick dispatch without an answer may have gone out: a second tap asks for the list only', async () => {
  // The first reply lets the check of couriers pass, and then the dispatch itself gets no answer.
  // The second tap sends nothing, as a repeat could call a second courier; it only raises
  // "resetOrder" again.
  call.mockResolvedValueOnce({}).mockRejectedValue({ message: '网络开小差' })
  const { actions } = card({})
  for (let taps = 0; taps < 2; taps++) await actions.deliveryOrder({ tag: 'quick' })
  expect(posted()).toEqual(['eleme:/delivery/getSendInfo/', 'eleme:/delivery/quickSend/'])
  expect(isTold).toHaveBeenCalledTimes(2)
})

test('a quick dispatch asks first when a colleague was faster', async () => {
  call.mockResolvedValue({ data: { wait_take_logistic: [{ id: 1, name: '达达秒送' }] } })
  // Each call makes a new card, so the second run doesn't depend on what the first left behind.
  const quick = () => card({}).actions.deliveryOrder({ tag: 'quick' })
  await run(quick(), '取消')
  expect(posted()).not.toContain('eleme:/delivery/quickSend/')
  await run(quick(), '确定')
  expect(posted()).toContain('eleme:/delivery/quickSend/')
})

test('a delivery can be finished after a logout has taken the question away', async () => {
  const { actions } = card({ delivery: { id: 5, logistic_tag: 'oneself' } } as Partial<Order>, 'delivering')
  // The logout rejects this first question, and the rejection is ignored here. What counts is that
  // the order isn't still held as busy when `doneOrder` runs again.
  actions.doneOrder().catch(() => {})
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  endDialogs()
  await run(actions.doneOrder(), '确定')
  expect(posted()).toEqual(['eleme:/delivery/finish/'])
  expect(isTold).toHaveBeenCalledOnce()
})

test('an order without couriers goes out with the shop’s own provider, priced in fen', async () => {
  // The price 0.29 must go out as 29, although 0.29 * 100 is 28.999999999999996 in JavaScript:
  // cutting off the decimals would send 28. Other fields are translated too: `is_direct: 2`
  // becomes `direct: 1`, `is_car: 1` becomes `car: 0`, and the list of packages is sent as JSON
  // text.
  const params = { id: 7, tag: 'rider', shop_id: 301, is_direct: 2, is_car: 1, service_pkg_list: [{ id: 1 }] }
  const config = {
    title: '自配送',
    is_rider: 1,
    is_open: 1,
    price: { amount: 0.29, dispatch_type: 1 },
    params,
  }
  call.mockResolvedValueOnce({ data: config })
  const { actions, item } = card({})
  await run(actions.ignore(), '自配送')
  expect(call.mock.lastCall).toEqual([
    `${API_ELEME}/delivery/submit/`,
    expect.objectContaining({
      id: item.id.slice(1),
      logisticId: 7,
      amount: 29,
      direct: 1,
      car: 0,
      servicePkgList: '[{"id":1}]',
    }),
  ])

  // A colleague has called a courier in the meantime.
  call
    .mockClear()
    .mockResolvedValueOnce({ data: config })
    .mockResolvedValueOnce({ data: { wait_take_logistic: [{ id: 1, name: '达达秒送' }] } })
  await run(card({}).actions.ignore(), '自配送', '取消')
  expect(posted()).toEqual(['eleme:/delivery/getSelfSendConfig/', 'eleme:/delivery/getSendInfo/'])

  // A provider that isn't open can't take the order, so the same button leads to the settings page
  // instead.
  call.mockResolvedValueOnce({ data: { ...config, is_open: 0 } })
  await run(card({}).actions.ignore(), '自配送')
  await vi.waitFor(() => expect(place()).toBe('logisticSetting'))
})

test.each([
  [
    'a courier of the shop’s own',
    { is_rider: 0 },
    '/delivery/oneselfSend/',
    'changed',
    { name: '赵师傅', phone: '13700001234' },
  ],
  [
    'a rider',
    { is_rider: 1, is_open: 1, params: { tag: 'rider' } },
    '/delivery/submit/',
    'selected',
    { id: 5 },
  ],
])(
  '%s can’t be changed once the order goes out, though a question came between',
  async (_who, config, path, event, who) => {
    // Keeps the final request open until `reply` is called, so the mask can be checked before and
    // after the answer.
    let reply!: (value: object) => void
    call.mockImplementation(async (url) => {
      if (url.endsWith('/getSelfSendConfig/')) return { data: { title: '自配送', ...config } }
      // A courier who is already waiting brings up the question between the tap in the sheet and
      // the request.
      if (url.endsWith('/getSendInfo/'))
        return { data: { wait_take_logistic: [{ id: 1, name: '达达秒送' }] } }
      return url.endsWith(path) ? new Promise((resolve) => (reply = resolve)) : { data: [] }
    })
    const { actions } = card({})
    void run(actions.ignore(), '自配送')
    await vi.waitFor(() => expect(popups.filter(({ isEnded }) => !isEnded)).toHaveLength(1))
    const { events, options } = popups.at(-1)!.options
    events![event]!(who as never)
    options!.buttons!.at(-1)!.cb!()
    await vi.waitFor(() => expect(dialogs).toHaveLength(1))
    // The mask has to last through the question as well. If it ended here, the choice in the sheet
    // below could be changed after it was confirmed.
    expect(isLoading.value).toBe(true)
    dialogs[0]!.buttons.at(-1)!.tap()
    await vi.waitFor(() => expect(posted()).toContain(`eleme:${path}`))
    expect(isLoading.value).toBe(true)
    reply({})
    await vi.waitFor(() => expect(isLoading.value).toBe(false))
  },
)

test('who may not dispatch can only ignore an order', async () => {
  const { actions } = card({}, 'expect', {}, '64')
  await run(actions.ignore(), '确定')
  expect(posted()).toEqual(['eleme:/order/work/'])
})

// The limit for taking an order back lies between these two ages: at 119 seconds the request goes
// out, at 125 the user only gets a notice. The expected path has no "eleme:", so this request goes
// to the main back end even for an order whose id begins with "e".
test.each([
  [119, '确认取消', ['/ordertransfer/cancel/']],
  [125, '知道了', []],
])('an order passed on %s seconds ago', async (seconds, button, expected) => {
  const confirm_time = Math.floor(Date.now() / 1000) - seconds
  const { actions } = card({ order_transfer: { confirm_time, is_order_media: 0, media_confirm_status: 0 } })
  await run(actions.cancelOrder(), button)
  expect(posted()).toEqual(expected)
})
