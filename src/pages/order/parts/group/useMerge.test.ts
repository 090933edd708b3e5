/*
 * Drives `useMerge` inside a mounted page while `$api.call` is replaced, so that each test decides
 * when and in which order the requests for groups, prices and dispatch are answered. Requests wait
 * in `calls` until `take` removes them, hence an empty `calls` at the end of a test means that
 * nothing further was asked. The tests cover outdated answers, the choice of company and rider,
 * the outcomes of a dispatch, and price requests that are cancelled when something else needs to
 * go first.
 */
import { createApp, type App } from 'vue'
import { createPinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { goOnWith, orderNames } from '@/components/order/changeOrder'
import { useAccountStore } from '@/store/modules/account'
import type { GroupProvider, GroupQuote } from '@/types/group'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { isLoading, toast } from '@/utils/toast'
import { useMerge, type Merge } from './useMerge'

interface Call {
  path: string
  fields: Record<string, unknown>
  resolve: (reply: object) => void
  reject: (failure: object) => void
  /**
   * Aborting only sets this flag. The fake request stays open until the test rejects it.
   */
  isAborted: () => boolean
}
let calls: Call[] = []
vi.spyOn($api, 'call').mockImplementation(
  (url, fields, _method, controller?: AbortController) =>
    new Promise((resolve, reject) => {
      // No colleague has called couriers in the meantime.
      if (url.endsWith('/delivery/getSendInfo/')) return resolve({})
      if (url.endsWith('/rider/dispatch/')) return resolve({ data: [{ id: 5 }] })
      // The word after "/group/" becomes the path: "groups", "amount" or "sends". For another
      // address the match is null, and the error rejects the promise.
      calls.push({
        path: url.match(/\/group\/(\w+)/)![1]!,
        fields: fields as Call['fields'],
        resolve,
        reject,
        isAborted: () => !!controller?.signal.aborted,
      })
    }),
)
/**
 * A timer runs after the promise callbacks that are already queued, so chains of awaits get on
 * before the test continues.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

/** Takes the oldest call of this kind that has no answer yet. */
function take(path: string) {
  const at = calls.findIndex((call) => call.path === path)
  expect(at, `a call of ${path}`).toBeGreaterThanOrEqual(0)
  return calls.splice(at, 1)[0]!
}

const [first, second, third] = ['1', 'e1', '3'].map((id) => ({ id, sn: `${id}0` }))
const dada = { id: 7, tag: 'dada', name: '达达秒送' }
const own = { id: 8, tag: 'rider', name: '自有骑手' }

let page: App
let merge: Merge
const onSent = vi.fn()
const onLost = vi.fn()

/**
 * Answers the oldest open request for a group, then one price request per quote, in the order of
 * the companies. With fewer quotes than companies, the remaining requests stay open. The orders
 * come back reversed, to show that the ids sent later follow the selection and not this reply. The
 * companies are cloned because `useMerge` writes prices into the rows, which would otherwise leak
 * into other tests.
 */
async function group(logistics: GroupProvider[], ...quotes: GroupQuote[]) {
  const { fields, resolve } = take('groups')
  const orders = String(fields.ids)
    .split(',')
    .map((id) => ({ id, sn: `${id}0` }))
  resolve({ data: { orders: orders.reverse(), logistics: structuredClone(logistics) } })
  await settle()
  for (const data of quotes) take('amount').resolve({ data })
  await settle()
}

// The dialogs, the toast and the two spies are shared by the tests and must be reset. `popups`
// isn't emptied here, so tests read its last entry.
beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  calls = []
  dialogs.length = 0
  toast.value = undefined
  for (const id of ['1', 'e1', '3']) goOnWith(id)
  onSent.mockReset()
  onLost.mockReset()
  const setup = () => {
    useAccountStore().setAccountDetail({ id: 1, type: 1 })
    merge = useMerge({ place: () => ({ shopId: 301, baseUrl: '' }), onSent, onLost })
    return () => null
  }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  page = createApp({ setup }).use(createPinia()).use(router)
  page.mount(document.createElement('div'))
})

// Parts of a sheet that are still loading would fail after the test environment is gone.
afterAll(() => vi.dynamicImportSettled())

