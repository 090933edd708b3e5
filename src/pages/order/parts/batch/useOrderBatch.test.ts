/*
 * Runs the actions of the batch bar against a fake `$api.call`, which records requests in `calls`
 * and replies with whatever `answer` returns. A test ticks orders in `rows`, and `run` starts an
 * action on a new batch and lets it go as far as it can without a tap or a reply. The test then
 * taps dialog buttons or resolves the reply itself, and compares requests, messages and reloads.
 * Dialogs, popups, toast and the marks on changing orders outlive a test, so `beforeEach` resets
 * them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { API_ELEME } from '@/config/settings'
import { goOnWith } from '@/components/order/changeOrder'
import { getOptions } from '@/lib/const/orderBatch'
import type { Order } from '@/types/order'
import { dialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { popups } from '@/utils/popup'
import { isCovered, toast } from '@/utils/toast'
import { useOrderBatch } from './useOrderBatch'

const calls: [string, object][] = []
let answer: (url: string, fields: Record<string, unknown>) => unknown

vi.mock('vue-router', () => ({ useRouter: () => ({}) }))
// The rest of the module stays real, because `useOrderBatch` also takes `showFailure` from it, and
// the message that shows is checked below.
vi.mock('@/api', async (load) => ({
  ...(await load<object>()),
  $api: {
    call: async (url: string, fields: Record<string, unknown>) => {
      // No colleague has called couriers in the meantime.
      if (url.endsWith('/delivery/getSendInfo/')) return {}
      // The send info answered above isn't recorded, so the counts below cover only the requests
      // of the action itself.
      calls.push([url, fields])
      return answer(url, fields)
    },
  },
}))

let rows: Order[]
const reload = vi.fn()
/**
 * Replaces the selection instead of adding to it: `tick()` without ids unticks all rows.
 */
const tick = (...ids: string[]) => rows.forEach((order) => (order.is_checked = ids.includes(order.id)))
const settle = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  setActivePinia(createPinia())
  document.body.innerHTML = '<div id="app"></div>'
  calls.length = dialogs.length = popups.length = 0
  toast.value = undefined
  vi.clearAllMocks()
  answer = () => ({ data: {} })
  // All rows share the number 7, so messages name each of them "#7". They are reactive because the
  // selection is a computed value that has to follow `is_checked`.
  rows = ['1', 'e1', '2', 'e77'].map(
    (id) => shallowReactive({ id, sn: '7', is_checked: false, tip: 0 }) as Order,
  )
  for (const { id } of rows) goOnWith(id)
})
// The batch sheet is loaded by a dynamic import, which could otherwise still be running when the
// test environment is torn down.
afterAll(() => vi.dynamicImportSettled())

const run = async (callback: Parameters<ReturnType<typeof useOrderBatch>['run']>[0]) => {
  const batch = useOrderBatch({ rows: () => rows, reload })
  // Not awaited, since the action may be waiting for a dialog or for a reply that the test gives
  // only later.
  void batch.run(callback)
  await settle()
  return batch
}

test.each([
  ['created', '批量确认 打印小票'],
  ['confirm', '批量发单 忽略配送 批量出餐'],
  ['delivery', '再次配送 取消配送 添加小费'],
  ['pickup', '取消配送 批量出餐'],
  ['expect', '再次配送 忽略配送 批量出餐'],
  ['remind', '批量出餐'],
])('the bar of the tab "%s"', (tab, texts) => {
  expect(getOptions(tab).map(({ text }) => text)).toEqual(texts.split(' '))
})

test('nothing ticked, nothing sent', async () => {
  await run('cancelDelivery')
  expect(toast.value?.text).toBe('至少选择一个订单')
  // The check for ticked orders comes before the handler, so not even the question appears.
  expect([calls, [...dialogs]]).toEqual([[], []])
})

test.each(['cancelDelivery', 'ignoreDelivery'] as const)(
  '%s sends nothing when no order is left in the selection once it has asked',
  async (callback) => {
    tick('1')
    await run(callback)
    // The selection is read again after the question. It is empty by now, so whichever way the
    // ignore question is answered, the action ends at the same message.
    tick()
    // Loops over a copy, so that a dialog removed by its own tap can't make the loop skip one.
    for (const { buttons } of dialogs.slice()) buttons.at(-1)!.tap()
    await settle()
    expect(toast.value?.text).toBe('所选订单已不在列表中')
    expect(calls).toEqual([])
  },
)

test('the whole selection goes to the main back end with full ids, and once for a double tap', async () => {
  tick('1', 'e1')
  // The list isn't reloaded yet, so a second tap does nothing.
  reload.mockReturnValueOnce(new Promise(() => {}))
  const batch = await run('batchConfirm')
  void batch.run('batchConfirm')
  expect(calls).toEqual([['/order/works/', { ids: ['1', 'e1'], status: 'confirm' }]])
  expect(reload).toHaveBeenCalledOnce()
})

test.each(['batchConfirm', 'printTicket', 'cancelDelivery'] as const)(
  '%s covers the list until it is answered: what was ticked meanwhile would seem to be done',
  async (callback) => {
    tick('1')
    let reply!: (reply: object) => void
    answer = () => new Promise((resolve) => (reply = resolve))
    // The reload never ends here, so the cover that is gone at the end must have been lifted by
    // the answer and not by the reload.
    reload.mockReturnValueOnce(new Promise(() => {}))
    await run(callback)
    // Only the cancellation asks first; the other two actions have no dialog to tap.
    dialogs[0]?.buttons.at(-1)!.tap()
    await settle()
    expect([calls.length, isCovered.value]).toEqual([1, true])
    reply({})
    await settle()
    expect([reload.mock.calls.length, isCovered.value]).toEqual([1, false])
  },
)

