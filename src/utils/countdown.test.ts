/*
 * Checks the time helpers with a fixed `now` passed in, so the results don't depend on the clock.
 */
import { expect, it } from 'vitest'
import { clockTime, instant, minutesAndSeconds, toMilliseconds, windowState } from './countdown'

const s = (seconds: number) => seconds * 1000

it('reads ten digits as seconds, all else as milliseconds', () => {
  // Only the length counts: nine digits stay as they are.
  expect([1700000000, 1700000000000, 170000000].map(toMilliseconds)).toEqual([
    1700000000000, 1700000000000, 170000000,
  ])
})

it('takes the present for what is no instant', () => {
  const now = 5
  expect(instant('2024-01-02 03:04:05', now)).toBe(new Date(2024, 0, 2, 3, 4, 5).getTime())
  expect(instant('1700000000000', now)).toBe(1700000000000)
  // Each of these becomes NaN or an invalid date, so `now` is returned. Without the NaN step, 0
  // would be read as 1970.
  expect([undefined, '', 0, 'soon'].map((time) => instant(time, now))).toEqual([5, 5, 5, 5])
})

it('tells where a moment lies in the window', () => {
  // The start belongs to the window and the end doesn't: 10 is open with 20 - 10 = 10 left, 20 is
  // over.
  const at = (now: number) => windowState(10, 20, now)
  expect([at(4), at(10), at(19), at(20), at(99)]).toEqual([
    { phase: 'before', left: 6 },
    { phase: 'open', left: 10 },
    { phase: 'open', left: 1 },
    { phase: 'over', left: 0 },
    { phase: 'over', left: 0 },
  ])
})

it('shows all minutes and all hours', () => {
  expect(minutesAndSeconds(s(90))).toEqual({ minutes: '01', seconds: '30' })
  // Minutes don't wrap at 60, nor do hours at 24 below.
  expect(minutesAndSeconds(s(65 * 60))).toEqual({ minutes: '65', seconds: '00' })
  expect(clockTime(s(3599))).toEqual({ hours: '', minutes: '59', seconds: '59' })
  expect(clockTime(s(3600))).toEqual({ hours: '01', minutes: '00', seconds: '00' })
  expect(clockTime(s(25 * 3600))).toEqual({ hours: '25', minutes: '00', seconds: '00' })
})