test('a late answer doesn’t bring back the group of an earlier selection', async () => {
  merge.toggle(first!)
  merge.toggle(second!)
  // This is the request for the first order alone. The one for both orders is still in `calls`,
  // and `group` answers it first.
  const late = take('groups')
  await group([dada], { amount: 9 })
  late.resolve({ data: { orders: [first], logistics: [own] } })
  await settle()
  expect(merge.groups.orders).toHaveLength(2)
  expect(merge.deliveryList).toMatchObject([{ tag: 'dada', amount: 9 }])

  merge.toggle(third!)
  // The prices belong to "1,e1" while the selection is now "1,e1,3", so submitting is blocked
  // until they match again.
  expect(merge.canSubmit, 'the price is that of two orders').toBe(false)
  take('groups').reject({ message: '订单已取消' })
  await settle()
  expect(toast.value?.text).toBe('订单已取消')
  // A failure clears the group but keeps the selection, so the user can remove an order and go on.
  expect([merge.groups, merge.isFailed]).toEqual([{}, true])
  expect(merge.currentDelivery).toBeUndefined()
  expect(merge.selectedIds).toEqual(['1', 'e1', '3'])
  expect(isLoading.value).toBe(false)

  // The numeric 3 must match the id "3", since ids are compared as strings.
  merge.removeItem({ id: 3 })
  await group([])
  expect([merge.groups.orders?.length, merge.isFailed]).toEqual([2, false])
  expect(merge.canSubmit).toBe(false)
  merge.removeItem(second!)
  merge.removeItem(first!)
  expect(merge.groups, 'nobody is asked about no orders').toEqual({})
})

// Two rows are marked as default, and the later one, dada, wins. Its failed price still sets
// `isQuoted`, so it can be submitted, with "计价失败" in place of the error's own message. The third
// row's request is never answered and blocks nothing.
test('the last default is chosen, and waits for its price; one without a price can be sent', async () => {
  merge.toggle(first!)
  await group([{ ...own, is_default: 1 }, { ...dada, is_default: 1 }, own])
  expect(merge.currentDelivery).toMatchObject({ tag: 'dada' })
  expect(merge.canSubmit).toBe(false)
  take('amount').resolve({ data: { amount: 5, dispatch_type: 0 } })
  take('amount').reject({ message: '超时' })
  await settle()
  expect(merge.deliveryList).toMatchObject([{ amount: 5 }, { message: '计价失败' }, { tag: 'rider' }])
  expect(merge.btnStr).toBe('立即配送')
  expect(merge.canSubmit).toBe(true)
  // Own riders with `dispatch_type` 0 don't take orders themselves, so the button asks for a
  // rider.
  merge.selectDelivery(merge.deliveryList[0]!)
  expect(merge.btnStr).toBe('选择配送员')
})

test('who may not call couriers is told so', async () => {
  useAccountStore().setAccountDetail({ id: 2, access: '45' })
  merge.toggle(first!)
  await group([dada], { amount: 9 })
  void merge.doSubmit()
  expect(toast.value?.text).toBe('您没有配送下单的权限')
  expect(calls).toHaveLength(0)
})

test.each([
  ['a courier company', dada, 0],
  ['a rider', own, 5],
])('while %s is being called, nothing on the panel can be changed', async (_who, row, rider_id) => {
  merge.toggle(first!)
  await group([row], { amount: 9, dispatch_type: 0 })
  void merge.doSubmit()
  await settle()
  // Own riders open a sheet first: one must be selected there and confirmed with the button before
  // anything is sent.
  if (rider_id) {
    const { events, options } = popups.at(-1)!.options
    events!.selected!({ id: rider_id } as never)
    options!.buttons![0]!.cb!()
    await settle()
  }
  const { fields, resolve } = take('sends')
  expect([fields.rider_id, isLoading.value]).toEqual([rider_id, true])
  resolve({})
  await settle()
  expect(isLoading.value).toBe(false)
})

test('who chooses a rider for orders of which one is gone sees the new price first', async () => {
  merge.toggle(first!)
  merge.toggle(second!)
  // Drops the outdated request for one order, so that `group` answers the one for both.
  take('groups')
  await group([own], { amount: 9, dispatch_type: 0 })
  void merge.doSubmit()
  await settle()
  // The new group replaces the rows while the sheet is open. The row that the dispatch began with
  // is no longer in `deliveryList`, so the chosen rider leads to a message and no call.
  merge.removeItem(second!)
  await group([own], { amount: 5, dispatch_type: 0 })
  const { events, options } = popups.at(-1)!.options
  events!.selected!({ id: 5 } as never)
  options!.buttons![0]!.cb!()
  await settle()
  expect([toast.value?.text, calls]).toEqual(['其余订单重新计价后，请再次下单', []])
})

