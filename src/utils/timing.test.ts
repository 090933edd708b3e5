/*
 * Pins down the time limits of `throttle` and `debounce` on a fake clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { debounce, throttle } from './timing'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a throttled call runs at once, and then once per interval', () => {
  const run = vi.fn()
  const tap = throttle(run, 1000)
  let now = 0
  for (const at of [0, 500, 1000, 1200, 2100, 2201]) {
    vi.advanceTimersByTime(at - now)
    now = at
    tap(at)
  }
  // The call at 1000 is still dropped, exactly one interval after the first. The next interval
  // counts from 1200, so 2100 is too early and 2201 runs.
  expect(run.mock.calls).toEqual([[0], [1200], [2201]])
})

test('a burst runs once, with the receiver and arguments of its last call', () => {
  const search = {
    found: '',
    run: debounce(function (this: { found: string }, text: string) {
      this.found += text
    }),
  }
  for (const text of ['a', 'ab', 'abc']) {
    search.run(text)
    // One millisecond short of the wait, so each call restarts it.
    vi.advanceTimersByTime(299)
  }
  expect(search.found).toBe('')
  vi.advanceTimersByTime(1)
  expect(search.found).toBe('abc')
})
