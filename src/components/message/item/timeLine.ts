import type { ChatMessage } from '@/types/im'
import { currentDay } from '@/utils/currentDay'
import { dateFormat, getTime } from '@/utils/date'

/** After this many seconds without a message, the next one shows its time. */
const PAUSE = 300

/** The line above a message that follows after a pause: its time, and its date unless that is today. */
export function timeLine({ ctime = '' }: ChatMessage, last?: Partial<ChatMessage>) {
  const time = getTime(ctime)
  const before = getTime(last?.ctime ?? '')
  if (!time || !before || time - before <= PAUSE) return ''
  const date = new Date(time * 1000)
  return dateFormat(date, time * 1000 >= currentDay.value ? 'hh:mm' : 'MM月dd日 hh:mm')
}