test('without an answer the orders may be confirmed: they wait for a list, and staff are told', async () => {
  tick('1', 'e1')
  answer = () => Promise.reject({ message: '网络开小差' })
  const batch = await run('batchConfirm')
  expect(dialogs.at(-1)?.title).toBe('操作可能已生效')
  // A second request would succeed now, so the count of 1 shows that the orders themselves are
  // held back, not that the service failed again.
  answer = () => ({})
  await batch.run('batchConfirm')
  expect([toast.value?.text, calls.length]).toEqual(['订单正在更新，请稍后再试', 1])
})

test('deliveries are called off one by one, each where it lives; a refusal is not taken for success', async () => {
  tick('1', 'e77')
  // The refusal is a fulfilled reply with a code other than 0, so `sendEach` reports no failure.
  // It is counted in `refused` instead: 1 of 2 here.
  answer = (url) => (url.startsWith(API_ELEME) ? { data: { code: 3, error_tips: '骑手已取货' } } : {})
  await run('cancelDelivery')
  dialogs[0]!.buttons.at(-1)!.tap()
  await settle()
  expect(calls).toEqual([
    ['/delivery/cancel/', { order_id: '1', is_notify: 'false' }],
    [`${API_ELEME}/delivery/cancel/`, { order_id: '77', is_notify: 'false' }],
  ])
  expect(dialogs.map(({ title, message }) => [title, message])).toEqual([['配送取消失败', '#7：骑手已取货']])
  expect(reload).toHaveBeenCalledOnce()
})

test('a slow printer prints no ticket twice', async () => {
  tick('1')
  let printed!: (reply: object) => void
  answer = () => new Promise((resolve) => (printed = resolve))
  const batch = await run('printTicket')
  void batch.run('printTicket')
  expect(calls).toHaveLength(1)
  printed({})
  await settle()
  // Shows that the buttons are released after the printing and the reload; a lock that never
  // opened would pass the check above as well.
  void batch.run('batchConfirm')
  expect(calls).toHaveLength(2)
})

test('a ticket that was not printed is not hidden by those that were', async () => {
  tick('1', 'e1', '2')
  answer = (url) => (url.startsWith(API_ELEME) ? Promise.reject({ message: '打印机离线' }) : {})
  await run('printTicket')
  // Printing keeps the full id "e1" even at the second back end, whereas a cancellation sends the
  // bare number.
  expect(calls.map(([url, fields]) => [url, (fields as { id: string }).id])).toEqual([
    ['/order/printer/', '1'],
    [`${API_ELEME}/order/printer/`, 'e1'],
    ['/order/printer/', '2'],
  ])
  expect(toast.value?.text).toBe('#7：打印机离线')

  // Both ticked orders fail this time. With two reasons `tell` opens one dialog that lists them,
  // while the single failure above was a toast.
  tick('e1', 'e77')
  await run('printTicket')
  expect(dialogs.at(-1)).toMatchObject({
    title: '2个订单操作失败',
    message: '#7：打印机离线<br>#7：打印机离线',
  })
})

describe('dispatch', () => {
  test('of a single order opens its own dispatch', async () => {
    tick('e1')
    await run('batchOrder')
    expect(popups[0]!.options.options).toMatchObject({ id: 'e1', parentName: 'OrderIndex' })
    expect(calls).toEqual([])
  })

  test('of several asks the main back end first, and reloads when the sheet closes', async () => {
    tick('1', 'e1', 'e77')
    // Echoes the ids of the request, so the groups in the popup reveal which back end they came
    // from and in what order.
    answer = (_url, { ids }) => ({ data: [{ orders: ids }] })
    await run('batchOrder')
    expect(calls).toEqual([
      ['/delivery/getsOrderSendInfo/', { ids: ['1'] }],
      [`${API_ELEME}/delivery/getsOrderSendInfo/`, { ids: ['e1', 'e77'] }],
    ])
    const { options } = popups[0]!
    expect(options.title).toBe('已选择3单')
    expect(options.options).toMatchObject({ options: [{ orders: ['1'] }, { orders: ['e1', 'e77'] }] })
    options.events!.close!()
    expect(reload).toHaveBeenCalledOnce()
  })

  test('of several opens and covers nothing once the list was left', async () => {
    tick('1', '2')
    let reply!: (reply: object) => void
    answer = () => new Promise((resolve) => (reply = resolve))
    await run('batchOrder')
    expect(isCovered.value).toBe(true)
    // The list is left while the request is on its way, so its answer arrives on another page.
    changePage({ key: 'another', isBrowser: false })
    // One group is returned, so the missing popup can't be put down to an empty answer.
    reply({ data: [{}] })
    await settle()
    expect([popups.length, isCovered.value]).toEqual([0, false])
  })

  test('refused by the main back end asks no other, and waits until that was read', async () => {
    tick('1', 'e1')
    // The back ends are asked in turn, so this rejection ends the action before the request for
    // "e1". The code is a string here and is compared as a number.
    answer = () => Promise.reject({ errno: '8182', message: '订单已发配送' })
    await run('againDelivery')
    expect(calls).toHaveLength(1)
    expect(dialogs).toHaveLength(1)
    expect(popups).toHaveLength(0)
  })
})
