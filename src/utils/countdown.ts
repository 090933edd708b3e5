import dayjs from 'dayjs'
import { padding } from './date'

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE

/** The service sends times in seconds (ten digits) or in milliseconds. */
export const toMilliseconds = (time: number) => (String(time).length === 10 ? time * SECOND : time)

/** Converts a number or date text to milliseconds. Anything else gives the present time. */
export function instant(time?: number | string, now = Date.now()) {
  const value = dayjs(Number(time) || time || Number.NaN).valueOf()
  return Number.isNaN(value) ? now : value
}

/** Whether `now` is before, inside or after a period, and the time left until its start or its end. */
export function windowState(start: number, end: number, now: number) {
  if (end <= now) return { phase: 'over', left: 0 } as const
  return now < start
    ? ({ phase: 'before', left: start - now } as const)
    : ({ phase: 'open', left: end - now } as const)
}

const whole = (value: number) => padding(Math.floor(value))

/** Minutes and seconds as two texts, without hours: 65 minutes are "65" and "00". */
export const minutesAndSeconds = (time: number) => ({
  minutes: whole(time / MINUTE),
  seconds: whole((time % MINUTE) / SECOND),
})

/** Hours, minutes and seconds as texts. Below one hour `hours` is empty. */
export const clockTime = (time: number) => ({
  hours: time < HOUR ? '' : whole(time / HOUR),
  ...minutesAndSeconds(time % HOUR),
})
