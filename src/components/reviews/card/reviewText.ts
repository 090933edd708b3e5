/** The customer's text in pieces. The platform marks phrases with "#" before and after; a single "#" means nothing. */
export const reviewPieces = (content = '') =>
  content
    .split(/(#[^#]+#)/)
    .map((text, at) => ({ isPhrase: at % 2 === 1, text: at % 2 ? text : text.replaceAll('#', ' ').trim() }))
    .filter(({ text }) => text)

const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const MONTH = 30 * DAY

/** How long ago a reply was made. `time` is in Unix seconds, and is rounded down to the full minute. */
export function timeDiff(time?: number | string, now = Date.now() / 1000) {
  const passed = now - Math.floor((Number(time) || now) / MINUTE) * MINUTE
  if (passed >= MONTH) return `${Math.floor(passed / MONTH)}个月前`
  if (passed >= 2 * DAY) return `${Math.floor(passed / DAY)}天前`
  if (passed >= DAY) return '昨天'
  if (passed >= HOUR) return `${Math.floor(passed / HOUR)}小时前`
  if (passed >= MINUTE) return `${Math.floor(passed / MINUTE)}分钟前`
  return '刚刚'
}
