import dayjs from 'dayjs'
import type { Merchant } from './world'

/** Now, as the service counts: whole Unix seconds. */
export const seconds = () => Math.floor(Date.now() / 1000)

export const clock = (time: number) => dayjs.unix(time).format('HH:mm')

/** "今天", "明天", else the date. */
export function dayName(time: number) {
  const days = dayjs.unix(time).startOf('day').diff(dayjs().startOf('day'), 'day')
  return ['今天', '明天', '后天'][days] ?? dayjs.unix(time).format('MM-DD')
}

export const stamp = (time: number) => dayjs.unix(time).format('YYYY-MM-DD HH:mm:ss')

/** The day so many days from now, as "2026-03-01". */
export const dayFromNow = (days: number) => dayjs().add(days, 'day').format('YYYY-MM-DD')

/** Milliseconds of a minute for all that happens by itself, such as a courier's way. Short in tests. */
export const seedPace = () => ({ minute: 60_000 })

/** Waits for so many minutes of `seedPace`. */
export const wait = (merchant: Merchant, minutes: number) =>
  new Promise((resolve) => {
    const timer = setTimeout(resolve, minutes * merchant.part(seedPace).minute)
    // This timer doesn't keep the process running when the service ends.
    ;(timer as { unref?: () => void }).unref?.()
  })
