/*
 * Runs `useReviews` and `useBatchReply` together in a component that draws nothing, inside a
 * `KeepAlive`, so that a test can leave the page and come back. `pages` holds what the service
 * lists and `answer` what it says to a reply for several reviews. The reply sheet is worked
 * through its callbacks, not through elements. The tests then compare the rows, the ticks, the
 * toast and the requests sent.
 */
import { createApp, h, KeepAlive, nextTick, ref, type App } from 'vue'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { reviewPieces } from '@/components/reviews/card/reviewText'
import { unheardReplies } from '@/components/reviews/replies'
import { API_ELEME } from '@/config/settings'
import type { Review } from '@/types/reviews'
import { endPopups, popups } from '@/utils/popup'
import { service } from '@/utils/service'
import { toast } from '@/utils/toast'
import { useBatchReply } from './useBatchReply'
import { useReviews } from './useReviews'

/**
 * '2' is a review that still waits for a reply, '1' one that has been answered.
 */
const review = (id: number, is_reply = '2', channel_tag = 'velmora') =>
  ({ id, is_reply, channel_tag }) as Review
const conf = { reviews_fields: { source: { title: '平台', text: [], selected: 'velmora' } } }

/** The service's replies by page. One that isn't a list makes the call fail. */
let pages: (Review[] | object)[]
let answer: () => Promise<object>
const call = vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
  if (path.endsWith('/submitMulti/')) return answer()
  if (path === '/reviews/filterConf/') return { data: conf }
  if (path === '/reviews/reviewChannel/') return { data: [] }
  // Pages count from 1. A page beyond the end is undefined, which isn't a list either, so asking
  // for it fails.
  const page = pages[Number(fields?.page) - 1]
  if (!Array.isArray(page)) throw page
  // The copy keeps changes that are made to the rows from reaching `pages`, where they would look
  // like news from the service. The total comes as text.
  return { data: { data: structuredClone(page), total: '23' } }
})
const sent = () => call.mock.calls.filter(([path]) => path.endsWith('/submitMulti/'))
const said = () => toast.value?.text

/**
 * An ended popup can still be in `popups`, so only one that hasn't ended counts as the open sheet.
 */
const sheet = () => popups.find(({ isEnded }) => !isEnded)
const tap = (text: string) => sheet()!.options.options!.buttons!.find((each) => each.text === text)!.cb!()
const type = (text: string) => sheet()!.options.events!.changed!(text as never)

const isShown = ref(true)
let app: App

async function open() {
  isShown.value = true
  // `setup` runs during `mount`, so both are assigned before they are read below.
  let reviews!: ReturnType<typeof useReviews>
  let batch!: ReturnType<typeof useBatchReply>
  function setup() {
    reviews = useReviews()
    batch = useBatchReply(reviews)
    return () => null
  }
  const page = { setup }
  app = createApp({ render: () => h(KeepAlive, () => (isShown.value ? h(page) : null)) })
  app.use(createPinia()).mount(document.createElement('div'))
  const { rows } = reviews.list
  await vi.waitFor(() => expect(rows.value).not.toEqual([]))
  // `ids` gives the ticked reviews in the order in which they were ticked.
  return { ...reviews, ...batch, rows, ids: () => batch.ticked.value.map(({ id }) => id) }
}

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div><div id="page-popup"></div>'
  toast.value = undefined
  // No review in the lists has the id 0, so an answer handed over in an earlier test can't affect
  // this one.
  service.setReviewReplyCard(review(0))
  // The first page has the ids 1 to 10, of which only 1 is answered. The second repeats 10, as
  // happens when a list shifts between two requests, and adds 11.
  pages = [Array.from({ length: 10 }, (_, at) => review(at + 1, at ? '2' : '1')), [review(10), review(11)]]
  answer = async () => ({ message: '已回复' })
  call.mockClear()
})
afterEach(() => {
  endPopups()
  app.unmount()
})

test('who writes only digits has written a text', async () => {
  pages = [[{ ...review(1), content: 666 as never }]]
  const { rows } = await open()
  expect(reviewPieces(rows.value[0]!.content)).toEqual([{ isPhrase: false, text: '666' }])
})

test('the text of a reply that may not have arrived is kept until its review turns out to be answered', async () => {
  for (const id of [1, 2]) unheardReplies.keep(review(id), ref('谢谢'))
  await open()
  // The list shows 1 as answered, so its text has served its purpose. Review 2 still waits, so the
  // text may be needed again.
  expect([1, 2].map((id) => unheardReplies.of(review(id))?.value)).toEqual([undefined, '谢谢'])
})

test('only what is on show can be ticked: not the answered, nor what comes later or instead', async () => {
  const { rows, list, total, isAll, ids, toggle, toggleAll, choosePeriod } = await open()
  toggle(rows.value[0]!)
  toggle(rows.value[4]!)
  toggleAll()
  // The answered review 1 ignores its tap. Review 5 was ticked by hand and so comes first, and the
  // others follow in the order of the list.
  expect([ids(), isAll.value]).toEqual([[5, 2, 3, 4, 6, 7, 8, 9, 10], true])
  await list.next()
  // The repeated 10 isn't added twice: 10 + 1 = 11 rows. Review 11 came without a tick, so not all
  // are ticked any more.
  expect([rows.value.length, ids().length, isAll.value, total.value]).toEqual([11, 9, false, 23])

  pages = [{ message: '系统繁忙' }]
  choosePeriod('30')
  // Checked before any reply: the change of period itself clears the ticks and the total, since
  // both belonged to the former question.
  expect([ids(), total.value]).toEqual([[], undefined])
  await vi.waitFor(() => expect(said()).toBe('系统繁忙'))
  pages = [[review(5)]]
  await list.reload()
  // Review 5 was ticked before, but its return under another question doesn't bring the tick back.
  expect([rows.value.length, ids()]).toEqual([1, []])
})

