/*
 * Replaces `$api.call` to decide how a dispatch ends, and checks what is remembered about it by
 * order id: whether couriers may have been called, and whether the order takes another change.
 * That memory lives in the modules and outlasts a test, so the tests use different ids. The last
 * test goes the longer way through `quickSend` and `changeOrder`, with the event that tells lists
 * to reset the order.
 */
import { createApp } from 'vue'
import { createPinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { changeOrder, ordersAsked } from '@/components/order/changeOrder'
import { useDispatchEntry } from './useDispatchEntry'
import { eventBus } from '@/utils/eventBus'
import { callCouriers, mayBeCalled } from './underWay'

/**
 * An `errno` makes a failure an answer: the service has said no. `offline` has neither `errno` nor
 * `status`, so the request may have arrived.
 */
const refused = { errno: 5011, message: '附近骑手较少' }
const offline = { message: '网络开小差' }

test('only an answer tells whether couriers were called, to every later view', async () => {
  const call = vi.spyOn($api, 'call')
  // The failure goes on to the caller as well, so it is swallowed here. `callCouriers` attaches
  // its own handler before this one, so the order's state is already updated when `sent` settles.
  const send = () => callCouriers('e42', '/delivery/submit/', {}).catch(() => {})
  // The order matters: no answer marks the order, the refusal clears the mark, the next lost
  // answer sets it again and a success clears it. Each row thus starts from the opposite state.
  for (const [outcome, isOpen] of [
    [() => Promise.reject(offline), true],
    [() => Promise.reject(refused), false],
    [() => Promise.reject(offline), true],
    [() => Promise.resolve({ errno: 1 }), false],
  ] as const) {
    call.mockImplementationOnce(outcome as never)
    const sent = send()
    // True at once, before any answer, because the dispatch is noted in the same step that sends
    // it.
    expect(mayBeCalled('e42')).toBe(true)
    await sent
    expect(mayBeCalled('e42')).toBe(isOpen)
  }
  // Ids are compared in full: what happened to 'e42' says nothing of '42'.
  expect(mayBeCalled('42')).toBe(false)
})

test('while a dispatch waits for its answer, its order takes no other change', async () => {
  let answer!: (reply: object) => void
  vi.spyOn($api, 'call').mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const sent = callCouriers('8', '/delivery/submit/', {})
  const cancel = vi.fn(async () => {})
  // False means the change was turned down; `cancel` hasn't run.
  expect(await changeOrder('8', cancel)).toBe(false)
  answer({ errno: 1 })
  await sent
  // The order is released a few promise steps after the answer, so the change is tried until it is
  // taken. That `cancel` ran once shows that no refused attempt reached it.
  await vi.waitFor(async () => expect(await changeOrder('8', cancel)).toBe(true))
  expect(cancel).toHaveBeenCalledOnce()
})

test('after a quick dispatch without an answer nobody is called until a list shows what is true', async () => {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const app = createApp({}).use(createPinia()).use(router)
  // `useDispatchEntry` gets the store and router by injection, which outside a component needs the
  // app's context.
  const { quickSend } = app.runWithContext(useDispatchEntry)
  const onReset = vi.fn()
  eventBus.$on('resetOrder', onReset)
  // Calls of earlier tests are forgotten, or the count of 2 below would be wrong.
  const call = vi.spyOn($api, 'call').mockReset()
  const tap = () => changeOrder('7', () => quickSend('7'))
  call.mockRejectedValueOnce(refused)
  expect(await tap()).toBe(false)
  expect(onReset).not.toHaveBeenCalled()
  call.mockRejectedValueOnce(offline)
  expect(await tap()).toBe(false)
  expect(onReset).toHaveBeenCalledExactlyOnceWith({ id: '7' })
  // This tap sends nothing: the count stays at 2, the refused call and the lost one.
  expect(await tap()).toBe(false)
  expect(call).toHaveBeenCalledTimes(2)
  // Stands for a list that has been loaded since; after it the order can be dispatched again.
  ordersAsked(false)()
  call.mockResolvedValueOnce({})
  expect(await tap()).toBe(true)
})
