import { dateFormat } from './date'

const minute = 60
const hour = 60 * minute
const day = 24 * hour

/** How long ago a time (Unix seconds) was, as text. After three days, its date. */
export function timeFormat(time: number, now = Math.round(Date.now() / 1000)) {
  const passed = Math.max(now - time, 1)
  if (passed < minute) return `${passed}秒钟前`
  if (passed < hour) return `${Math.floor(passed / minute)}分钟前`
  if (passed < day) return `${Math.floor(passed / hour)}小时前`
  if (passed < 3 * day) return `${Math.floor(passed / day)}天前`
  return dateFormat(new Date(time * 1000), 'yyyy-MM-dd hh:mm')
}
