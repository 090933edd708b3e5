/*
 * Presses the buttons of a delivery as the service names them, and compares the requests, toasts,
 * dialogs and events that follow. `press` starts an action and leaves it pending; `tapDialog`,
 * `tapSheet` and `report` then play the user, and `settle` lets the promises run on. `heard`
 * collects "changed" for a changed order and "close" for closed records, in the order they happen.
 * Dialogs, popups, toast and the spy are shared state, so they are cleared before each test.
 */
import { createApp } from 'vue'
import { createPinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import type { DeliveryAction, DeliveryRecord } from '@/types/delivery'
import { dialogs, endDialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { changePage, leaveTop } from '@/utils/layers'
import { endPopups, popups } from '@/utils/popup'
import { isLoading, toast } from '@/utils/toast'
import { useDeliveryRecords } from './useDeliveryRecords'

const call = vi.spyOn($api, 'call')
const heard: string[] = []
/** Number of the order. The id of its delivery is the same with "01" appended. */
let order = 870
let handle: ReturnType<typeof useDeliveryRecords>['handle']

/**
 * A timer fires only after the pending promise callbacks have run, so chains of answered requests
 * are through by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
const sheets = () => popups.filter(({ isEnded }) => !isEnded)
/**
 * Calls the top sheet's event handler directly, in place of its component, so no test has to wait
 * for a component to load.
 */
const report = (event: string, ...values: unknown[]) =>
  sheets().at(-1)!.options.events![event]!(...(values as never[]))
const tapSheet = (text: string) =>
  sheets()
    .at(-1)!
    .options.options!.buttons!.find((button) => button.text === text)!.cb!()
const tapDialog = (text: string) =>
  dialogs
    .at(-1)!
    .buttons.find((button) => button.text === text)!
    .tap()
const asked = () => call.mock.calls.map(([url, fields]) => [String(url).replace(API_ELEME, 'eleme:'), fields])

/** Taps one of the service's buttons on a delivery that belongs to the second back end. */
async function press(callback: string, own: Partial<DeliveryRecord> = {}) {
  // With order 871 the delivery is "e87101" of order "e871". `own` is spread last, so a test can
  // replace the courier company.
  const record = { id: `e${order}01`, order_id: `e${order}`, logistic_tag: 'gdps', ...own } as DeliveryRecord
  // Not awaited, because the action may stay open until the test answers its dialog or sheet.
  void handle({ callback } as DeliveryAction, record)
  await settle()
}

// Subscribed once for the whole file. Inside `beforeEach`, each test would add a listener and
// later changes would be heard several times.
eventBus.$on('resetOrder', () => void heard.push('changed'))
beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  endPopups()
  endDialogs()
  heard.length = 0
  // Changes are tracked by order id, so a new number keeps a change left in doubt by one test from
  // affecting the next.
  order++
  toast.value = undefined
  call.mockReset().mockResolvedValue({ data: [] })
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const app = createApp({}).use(createPinia()).use(router)
  // The composable needs the app's store and router but is called outside a component, so the
  // app's context is supplied here.
  handle = app.runWithContext(() => useDeliveryRecords(() => void heard.push('close')).handle)
})
// Opened sheets start loading their components, and no test waits for that. The imports have to
// finish before the test environment goes away.
afterAll(() => vi.dynamicImportSettled())

