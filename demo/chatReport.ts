/*
 * Derives message counts and answer times for a period from the chats it is given, and changes
 * none of them. `overviewOf` gives one set of figures for all chats, `staffFiguresOf` a row for
 * each staff member who wrote. Both rely on the same period test and on `firstAnswers`, which
 * credits an answer to the account that wrote it.
 */
import type { ChatMessage, OverviewFigures, StaffFigures } from '@/types/im'
import { isByCustomer, isSystem, isUrgent, type Chat } from './chatRecords'
import type { Merchant } from './world'

/** Unix seconds, the end excluded. */
export interface Period {
  from: number
  to: number
}

const isIn =
  ({ from, to }: Period) =>
  ({ cts }: ChatMessage) =>
    Number(cts) >= from && Number(cts) < to

const isByStaff = (message: ChatMessage) => !isByCustomer(message) && !message.is_auto_reply

/**
 * An empty list is divided by 1, so it gives 0 and not NaN.
 */
const average = (numbers: number[]) =>
  Math.round(numbers.reduce((sum, each) => sum + each, 0) / (numbers.length || 1))

/** The first answer to each customer of the period, with the seconds that it took. */
const firstAnswers = (chats: Chat[], period: Period) =>
  chats.flatMap(({ messages }) => {
    const start = messages.findIndex((each) => isByCustomer(each) && isIn(period)(each))
    // The search runs from the question to the end of the chat, so an answer after the period
    // still counts. With a question at 100, an automatic reply at 130 and a staff answer at 160,
    // the result is 60 seconds.
    const reply = start < 0 ? undefined : messages.slice(start).find(isByStaff)
    return reply
      ? [{ account: reply.account_id, seconds: Number(reply.cts) - Number(messages[start]!.cts) }]
      : []
  })

const withoutNotices = (chats: Chat[]) => chats.filter((chat) => !isSystem(chat))

export function overviewOf(all: Chat[], period: Period): Required<OverviewFigures> {
  const chats = withoutNotices(all)
  const count = (some: Chat[]) => some.flatMap(({ messages }) => messages.filter(isIn(period))).length
  return {
    total_msg_num: count(chats),
    urgent_msg_num: count(chats.filter(isUrgent)),
    user_join_num: chats.filter(({ messages }) => messages.some(isIn(period))).length,
    first_reply_second: average(firstAnswers(chats, period).map(({ seconds }) => seconds)),
  }
}

/** The figures of staff who wrote to customers in the period, the busiest first. */
export function staffFiguresOf({ accounts }: Merchant, chats: Chat[], period: Period): StaffFigures[] {
  const talks = chats.map(({ messages }) => messages.filter(isIn(period)))
  const answers = firstAnswers(withoutNotices(chats), period)
  const rows = accounts
    .map(({ id, real_name }) => {
      const isOwn = ({ account_id }: ChatMessage) => account_id === Number(id)
      // Whole talks are kept, so `total_msg_num` includes what customers and colleagues wrote in
      // them, while `reply_msg_num` takes the member's own messages.
      const served = talks.filter((messages) => messages.some(isOwn))
      const own = answers.filter(({ account }) => account === Number(id))
      return {
        account_name: real_name,
        user_join_num: served.length,
        total_msg_num: served.flat().length,
        reply_msg_num: served.flat().filter(isOwn).length,
        first_reply_second: average(own.map(({ seconds }) => seconds)),
      }
    })
    .filter(({ user_join_num }) => user_join_num)
    .sort((a, b) => b.user_join_num - a.user_join_num)
  // A chat in which two members wrote counts twice here, and the shares refer to this sum: 3 and 1
  // chats give 75 and 25.
  const all = rows.reduce((sum, { user_join_num }) => sum + user_join_num, 0)
  return rows.map((row) => ({ ...row, proportion: Math.round((row.user_join_num / all) * 100) }))
}
