/*
 * Checks that a notice is held back while a finger is on the list box and appears after it is
 * lifted. The composable runs in the `setup` of a mounted app and reads rows, notice and box
 * through getters, so the test can change the notice later.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick, ref } from 'vue'
import type { Order } from '@/types/order'
import { useSteadyRows } from './useSteadyRows'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a notice that would move the rows waits until the finger has left', async () => {
  const rows = [{ id: '7' } as Order]
  const notice = ref('')
  const box = document.createElement('div')
  let steady!: ReturnType<typeof useSteadyRows>
  const app = createApp({
    setup() {
      steady = useSteadyRows(
        () => rows,
        () => notice.value,
        () => box,
      )
      return () => null
    },
  })
  app.mount(document.createElement('div'))

  box.dispatchEvent(new Event('touchstart'))
  notice.value = '饿了么订单'
  await nextTick()
  expect(steady.shownNotice.value).toBe('')
  box.dispatchEvent(new Event('touchend'))
  // Fake timers stand still until they are moved, so any delay after `touchend` only passes here.
  await vi.advanceTimersByTimeAsync(500)
  expect(steady.shownNotice.value).toBe('饿了么订单')
  app.unmount()
})
