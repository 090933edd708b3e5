import dayjs from 'dayjs'
import type { PickedTime } from '@/components/delivery/pickers/useDeliveryPickers'
import { SELF_PICKUP } from '@/types/orderForm'

/** When an order is expected, in Unix seconds. */
export interface ExpectedTime {
  /** 0: as soon as possible. */
  start: number
  /** 0: no end is known. */
  end: number
}

const HOUR = 3600
const TODAY = '今天'

export const atOnce: ExpectedTime = { start: 0, end: 0 }

/** The picker's entry for "as soon as possible". */
export const firstEntry = (deliveryType: number) => (deliveryType === SELF_PICKUP ? '尽快自提' : '立即送达')

const isClock = (text: unknown) => /^\d\d:\d\d$/.test(String(text))
export const clock = (time: number) => dayjs.unix(time).format('HH:mm')
const dayOf = (time: number, now: number) =>
  dayjs.unix(time).isSame(dayjs.unix(now), 'day') ? TODAY : dayjs.unix(time).format('MM-DD')

/** The picker shows no year: a month before the current one is in the next year. */
function momentOf(day: string, time: string, now: number) {
  const today = dayjs.unix(now)
  const [hour, minute] = time.split(':').map(Number) as [number, number]
  if (day === TODAY) return today.startOf('day').hour(hour).minute(minute).unix()
  const [month, date] = day.split('-').map(Number) as [number, number]
  const year = today.year() + (month < today.month() + 1 ? 1 : 0)
  return dayjs(new Date(year, month - 1, date, hour, minute)).unix()
}

/** A start that has passed counts as "as soon as possible". */
export const asOfNow = ({ start, end }: ExpectedTime, now: number): ExpectedTime => ({
  start: start > now ? start : 0,
  end,
})

/** The time in an order's record. */
export const expectedOf = (
  { delivery_time, delivery_end }: { delivery_time: number; delivery_end: number },
  now: number,
) => asOfNow({ start: Number(delivery_time), end: Number(delivery_end) || 0 }, now)

/** The time that the user has picked. If only a start can be picked, the end stays as it was in `former`. */
export function expectedFrom(
  { date, time, end }: PickedTime,
  former: ExpectedTime,
  now: number,
): ExpectedTime {
  const isPeriod = end !== undefined
  if (!isPeriod) return isClock(time) ? { start: momentOf(date, time, now), end: former.end } : atOnce

  const endAt = isClock(end) ? momentOf(date, String(end), now) : Number(end) || 0
  if (!isClock(time)) {
    // If only the end was tapped, the period starts one hour before it.
    const start = time ? 0 : endAt - HOUR
    return { start: start > now ? start : 0, end: endAt }
  }
  const start = momentOf(date, time, now)
  if (!endAt) return { start, end: start + HOUR }
  return { start, end: endAt < start ? dayjs.unix(endAt).add(1, 'day').unix() : endAt }
}

/** Whether a period ends on the day after its start, which the picker can't show. */
export const isOvernight = ({ start, end }: ExpectedTime) =>
  start > 0 && end > start && !dayjs.unix(start).isSame(dayjs.unix(end), 'day')

interface Style {
  deliveryType: number
  isPeriod: boolean
}

export function timeText({ start, end }: ExpectedTime, { deliveryType, isPeriod }: Style, now: number) {
  const first = firstEntry(deliveryType)
  if (!start) return isPeriod || deliveryType !== SELF_PICKUP ? first : `${TODAY} ${first}`
  const text = `${dayOf(start, now)} ${clock(start)}`
  return isPeriod && end ? `${text} - ${clock(end)}` : text
}

/** The entries that are selected when the picker opens. */
export const pickerTime = ({ start, end }: ExpectedTime, deliveryType: number, now: number) => ({
  date: start ? dayOf(start, now) : TODAY,
  time: start ? clock(start) : firstEntry(deliveryType),
  end: end ? clock(end) : '',
})

/** The expected time as the service needs it. */
export function timesToSend({ start, end }: ExpectedTime, now: number) {
  if (!start) return { delivery_time: now, delivery_end: end > now ? end : now + HOUR }
  return { delivery_time: start, delivery_end: end < start ? 0 : end }
}
