/*
 * Checks how a picked or loaded time is turned into the text on the page and into the two times
 * that are sent. All cases share one fixed `now`, 10:05:30 on 20 December 2026, which is passed
 * in, so the results don't depend on the real clock. Expected moments are built in the same local
 * time zone as the tested ones.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { DELIVERY, SELF_PICKUP } from '@/types/orderForm'
import { atOnce, expectedFrom, expectedOf, isOvernight, timesToSend, timeText } from './expectTime'

const at = (text: string) => dayjs(text).unix()
const now = at('2026-12-20 10:05:30')
const HOUR = 3600

/**
 * An `end` is given, even if as a number, so `expectedFrom` takes its branch for periods.
 */
const period = (date: string, time: string, end: string | number) =>
  expectedFrom({ date, time, end }, atOnce, now)

test.each([
  [
    'a period today',
    period('今天', '14:00', '15:00'),
    '今天 14:00 - 15:00',
    '2026-12-20 14:00',
    '2026-12-20 15:00',
  ],
  [
    'another day',
    period('12-25', '10:00', '11:00'),
    '12-25 10:00 - 11:00',
    '2026-12-25 10:00',
    '2026-12-25 11:00',
  ],
  [
    'next year',
    period('01-02', '10:00', '11:00'),
    '01-02 10:00 - 11:00',
    '2027-01-02 10:00',
    '2027-01-02 11:00',
  ],
  [
    'over midnight',
    period('今天', '23:00', '00:00'),
    '今天 23:00 - 00:00',
    '2026-12-20 23:00',
    '2026-12-21 00:00',
  ],
  ['an end alone', period('今天', '', '14:00'), '今天 13:00 - 14:00', '2026-12-20 13:00', '2026-12-20 14:00'],
  [
    'at once as the end',
    period('今天', '14:00', '立即送达'),
    '今天 14:00 - 15:00',
    '2026-12-20 14:00',
    '2026-12-20 15:00',
  ],
])('a picked time is shown and sent as picked: %s', (_what, expected, text, start, end) => {
  expect(timeText(expected, { deliveryType: DELIVERY, isPeriod: true }, now)).toBe(text)
  expect(timesToSend(expected, now)).toEqual({ delivery_time: at(start), delivery_end: at(end) })
  // Of these texts only "23:00 - 00:00" ends with midnight, so it alone may count as overnight.
  expect(isOvernight(expected)).toBe(text.endsWith('00:00'))
})

// An end still ahead is sent as it is, here 59 minutes after `now`; one that passed 5 seconds ago
// gives way to a full hour. In the last case the start would be 09:40, which is over, so it
// becomes "at once" and 10:40 stays.
test.each([
  ['untouched', atOnce, now + HOUR],
  ['picked a minute ago', period('今天', '立即送达', now + HOUR - 60), now + HOUR - 60],
  ['picked hours ago', period('今天', '立即送达', now - 5), now + HOUR],
  ['until noon', period('今天', '立即送达', '12:00'), at('2026-12-20 12:00')],
  ['an end whose hour has begun', period('今天', '', '10:40'), at('2026-12-20 10:40')],
])('at once begins with the save: %s', (_what, expected, delivery_end) => {
  expect(timeText(expected, { deliveryType: DELIVERY, isPeriod: true }, now)).toBe('立即送达')
  expect(timesToSend(expected, now)).toEqual({ delivery_time: now, delivery_end })
})

test('a single time keeps an end that still follows it', () => {
  const former = { start: at('2026-12-20 12:00'), end: at('2026-12-20 13:00') }
  const end = (time: string) =>
    timesToSend(expectedFrom({ date: '今天', time }, former, now), now).delivery_end
  // 13:00 still follows 11:00 but not 14:00, where 0 is sent for "no end".
  expect([end('11:00'), end('14:00')]).toEqual([former.end, 0])
  expect(end('立即送达')).toBe(now + HOUR)
})

test('a loaded time that has passed stands for at once', () => {
  // The start drops to 0 but the end stays, so the texts must depend on the start alone.
  const late = expectedOf({ delivery_time: now - 60, delivery_end: now + 600 }, now)
  const text = (deliveryType: number, isPeriod: boolean) => timeText(late, { deliveryType, isPeriod }, now)
  expect([text(DELIVERY, true), text(DELIVERY, false)]).toEqual(['立即送达', '立即送达'])
  expect([text(SELF_PICKUP, true), text(SELF_PICKUP, false)]).toEqual(['尽快自提', '今天 尽快自提'])
})
