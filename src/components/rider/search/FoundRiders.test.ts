/*
 * Mounts the rider search with a mocked service that finds nobody, and counts the requests: one on
 * opening, one after a change that was still being sent, and those caused by typing or by the
 * search key.
 */
import { createApp, h, nextTick } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { routerKey, type Router } from 'vue-router'
import { $api } from '@/api'
import { followed } from '@/composables/listChanges'
import FoundRiders from './FoundRiders.vue'

afterEach(() => void vi.useRealTimers())

function open() {
  // The spy stays in place between tests, so its calls are reset on each opening.
  const call = vi
    .spyOn($api, 'call')
    .mockReset()
    .mockResolvedValue({ data: { data: [] } })
  const root = document.createElement('div')
  createApp(() => h(FoundRiders, { url: '/rider/rider/' }, { default: () => null }))
    .provide(routerKey, {} as Router)
    .mount(root)
  return { call, root }
}

test('what was still being sent when the list was asked for is in it too', async () => {
  let answer = () => {}
  // A change that stays open until `answer` is called. The list asks without waiting for it, then
  // once more when it has ended.
  void followed(() => new Promise<void>((resolve) => (answer = resolve)))
  const { call } = open()
  await new Promise((resolve) => setTimeout(resolve))
  expect(call).toHaveBeenCalledOnce()
  answer()
  await vi.waitFor(() => expect(call).toHaveBeenCalledTimes(2))
})

test('typing asks once, when the fingers rest; the search key asks the same again', async () => {
  vi.useFakeTimers()
  const { call, root } = open()
  const input = root.querySelector('input')!
  async function type(text: string) {
    input.value = text
    input.dispatchEvent(new Event('input'))
    await nextTick()
  }
  // The second text arrives 299 ms after the first and starts the wait of 300 ms again. Up to here
  // only the request from opening has gone out; one more millisecond sends "小王".
  for (const text of ['小', '小王']) {
    await type(text)
    await vi.advanceTimersByTimeAsync(299)
  }
  expect(call).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(1)
  root.querySelector('form')!.dispatchEvent(new Event('submit'))
  await vi.advanceTimersByTimeAsync(300)
  await type('')
  await vi.advanceTimersByTimeAsync(300)
  const asked = call.mock.calls.map(([, fields]) => (fields as { keyword: string }).keyword)
  expect(asked).toEqual(['', '小王', '小王', ''])
})
