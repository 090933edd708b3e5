/*
 * Pins how figures are rounded and given a unit, and with which Unix times a period is asked for.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { moneyFigure, timeFigure } from './figures'
import { useStats } from './useStats'

afterEach(() => void vi.useRealTimers())

// The unit is chosen before rounding: 3599 is less than an hour, and 3599 / 60 = 59.98 becomes
// "60.0" minutes. Zero stays a number without decimals.
test.each([
  [undefined, 0, '分钟'],
  [-5, 0, '分钟'],
  ['30', '0.5', '分钟'],
  [3599, '60.0', '分钟'],
  [3600, '1.0', '小时'],
  [5400, '1.5', '小时'],
])('%s seconds are %s %s', (seconds, value, unit) =>
  expect(timeFigure(seconds)).toMatchObject({ value, unit }),
)

test.each([
  [undefined, 0, 0],
  [-100, 0, 0],
  [5, 0.05, '0.05'],
  ['1200', 12, '12.00'],
  [1990, 19.9, '19.90'],
])('%s fen are %s yuan, or %s with decimals', (fen, short, full) => {
  expect(moneyFigure('', fen).value).toBe(short)
  expect(moneyFigure('', fen, 2).value).toBe(full)
})

test('a period runs from the local midnight of its first day to that of its last', () => {
  // Shortly after local midnight, where clocks are well ahead of UTC, a day taken from UTC would
  // still be the 14th.
  vi.setSystemTime('2026-03-15T00:30:00')
  const ask = vi.fn().mockResolvedValue({})
  const midnight = (day: number) => new Date(2026, 2, day).getTime() / 1000
  const { choosePeriod } = useStats(ask)
  expect(ask).toHaveBeenLastCalledWith({ start_time: midnight(15), end_time: midnight(15) })
  choosePeriod({ start_time: '2026-03-05', end_time: '2026-03-12' })
  expect(ask).toHaveBeenLastCalledWith({ start_time: midnight(5), end_time: midnight(12) })
})
