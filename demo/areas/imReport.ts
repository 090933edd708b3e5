/*
 * Reports on customer chats, for the whole merchant and for each member of staff. Both calls
 * narrow the visible chats to the chosen shops, turn days into a span of Unix seconds and leave
 * the counting to `chatReport`.
 */
import dayjs from 'dayjs'
import type { OverviewFigures } from '@/types/im'
import { overviewOf, staffFiguresOf } from '../chatReport'
import { visibleChats } from '../chats'
import { refuse } from '../reply'
import { area, type Call } from '../service'

/** The chats of the online shops in `channel_id`: "0" or nothing stands for all shops. */
function chatsFor({ merchant, account, fields }: Call) {
  // Zero, empty and non-numeric pieces drop out: "0,12" means shop 12 alone, and "0" leaves
  // nothing, which means no restriction.
  const shops = (fields.channel_id ?? '').split(',').filter((id) => Number(id))
  return visibleChats(merchant, account).filter(
    ({ about }) => !shops.length || shops.includes(String(about.channel_id)),
  )
}

/**
 * `to` is the midnight after the last day, so that day is covered in full. With one argument the
 * span is that single day.
 */
const days = (first: dayjs.Dayjs, last = first) => ({
  from: first.startOf('day').unix(),
  to: last.add(1, 'day').startOf('day').unix(),
})

export default area(({ im }) => {
  /** Today's figures, and how they differ from yesterday's. */
  im.post('/report/Merchant/', (call) => {
    const chats = chatsFor(call)
    const result = overviewOf(chats, days(dayjs()))
    const before = overviewOf(chats, days(dayjs().subtract(1, 'day')))
    const keys = Object.keys(result) as (keyof OverviewFigures)[]
    // Today minus yesterday for each figure: 8 after 10 gives -2.
    return { result, basis: Object.fromEntries(keys.map((key) => [key, result[key] - before[key]])) }
  })

  im.post('/report/MerchantAccount/', (call) => {
    // dayjs reads a missing field as the current time, so the refusal below concerns text that is
    // no date.
    const [first, last] = [dayjs(call.fields.start_date), dayjs(call.fields.end_date)]
    if (!first.isValid() || !last.isValid()) throw refuse('请选择日期')
    return staffFiguresOf(call.merchant, chatsFor(call), days(first, last))
  })
})
