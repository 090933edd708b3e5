import dayjs from 'dayjs'

/** Days are texts of this form, so they can be sorted and compared as texts. */
const FORMAT = 'YYYY-MM-DD'

/** Year, month and day, as the calendar emits them. */
export type DayParts = (string | number)[]

export interface DateRange {
  start_time: string
  end_time: string
}

export const today = () => dayjs().format(FORMAT)

export const dayOf = (parts: DayParts) => parts.map((part) => String(part).padStart(2, '0')).join('-')

export const partsOf = (day: string, zero: boolean): DayParts =>
  day.split('-').map((part) => (zero ? part : String(Number(part))))

/** A range without its years, such as "03/05-03/20". */
export const daysText = ({ start_time, end_time }: DateRange) =>
  [start_time, end_time].map((day) => day.slice(5).replace('-', '/')).join('-')

/** Six weeks from the one with the first of the month. They start on Sunday; other months' days are empty. */
export function weeksOf(month: string): string[][] {
  const first = dayjs(`${month}-01`)
  const days = Array.from({ length: 42 }, (_, cell) => {
    const date = cell - first.day() + 1
    return date > 0 && date <= first.daysInMonth() ? first.date(date).format(FORMAT) : ''
  })
  return Array.from({ length: 6 }, (_, week) => days.slice(week * 7, week * 7 + 7))
}

export const moveMonth = (month: string, by: number) =>
  dayjs(`${month}-01`).add(by, 'month').format('YYYY-MM')

/** The first tap starts a range, the second one ends it, the third one starts a new range. */
export const tapDay = (picked: string[], day: string) =>
  picked.length === 1 ? [picked[0], day].sort() : [day]

/** Whether `from` to `to`, including both days, is longer than `maxDays`. 0 allows any range. */
export const isTooLong = (from: string, to: string, maxDays: number) =>
  maxDays > 0 && Math.abs(dayjs(to).diff(from, 'day')) >= maxDays

/** The first and last day for a period code of `DateFilter`; both are empty for an unknown code. */
export function rangeOf(code: string, date = today()): DateRange {
  const now = dayjs(date)
  const month = now.startOf('month')
  const yesterday = now.subtract(1, 'day')
  const ranges = new Map([
    ['today', [now, now]],
    ['yesterday', [yesterday, yesterday]],
    ['cur_month', [month, now]],
    ['last_month', [month.subtract(1, 'month'), month.subtract(1, 'day')]],
    ['three_months', [month.subtract(2, 'month'), now]],
  ])
  const [start_time = '', end_time = ''] = ranges.get(code)?.map((day) => day.format(FORMAT)) ?? []
  return { start_time, end_time }
}

const festivals: Record<string, string> = {
  '01-01': '元旦',
  '05-01': '劳动节',
  '10-01': '国庆节',
  正月初一: '春节',
  正月十五: '元宵节',
  五月初五: '端午节',
  七月初七: '七夕',
  八月十五: '中秋节',
  九月初九: '重阳节',
}
/**
 * Created when the first calendar opens: this takes a noticeable moment on phones, and every page with
 * a picker loads this file.
 */
let lunarCalendar: Intl.DateTimeFormat | undefined
const tens = ['初', '十', '廿', '三']
const units = ['十', '一', '二', '三', '四', '五', '六', '七', '八', '九']

function lunarDay(number: number) {
  if (number === 20 || number === 30) return `${units[number / 10]}十`
  return tens[Math.floor((number - 1) / 10)] + units[number % 10]
}

/** The lunar date. `text` is the day, or on the first day of a month the month's name; `festival` is often empty. */
export function lunarOf(day: string) {
  lunarCalendar ??= new Intl.DateTimeFormat('zh-CN-u-ca-chinese', { month: 'long', day: 'numeric' })
  const parts = lunarCalendar.formatToParts(dayjs(day).toDate())
  const part = (type: string) => parts.find((entry) => entry.type === type)?.value ?? ''
  const month = part('month')
  const date = lunarDay(Number.parseInt(part('day')))
  return {
    text: date === '初一' ? month : date,
    festival: festivals[month + date] ?? festivals[day.slice(5)] ?? '',
  }
}
