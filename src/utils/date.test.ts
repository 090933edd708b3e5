/*
 * Checks formatting, relative times and day comparisons. Expected instants are built in local
 * time, as the code reads them, so the tests hold in any time zone.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { dateCheck, dateFormat, getTime, nowDateSubscribe } from './date'
import { timeFormat } from './timeFormat'

afterEach(() => vi.useRealTimers())

/**
 * Months count from 0 as in `Date`, so 2 is March.
 */
const seconds = (...date: [number, number, number, number?, number?, number?]) =>
  Math.floor(new Date(...date).getTime() / 1000)

// "yy" takes the last two digits of the year, and "q" gives quarter 1 for March.
test.each([
  ['yyyy-MM-dd hh:mm', '2024-03-05 14:07'],
  ['yyyyMMdd', '20240305'],
  ['yy/M/d h:m:s q S', '24/3/5 14:7:9 1 20'],
])('a date as %s', (format, text) => {
  expect(dateFormat(new Date(2024, 2, 5, 14, 7, 9, 20), format)).toBe(text)
})

test('without a date there is no text', () => {
  expect(dateFormat(undefined, 'yyyy')).toBe('')
  expect(dateFormat(new Date('never'), 'yyyy')).toBe('')
})

// The rows sit on both sides of each change of unit; from 259200 seconds, three days, the date
// itself is shown.
test.each([
  [-5, '1秒钟前'],
  [30, '30秒钟前'],
  [3599, '59分钟前'],
  [3600, '1小时前'],
  [86399, '23小时前'],
  [86400, '1天前'],
  [259199, '2天前'],
  [259200, '2024-03-04 09:05'],
])('%i seconds ago reads %s', (passed, text) => {
  const now = seconds(2024, 2, 7, 9, 5)
  expect(timeFormat(now - passed, now)).toBe(text)
})

test('a reservation is due by its calendar day', () => {
  // At 20:00 on 1 January the limit is the coming midnight: 23:59 today is due, 00:00 on the 2nd
  // isn't.
  vi.useFakeTimers({ now: new Date(2025, 0, 1, 20, 0) })
  const due = [
    seconds(2024, 11, 31, 23, 59),
    seconds(2025, 0, 1, 23, 59),
    seconds(2025, 0, 2),
    seconds(2025, 1, 1),
  ].map((time) => nowDateSubscribe({ delivery_time: String(time) }))
  expect(due).toEqual([true, true, false, false])
})

test('dates as the service writes them', () => {
  expect(getTime('2024-03-07 09:05:10')).toBe(seconds(2024, 2, 7, 9, 5, 10))
  expect(getTime('')).toBeUndefined()
  expect(dateCheck('2024-03-07', '2024-03-08')).toBe(false)
  expect(dateCheck('2024-03-08', '2024-03-08')).toBe(true)
})
