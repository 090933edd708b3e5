/*
 * Plays a list whose height changes while `scrollBack` holds its position, on fake timers so that
 * its waiting periods pass at once.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { scrollBack } from './scrollBack'

afterEach(() => void vi.useRealTimers())

test('a list stands where it was left though its rows were taken for higher at first, until it is moved', async () => {
  vi.useFakeTimers()
  const box = document.body.appendChild(document.createElement('div'))
  let end = 2000
  Object.assign(box, { scrollTo: (_left: number, top: number) => (box.scrollTop = Math.min(top, end)) })
  /** The list grows to this height, because further rows were drawn or loaded. */
  async function grow(to: number) {
    end = to
    // A shorter list pushes the position up, as a browser would.
    box.scrollTop = Math.min(box.scrollTop, end)
    box.append('row')
    await vi.advanceTimersByTimeAsync(100)
    return box.scrollTop
  }

  scrollBack(() => box, 1200)
  expect([await grow(800), await grow(1300)]).toEqual([800, 1200])
  window.dispatchEvent(new Event('wheel'))
  box.scrollTop = 300
  expect(await grow(2000)).toBe(300)

  // `scrollBack` does nothing if the element is already scrolled. From 0 it reaches 1200 at once
  // and ends after 400 ms of calm, so the later move to 300 stays.
  box.scrollTop = 0
  scrollBack(() => box, 1200)
  await vi.advanceTimersByTimeAsync(1000)
  box.scrollTop = 300
  expect(await grow(2000), 'it was long reached').toBe(300)
})
