import { createApp } from 'vue'
import { createPinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useDispatchEntry } from './useDispatchEntry'
import { eventBus } from '@/utils/eventBus'
import { callCouriers, mayBeCalled } from './underWay'

const refused = { errno: 5011, message: '附近骑手较少' }
const offline = { message: '网络开小差' }

test('only an answer tells whether couriers were called, to every later view', async () => {
  const call = vi.spyOn($api, 'call')
  const send = () => callCouriers('e42', '/delivery/submit/', {}).catch(() => {})
  for (const [outcome, isOpen] of [
    [() => Promise.reject(offline), true],
    [() => Promise.reject(refused), false],
    [() => Promise.reject(offline), true],
    [() => Promise.resolve({ errno: 1 }), false],
  ] as const) {
    call.mockImplementationOnce(outcome as never)
    const sent = send()
    expect(mayBeCalled('e42')).toBe(true)
    await sent
    expect(mayBeCalled('e42')).toBe(isOpen)
  }
  expect(mayBeCalled('42')).toBe(false)
})

test('after a quick dispatch without an answer the list shows what is true', async () => {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const app = createApp({}).use(createPinia()).use(router)
  const { quickSend } = app.runWithContext(useDispatchEntry)
  const onReset = vi.fn()
  eventBus.$on('resetOrder', onReset)
  const call = vi.spyOn($api, 'call')
  call.mockRejectedValueOnce(refused)
  expect(await quickSend('7')).toBe(false)
  expect(onReset).not.toHaveBeenCalled()
  call.mockRejectedValueOnce(offline)
  expect(await quickSend('7')).toBe(false)
  expect(onReset).toHaveBeenCalledExactlyOnceWith({ id: '7' })
})
