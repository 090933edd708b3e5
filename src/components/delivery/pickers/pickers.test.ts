/*
 * Checks the pure helpers behind the amount and time pickers. The clock is passed in as a fixed
 * Date, so the expected slots, days and ends don't depend on when the tests run.
 */
import { expect, test } from 'vitest'
import { typedAmount } from './amounts'
import { daysFrom, daysUntil, endOf, timesOf } from './deliveryTimes'

/**
 * Without an offset the text is read as local time, the same zone in which `getHours` and
 * `startOf('day')` count.
 */
const at = (time: string, day = '2026-12-30') => new Date(`${day}T${time}`)

// At 14:21 the minutes round up to 30, so 870 / 10 skips 87 of 144 slots; the other 57 and the
// label make 58. Seconds are ignored: 14:20:40 still offers 14:20.
test.each([
  ['14:20:40', ['现在', '14:20', '14:30'], 59],
  ['14:21:00', ['现在', '14:30', '14:40'], 58],
  ['23:50:59', ['现在', '23:50'], 2],
  ['23:51:00', ['现在'], 1],
  ['00:00:00', ['现在', '00:00', '00:10'], 145],
])('at %s today offers %j first', (time, first, count) => {
  const times = timesOf('今天', at(time), '现在')
  expect(times.slice(0, 3)).toEqual(first)
  expect(times).toHaveLength(count)
  expect(times.at(-1)).toBe(count > 1 ? '23:50' : '现在')
})

// The rounding stays at ten minutes whatever the step: 10:51 gives 660, and 660 / 5 is slot 132,
// 11:00. At 23:51 the start is slot 288, past the last one, so only the label is left.
test('in steps of five minutes today still begins at full ten', () => {
  const first = (time: string) => timesOf('今天', at(time), '现在', 5).slice(0, 4)
  expect(first('10:01')).toEqual(['现在', '10:10', '10:15', '10:20'])
  expect(first('10:51')).toEqual(['现在', '11:00', '11:05', '11:10'])
  expect(first('23:51')).toEqual(['现在'])
  expect(timesOf('01-02', at('10:01'), '现在', 5)).toHaveLength(288)
})

test('any other day, and none, offers all its times', () => {
  for (const day of ['明天', '01-02', '']) {
    const times = timesOf(day, at('14:20:00'), '现在')
    expect([times.length, times[0], times.at(-1)]).toEqual([144, '00:00', '23:50'])
  }
})

test('days without a label of their own show their date, over the end of a year', () => {
  expect(daysFrom(at('12:00'), 3, ['今天'])).toEqual([
    { label: '今天', weekday: '周三' },
    { label: '12-31', weekday: '周四' },
    { label: '01-01', weekday: '周五' },
  ])
})

// Clock times just before and after midnight show that calendar days count, not spans of 24 hours:
// January 9 is ten days on, so 11 with today.
test.each([
  ['2026-12-30', 3],
  ['2026-12-31', 3],
  ['2027-01-09', 11],
  ['2026-12-25', 6],
])('a last day of %s makes %i days', (day, count) =>
  expect(daysUntil(at('23:59'), at('00:01', day).getTime() / 1000)).toBe(count),
)

// A start without a colon stands for now, so its end is an hour after the clock, in Unix seconds.
test.each([
  ['08:30', '09:30'],
  ['09:00', '10:00'],
  ['23:40', '00:40'],
  ['立即送达', at('11:15:30').getTime() / 1000],
])('a period from %s ends at %s', (start, end) => expect(endOf(start, at('10:15:30'))).toBe(end))

// Refused input falls back to the former 7, while too large a number is capped instead.
test.each([
  ['12', '12'],
  [' 1 2', '12'],
  ['', ''],
  ['1000001', '1000000'],
  ['7.', '7.'],
  ['7。', '7.'],
  ...['0', '05', '1.5', '-3', '7a', '1e3'].map((text) => [text, '7']),
])('typed over 7, "%s" leaves "%s"', (text, left) => expect(typedAmount(text!, '7')).toBe(left))