describe('a button does what the service calls it', () => {
  const yes = () => tapDialog('确定')
  const nothing = () => {}

  // The columns are the callback, fields of the record, the user's answer, the path, the fields
  // sent and the events heard. The sent fields are functions because `order` still changes after
  // this table is built: read here, it would be 870 in each row.
  test.each<[string, Partial<DeliveryRecord>, () => void, string, () => object, string[]]>([
    [
      'doneOrder',
      {},
      yes,
      '/delivery/finish/',
      () => ({ id: `e${order}01`, order_id: `${order}` }),
      ['changed', 'close'],
    ],
    ['cancelDelivery', {}, yes, '/delivery/cancel/', () => ({ id: `${order}01` }), ['changed', 'close']],
    [
      'deliveryGoodsReturn',
      {},
      yes,
      '/delivery/confirmGoodsReturn/',
      () => ({ id: `e${order}01` }),
      ['changed'],
    ],
    [
      'bindAppoint',
      { logistic_tag: 'shunfeng' },
      nothing,
      '/dispatcher/post/',
      () => ({
        tag: 'shunfeng',
        delivery_id: `${order}01`,
        dispatcher_id: 0,
        dispatcher_name: '',
        dispatcher_phone: '',
      }),
      ['changed', 'close'],
    ],
  ])('%s', async (callback, own, confirm, path, fields, events) => {
    await press(callback, own)
    confirm()
    await settle()
    // Comparing the whole list also proves that there was just one request, sent to the second
    // back end.
    expect(asked()).toEqual([[`eleme:${path}`, fields()]])
    expect(heard).toEqual(events)
  })

  // The first two names are inherited by ordinary objects, so a plain lookup would find a function
  // for them. The others are not buttons of the service either.
  test.each(['constructor', 'toString', 'close', 'deliveryFee', ''])(
    'but "%s" does nothing',
    async (name) => {
      await press(name)
      expect([asked(), dialogs, heard]).toEqual([[], [], []])
    },
  )
})

describe('calling a courier off', () => {
  test.each(['is_cancel_reason', 'is_pre_cancel'])(
    'asks nothing over another page when the answer (%s) comes late',
    async (kind) => {
      changePage({ key: 'orders', isBrowser: false })
      await press('cancelDelivery', { [kind]: 1 })
      // The first round shows that this answer does open a sheet on an unchanged page. Without it,
      // the zero at the end would prove little.
      expect(sheets()).toHaveLength(1)
      endPopups()
      // Not awaited yet, so the page changes before the answer can be handled.
      const pressed = press('cancelDelivery', { [kind]: 1 })
      changePage({ key: 'another order', isBrowser: false })
      await pressed
      expect(sheets()).toHaveLength(0)
    },
  )

  test('a provider that wants a reason gets one, and no notice is shown', async () => {
    call.mockResolvedValue({ data: [{ name: '商品未备好', value: 4 }] })
    await press('cancelDelivery', { is_cancel_reason: 1, is_pre_cancel: 1 })
    // Reports the picked row as the picker does, by index and name. The index leads to value 4,
    // hence "customer-4" below.
    report('confirm', '0', '商品未备好')
    await settle()
    const fields = { id: `${order}01`, tag: 'gdps', code: 'customer-4' }
    // The first request, left out here, is the one that loaded the reasons.
    expect(asked().slice(1)).toEqual([['eleme:/delivery/cancel/', fields]])
  })

  test('what it costs is shown first, and can change the mind', async () => {
    await press('cancelDelivery', { is_pre_cancel: 1 })
    tapSheet('暂不取消')
    await settle()
    // The same button is pressed again after the user backed out, so a declined notice must leave
    // the delivery free to be cancelled.
    await press('cancelDelivery', { is_pre_cancel: 1 })
    tapSheet('确定取消')
    await settle()
    const paths = asked().map(([path]) => path)
    expect(paths).toEqual([
      'eleme:/delivery/preCancel/',
      'eleme:/delivery/preCancel/',
      'eleme:/delivery/cancel/',
    ])
  })

  test('a refusal leaves the records open', async () => {
    // This refusal is a resolved reply with a code, not a rejected promise. It must still count as
    // a failure, so neither "changed" nor "close" is heard.
    call.mockResolvedValue({ data: { code: 1, error_tips: '骑手已取货' } })
    await press('cancelDelivery')
    tapDialog('确定')
    await settle()
    expect([dialogs.at(-1)?.message, heard]).toEqual(['骑手已取货', []])
  })
})

