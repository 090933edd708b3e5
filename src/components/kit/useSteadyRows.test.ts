/*
 * Runs `useSteadyRows` in a tiny component and checks when changes reach the screen. `open` hands
 * it rows, a notice and a bare element as the scrolling box; the tests then send touch events to
 * that box, change the data and move the faked clock on. The box is never laid out, so the last
 * test supplies its position and height by hand.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createApp, nextTick, ref, shallowRef } from 'vue'
import type { Order } from '@/types/order'
import { useSteadyRows } from './useSteadyRows'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The composable registers lifecycle hooks, so it has to be called within `setup`, and its touch
 * listeners exist only once the app is mounted.
 */
function open(orders: string[], isForm = false) {
  const rows = shallowRef(orders.map((id) => ({ id }) as Order))
  const notice = ref('')
  const box = document.createElement('div')
  let steady!: ReturnType<typeof useSteadyRows>
  const app = createApp({
    setup() {
      steady = useSteadyRows(
        () => rows.value,
        () => notice.value,
        () => box,
        { isForm },
      )
      return () => null
    },
  })
  app.mount(document.createElement('div'))
  onTestFinished(() => app.unmount())
  return { rows, notice, box, steady, shown: () => steady.shownKeys.value.join(' ') }
}

test('a notice that would move the rows waits until the finger has left', async () => {
  // One row is needed here, because with an empty list `update` doesn't wait for the finger.
  const { notice, box, steady } = open(['7'])
  box.dispatchEvent(new Event('touchstart'))
  notice.value = '饿了么订单'
  await nextTick()
  expect(steady.shownNotice.value).toBe('')
  box.dispatchEvent(new Event('touchend'))
  // `touchend` shortens the wait from 3000 ms to 120 ms, and `update` looks again after 120 ms at
  // most, so 500 ms are enough.
  await vi.advanceTimersByTimeAsync(500)
  expect(steady.shownNotice.value).toBe('饿了么订单')
})

test('under the finger rows keep their places, and only new ones come after them', async () => {
  const { rows, box, shown } = open(['7', '6'])
  const [seven, six] = rows.value as [Order, Order]
  box.dispatchEvent(new Event('touchstart'))
  // Row 5 is beyond the two known rows and has a new id, so it is appended at once; the swap of 6
  // and 7 has to wait.
  rows.value = [six, seven, { id: '5' } as Order]
  await nextTick()
  expect(shown()).toBe('7 6 5')
  box.dispatchEvent(new Event('touchend'))
  await vi.advanceTimersByTimeAsync(500)
  expect(shown()).toBe('6 7 5')
})

test('a line that the user removes from a form goes at once, and the others take taps at once', async () => {
  const { rows, box, shown, steady } = open(['7', '6', '5'], true)
  box.dispatchEvent(new Event('touchstart'))
  box.dispatchEvent(new Event('touchend'))
  // The finger has only just left, so an ordinary list would still hold this change back.
  rows.value = rows.value.slice(1)
  await nextTick()
  expect([shown(), steady.isSettling.value]).toEqual(['6 5', false])
})

test.each([
  ['a notice above it', [[140, 560]], true],
  ['a keyboard or the tab bar', [[100, 300]], false],
  [
    'the page cache',
    [
      [0, 0],
      [140, 560],
    ],
    false,
  ],
])('after a change of its height by %s the list takes no taps: %o %s', (_, changes, expected) => {
  let resized!: (entries: { target: Element }[]) => void
  vi.stubGlobal(
    'ResizeObserver',
    class {
      /**
       * Keeps the callback, so that the test can report a change of size itself. The stub has to
       * be in place before `open`, which creates the observer.
       */
      constructor(run: typeof resized) {
        resized = run
      }
      observe() {}
      disconnect() {}
    },
  )
  onTestFinished(() => void vi.unstubAllGlobals())
  const { box, steady } = open([])
  // The first pair sets the starting place, top 100. A top of 140 is a move by 40 pixels and
  // settles the list; a height of 0 forgets the place, so the 140 after it has nothing to be
  // compared with.
  for (const [top, height] of [[100, 600], ...changes]) {
    vi.spyOn(box, 'clientHeight', 'get').mockReturnValue(height!)
    vi.spyOn(box, 'getBoundingClientRect').mockReturnValue({ top } as DOMRect)
    resized([{ target: box }])
  }
  expect(steady.isSettling.value).toBe(expected)
})
