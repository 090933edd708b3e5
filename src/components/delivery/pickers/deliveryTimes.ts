import dayjs from 'dayjs'
import { padding } from '@/utils/date'

export interface Day {
  label: string
  weekday: string
}

export const weekMap: Record<string, string> = {
  Monday: '周一',
  Tuesday: '周二',
  Wednesday: '周三',
  Thursday: '周四',
  Friday: '周五',
  Saturday: '周六',
  Sunday: '周日',
}

/** The days from today on. */
export const daysFrom = (now: Date, count: number, labels: string[], weekdays = weekMap): Day[] =>
  Array.from({ length: count }, (_, index) => {
    const day = dayjs(now).locale('en').add(index, 'day')
    return { label: labels[index] || day.format('MM-DD'), weekday: weekdays[day.format('dddd')] ?? '' }
  })

/** Number of days from today to `last` (Unix seconds), both included; at least three. */
export function daysUntil(now: Date, last: number) {
  const span = dayjs(last * 1000)
    .startOf('day')
    .diff(dayjs(now).startOf('day'), 'day')
  return Math.max(Math.abs(span) + 1, 3)
}

/**
 * The times of a day, every `step` minutes. Today begins with `firstTime`, which stands for now, and goes on
 * with the next full ten minutes.
 */
export function timesOf(day: string, now: Date, firstTime: string, step = 10) {
  const slots = Array.from({ length: 1440 / step }, (_, slot) => {
    const minutes = slot * step
    return `${padding(Math.floor(minutes / 60))}:${padding(minutes % 60)}`
  })
  if (day !== '今天') return slots
  const next = now.getHours() * 60 + Math.ceil(now.getMinutes() / 10) * 10
  return [firstTime, ...slots.slice(next / step)]
}

/** End of a period, an hour after its start. If the period starts now, the end is given in Unix seconds. */
export function endOf(start: string, now: Date) {
  if (!start.includes(':')) return Math.floor(now.getTime() / 1000) + 3600
  const [hour, minute] = start.split(':')
  return `${padding((Number(hour) + 1) % 24)}:${minute}`
}