test('a courier is appointed once, whatever the network does', async () => {
  // The reply is held back until both presses are made, so the second one meets an unfinished
  // request.
  let reply!: (value: object) => void
  call.mockReturnValue(new Promise((resolve) => (reply = resolve)))
  await press('bindAppoint', { logistic_tag: 'shunfeng' })
  await press('bindAppoint', { logistic_tag: 'shunfeng' })
  reply({})
  await settle()
  expect(call).toHaveBeenCalledOnce()
})

// The second link has no `CUIDCode`: the scan ends with a toast, and not even the courier is
// looked up.
test.each([
  [
    'https://courier.example/?CUIDCode=AB12&t=1',
    ['/appoint/dispatcher/', '/dispatcher/post/'],
    '订单追加成功',
  ],
  ['https://courier.example/?t=1', [], '无效码'],
])('a courier shows their code: %s', async (text, paths, told) => {
  call.mockResolvedValue({ data: [{ id: 5, name: '赵师傅', phone: '13700001234' }] })
  await press('bindAppoint', { logistic_tag: 'bingex' })
  report('marked', text, 'qr')
  await settle()
  expect(asked().map(([path]) => path)).toEqual(paths.map((path) => `eleme:${path}`))
  if (paths.length) expect(asked()[0]![1]).toMatchObject({ code: 'AB12' })
  expect(toast.value?.text).toBe(told)
})

test('a courier from the list is appointed once, and can’t be changed for another one meanwhile', async () => {
  const courier = { id: 5, name: '赵师傅', phone: '13700001234' }
  await press('bindAppoint', { logistic_tag: 'dada' })
  // Confirming without a courier sends nothing and keeps the sheet usable, as the following
  // confirmations show.
  report('confirm')
  await settle()
  expect([toast.value?.text, asked()]).toEqual(['请选择配送员', []])
  // This rejection carries an `errno`, and the sheet stays open for another try. The rejection
  // without one, in the test of the lost answer, closes its sheet instead.
  call.mockRejectedValueOnce({ errno: 0, message: '配送员已下线' })
  report('confirm', courier)
  await settle()
  expect([toast.value?.text, sheets().length]).toEqual(['配送员已下线', 1])
  let reply!: (value: object) => void
  call.mockReturnValue(new Promise((resolve) => (reply = resolve)))
  report('confirm', courier)
  report('confirm', courier)
  await settle()
  // The two calls are the failed one and one for the double confirmation. The loading sign must
  // stay up while the second is pending.
  expect([call.mock.calls.length, isLoading.value]).toEqual([2, true])
  reply({})
  await settle()
  expect([toast.value?.text, isLoading.value, sheets().length]).toEqual(['订单追加成功', false, 0])
  expect(heard).toEqual(['changed', 'close'])
})

test('extra weight that is paid while its sheet is left counts', async () => {
  let reply!: (value: object) => void
  call.mockReturnValue(new Promise((resolve) => (reply = resolve)))
  await press('addWeightFee')
  tapSheet('立即加价')
  await settle()
  expect([toast.value?.text, asked()]).toEqual(['请选择续重重量', []])
  report('changed', { weight: '2', amount: 4 })
  tapSheet('立即加价')
  tapSheet('立即加价')
  // The sheet is left while the payment is under way. The request is already out, so its success
  // must still be told and the records closed.
  leaveTop()
  reply({ data: { amount: 4 } })
  await settle()
  expect(call).toHaveBeenCalledOnce()
  expect(toast.value?.text).toBe('续重加价成功')
  expect(heard).toEqual(['changed', 'close'])
})

test('extra weight whose answer was lost may be paid: it says so, and is not offered again', async () => {
  call.mockRejectedValue({ message: '网络开小差' })
  await press('addWeightFee')
  report('changed', { weight: '2', amount: 4 })
  tapSheet('立即加价')
  await settle()
  // The payment can't be ruled out, so both the sheet and the old records close, and the order
  // counts as changed.
  expect([dialogs.at(-1)?.title, sheets()]).toEqual(['操作可能已生效', []])
  expect(heard).toEqual(['changed', 'close'])
})
