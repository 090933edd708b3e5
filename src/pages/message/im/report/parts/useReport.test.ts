import { afterEach, expect, test, vi } from 'vitest'
import { periods } from './useReport'

afterEach(() => void vi.useRealTimers())

test.each([
  ['2026-03-15', ['2026-03-14 2026-03-14', '2026-03-07 2026-03-14', '2026-03-01 2026-03-14']],
  // On the first day of a month the period "本月" is empty.
  ['2026-03-01', ['2026-02-28 2026-02-28', '2026-02-21 2026-02-28', '2026-03-01 2026-02-28']],
])('the periods end on the day before %s', (day, expected) => {
  vi.setSystemTime(`${day}T08:00:00`)
  const ranges = periods.flatMap(({ range }) => (range ? [Object.values(range()).join(' ')] : []))
  expect(ranges).toEqual(expected)
})
