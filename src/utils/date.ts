export const padding = (value: number) => (value < 10 ? `0${value}` : String(value))

/**
 * Formats a date in local time: y year, M month, d day, h hour (0-23), m minute, s second, q quarter, S
 * milliseconds. Doubled letters are padded with a zero: "yyyy-MM-dd hh:mm".
 */
export function dateFormat(date: Date | null | undefined, format: string) {
  if (!(date instanceof Date) || Number.isNaN(date.getTime())) return ''
  const year = String(date.getFullYear())
  const parts: [RegExp, number][] = [
    [/M+/, date.getMonth() + 1],
    [/d+/, date.getDate()],
    [/h+/, date.getHours()],
    [/m+/, date.getMinutes()],
    [/s+/, date.getSeconds()],
    [/q+/, Math.ceil((date.getMonth() + 1) / 3)],
    [/S/, date.getMilliseconds()],
  ]
  return parts.reduce(
    (text, [run, value]) => text.replace(run, ({ length }) => (length > 1 ? padding(value) : String(value))),
    format.replace(/y+/, ({ length }) => year.slice(-length)),
  )
}

/** Whether an order for later (预约单) is to be delivered today, or should have been delivered on an earlier day. */
export function nowDateSubscribe(order: { delivery_time?: number | string }) {
  const tomorrow = new Date().setHours(24, 0, 0, 0)
  return Number(order.delivery_time) * 1000 < tomorrow
}

/** Converts the service's "2024-03-07 09:05:00" (local time) to Unix seconds. */
export function getTime(text: string) {
  // With "/" instead of "-" every browser can read the text, and takes it as local time.
  if (text) return Math.round(Date.parse(text.replaceAll('-', '/')) / 1000)
}

/** False if the first date is before the second. */
export const dateCheck = (start: string, end: string) => !(Number(getTime(start)) < Number(getTime(end)))