test('one answer goes to all that are ticked, at their platform’s back end, and never an empty one', async () => {
  const { rows, list, ids, toggle, filter, reply } = await open()
  // The rows keep their default platform, so the address expected below follows from the filter.
  filter({ filter_channel: 'eleme', is_empty: 0, is_reply: 0, score: 0, tag: 0 })
  await vi.waitFor(() => expect(rows.value).toHaveLength(10))
  toggle(rows.value[6]!)
  toggle(rows.value[2]!)
  // Not awaited yet, because the promise stays open as long as the sheet does.
  const done = reply()
  tap('批量回复')
  await vi.waitFor(() => expect(said()).toBe('请输入回复内容'))
  // Reading the same list again must not disturb the ticks or their order while the sheet is open:
  // '7,3' is still sent below.
  await list.reload()
  type('谢谢')
  await vi.waitFor(() => {
    tap('批量回复')
    expect(sent()).toHaveLength(1)
  })
  await done
  expect(sent()).toEqual([[`${API_ELEME}/reviews/submitMulti/`, { ids: '7,3', content: '谢谢' }]])
  expect([said(), ids()]).toEqual(['已回复', []])
})

test('a refusal, also one that nobody has waited for, has the list read again: some may be answered', async () => {
  const { rows, ids, toggle, reply } = await open()
  toggle(rows.value[1]!)
  let refuse = () => {}
  answer = () => new Promise((_, reject) => (refuse = () => reject({ message: '1条失败' })))
  const done = reply()
  type('谢谢')
  tap('批量回复')
  // Closes the sheet while the reply is under way. `done` then ends with 'close', whatever the
  // service says later, and the tick stays for now.
  sheet()!.closed()
  expect(ids()).toEqual([2])
  await reply()
  // While the first reply is under way no second sheet opens, or the same reviews could be
  // answered twice.
  expect([sheet(), said()]).toEqual([undefined, '正在提交，请稍候'])
  // Has to be in place before the refusal, which causes the list to be read again.
  pages = [[review(2, '1')]]
  refuse()
  await expect(done).rejects.toBe('close')
  expect([said(), ids()]).toEqual(['部分评价回复失败', []])
  await vi.waitFor(() => expect(rows.value).toMatchObject([{ id: 2, is_reply: '1' }]))
})

async function comeBack(whatHappened: () => void) {
  isShown.value = false
  // Without this wait, both changes of `isShown` would fall into one render, and the page would
  // never be left.
  await nextTick()
  whatHappened()
  isShown.value = true
  await nextTick()
}

test('a review answered on its own page shows so and is no longer ticked; another with its id is left alone', async () => {
  const { rows, ids, toggleAll, cancel } = await open()
  toggleAll()
  const answered = { reply_content: '谢谢', reply_time: 1 }
  // The id fits but the platform doesn't, so review 3 of the list keeps its tick: 10 rows less the
  // answered one make 9.
  await comeBack(() => service.setReviewReplyCard({ ...review(3, '1', 'eleme'), ...answered }))
  expect(ids()).toHaveLength(9)
  await comeBack(() => service.setReviewReplyCard({ ...review(3, '1'), ...answered }))
  expect(rows.value[2]).toMatchObject({ id: 3, is_reply: '1', reply_content: '谢谢' })
  expect(ids()).toEqual([2, 4, 5, 6, 7, 8, 9, 10])

  cancel()
  // The list can't be read this time, so the answer on review 4 can only come from what its own
  // page handed over.
  pages = [{ message: '系统繁忙' }]
  await comeBack(() => service.setReviewReplyCard({ ...review(4, '1'), ...answered }))
  expect(rows.value[3]).toMatchObject({ id: 4, is_reply: '1' })
})

test('who comes back finds what the service knows by now, by the same question, and the ticks', async () => {
  const { rows, ids, toggle, choosePeriod } = await open()
  choosePeriod('60')
  await vi.waitFor(() => expect(rows.value).toHaveLength(10))
  // Ticks 6, 3, 4 and 2, in this order.
  for (const at of [5, 2, 3, 1]) toggle(rows.value[at]!)
  const appeal = { appeal_id: 8 }
  pages = [[{ ...review(1, '1'), appeal }, review(2), review(3, '1'), review(6)]]
  await comeBack(() => {})
  await vi.waitFor(() => expect(rows.value).toHaveLength(4))
  expect(rows.value).toMatchObject([{ appeal }, { id: 2 }, { id: 3, is_reply: '1' }, { id: 6 }])
  // Review 3 has been answered meanwhile and 4 is no longer listed, so both lose their ticks; 6
  // and 2 keep their order.
  expect(ids()).toEqual([6, 2])
  expect(call.mock.lastCall![1]).toMatchObject({ filter_time: '60', page: 1 })
  // What was off the list for a while comes back without its tick.
  for (const listed of [[2], [2, 6]]) {
    pages = [listed.map((id) => review(id))]
    await comeBack(() => {})
    await vi.waitFor(() => expect(rows.value).toHaveLength(listed.length))
    // In the first round 6 is missing and loses its tick; in the second it is listed again, and
    // only 2 is ticked.
    expect(ids()).toEqual([2])
  }
})
