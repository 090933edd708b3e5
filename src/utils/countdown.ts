import dayjs from 'dayjs'
import { padding } from './date'

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE

/** Times arrive in seconds (ten digits) or in milliseconds. */
export const toMilliseconds = (time: number) => (String(time).length === 10 ? time * SECOND : time)

/** Milliseconds of an instant given as number or date text; the present when it is none. */
export function instant(time?: number | string, now = Date.now()) {
  const value = dayjs(Number(time) || time || Number.NaN).valueOf()
  return Number.isNaN(value) ? now : value
}

/** Where `now` lies in a window, and the time left to its start or its end. */
export function windowState(start: number, end: number, now: number) {
  if (end <= now) return { phase: 'over', left: 0 } as const
  return now < start
    ? ({ phase: 'before', left: start - now } as const)
    : ({ phase: 'open', left: end - now } as const)
}

const whole = (value: number) => padding(Math.floor(value))

/** All minutes, however many, and the seconds: 65 minutes are "65" and "00". */
export const minutesAndSeconds = (time: number) => ({
  minutes: whole(time / MINUTE),
  seconds: whole((time % MINUTE) / SECOND),
})

/** All hours, empty below one, with minutes and seconds. */
export const clockTime = (time: number) => ({
  hours: time < HOUR ? '' : whole(time / HOUR),
  ...minutesAndSeconds(time % HOUR),
})