describe('two orders', () => {
  beforeEach(async () => {
    merge.toggle(first!)
    await group([dada], {})
    merge.toggle(second!)
    await group([dada], { amount: '14.6', preId: 'p1' })
    // Submitted twice, as by a double tap. The first test below finds a single dispatch.
    void merge.doSubmit()
    void merge.doSubmit()
    await settle()
  })

  test('go out once, with the ids as they are', async () => {
    const { fields, resolve } = take('sends')
    // Comparing entries also checks the order of the fields. The price "14.6" arrives as a string
    // and is sent as a number.
    expect(Object.entries(fields)).toEqual([
      ['ids', '1,e1'],
      ['shopId', 301],
      ['rider_id', 0],
      ['remark', ''],
      ['logistic_id', 7],
      ['logistic_tag', 'dada'],
      ['preId', 'p1'],
      ['amount', 14.6],
      ['deliveryTime', 0],
      ['sns', '10,e10'],
    ])
    expect(calls).toHaveLength(0)
    expect(merge.btnStr).toBe('正在下单...')
    resolve({})
    await settle()
    expect(toast.value?.text).toBe('一取多投下单成功')
    expect(merge.selectedIds).toEqual([])
    expect(onSent).toHaveBeenCalledWith([first, second])
  })

  // A refusal, in either form, leaves both orders selected for another try. An error without
  // `errno` doesn't tell whether they went out, so they leave the selection and `onLost` is
  // called.
  test.each([
    [
      'in an accepted reply',
      ({ resolve }: Call) => resolve({ data: { code: 1, error_tips: '暂无骑手' } }),
      2,
    ],
    ['with an error', ({ reject }: Call) => reject({ errno: 0, message: '暂无骑手' }), 2],
    ['by the line, may have gone out', ({ reject }: Call) => reject({ message: '网络开小差' }), 0],
  ])('refused %s', async (_how, answer, left) => {
    answer(take('sends'))
    await settle()
    expect(merge.selectedIds).toHaveLength(left)
    expect(merge.btnStr).toBe('配送下单')
    expect(onSent).not.toHaveBeenCalled()
    expect(onLost).toHaveBeenCalledTimes(left ? 0 : 1)
  })
})

test.each([
  ['refused', { errno: 0, message: '暂无骑手' }, '#10未发单：暂无骑手'],
  ['lost', { message: '网络开小差' }, undefined],
])(
  'who has left is told of a call that was %s, and nothing else opens or loads',
  async (_how, failure, text) => {
    orderNames.set('1', '#10')
    merge.toggle(first!)
    await group([dada], { amount: 9 })
    const sent = merge.doSubmit()
    await settle()
    // Changing the selection during the dispatch asks for another group. That request is taken and
    // left unanswered, so only requests made after leaving could remain in `calls`.
    merge.toggle(second!)
    take('groups')
    page.unmount()
    take('sends').reject(failure)
    await sent
    await settle()
    expect([toast.value?.text, calls, isLoading.value]).toEqual([text, [], false])
    expect(onLost).not.toHaveBeenCalled()
  },
)

// The first company gets its price, and the request for the second stays open as `silent`.
describe('a company that names no price', () => {
  let silent: Call
  async function begin(chosen: GroupProvider, quote: GroupQuote) {
    merge.toggle(first!)
    await group(
      [
        { ...chosen, is_default: 1 },
        { id: 9, tag: 'uupt', name: 'UU跑腿' },
      ],
      quote,
    )
    silent = take('amount')
  }
  // The company that has its price is skipped, so the new request can only be for "uupt".
  const isAskedAnew = () => expect(take('amount')).toMatchObject({ fields: { logistic_tag: 'uupt' } })

  test('holds up no dispatch, and is asked again after a refusal', async () => {
    await begin(dada, { amount: 9 })
    const sent = merge.doSubmit()
    expect(silent.isAborted()).toBe(true)
    // Ends the cancelled request by hand. Because it was aborted, the row isn't marked as quoted,
    // and `askPrices` includes it again after the dispatch.
    silent.reject({})
    await settle()
    take('sends').reject({ errno: 5, message: '余额不足' })
    await sent
    await settle()
    isAskedAnew()
    expect(merge.deliveryList[1]!.isQuoted).toBeUndefined()
  })

  test('holds up no list of riders, and is asked again if none is chosen', async () => {
    await begin(own, { amount: 9, dispatch_type: 0 })
    // Closing the sheet makes `doSubmit` reject with "close". The handler is attached at once, so
    // the rejection never goes unhandled.
    const left = merge.doSubmit().catch((how) => how)
    expect(silent.isAborted()).toBe(true)
    await settle()
    popups.at(-1)!.closed()
    expect(await left).toBe('close')
    isAskedAnew()
  })

  test('holds up no other selection', async () => {
    await begin(dada, { amount: 9 })
    merge.toggle(second!)
    expect(silent.isAborted()).toBe(true)
  })
})
