/*
 * Mounts the review card in a page of its own and checks what it sends, shows and routes to.
 * Requests end in the mocked `$api.call`, which hands over to `answer`, so a test sets `answer`
 * before the tap that sends. The router, the store and the app are new for each `open`, while the
 * toast, the dialogs, the service's reply card and the kept texts live in modules and outlast it.
 * The hooks reset those between tests.
 */
import { createPinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import type { Review } from '@/types/reviews'
import { dialogs, endDialogs } from '@/utils/dialog'
import { service } from '@/utils/service'
import { wait } from '@/utils/timing'
import { toast } from '@/utils/toast'
import Card from './Card.vue'
import { unheardReplies } from './replies'

const review: Review = {
  id: 7,
  channel_tag: 'eleme',
  channel_name: '武林店',
  score: 4.5,
  goods_score: 5,
  delivery_score: 4,
  cdate: '2024-03-07',
  content: '好吃',
  is_reply: '2',
}
const answered = { ...review, is_reply: '1', reply_content: '谢谢' }

/**
 * Read anew at each call, so a test can replace it while the card is already mounted.
 */
let answer: () => Promise<object>
const call = vi.spyOn($api, 'call').mockImplementation(() => answer())

let app: App
let router: Router
const rowTapped = vi.fn()
/**
 * The row around the card counts the clicks that bubble out of it.
 */
const card = (props: object) => ({
  render: () => h('div', { onClick: rowTapped }, h(Card, { status: '回复', ...props } as never)),
})
async function open(props: object) {
  const empty = { render: () => null }
  // The named routes exist so that the card can go there. Their pages are empty, as only the
  // route's name is checked.
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: card(props) },
      ...['reviewsList', 'reply', 'appeal'].map((name) => ({ path: `/${name}`, name, component: empty })),
    ],
  })
  // The route has to be settled before mounting, or `RouterView` would have no card to render yet
  // and `field` and `tap` would find nothing.
  await router.push('/')
  app = createApp(() => h(RouterView)).use(router)
  app.use(createPinia()).mount(document.body)
}
const field = () => document.querySelector('textarea')!
/**
 * Setting `value` from a script fires no event, so the component would not notice the text without
 * this one.
 */
function type(text: string) {
  field().value = text
  field().dispatchEvent(new Event('input'))
}
/**
 * Searches the whole document for the exact label, and throws if no button has it.
 */
const tap = (name: string) =>
  [...document.querySelectorAll('button')].find((each) => each.textContent?.trim() === name)!.click()
const isAt = (name: string) => vi.waitFor(() => expect(router.currentRoute.value.name).toBe(name))

beforeEach(() => {
  call.mockClear()
  rowTapped.mockClear()
  toast.value = undefined
  // An answered card left by an earlier test would pass for the reply to this review.
  service.setReviewReplyCard(review)
  unheardReplies.forget(review)
})
afterEach(() => {
  endDialogs()
  app.unmount()
})

test('a public reply goes out once, and the list learns of it', async () => {
  // `reply` does nothing until the request is made; from then on it ends that request. Thus the
  // test decides how long a reply is on its way.
  let reply = (_answer: object) => {}
  answer = () => new Promise((resolve) => (reply = resolve))
  await open({ item: review, status: '提交', value: '谢谢' })
  tap('提交')
  // The second tap falls into the time when the first request is still open, and must not add a
  // call.
  tap('提交')
  expect(call.mock.calls).toEqual([[`${API_ELEME}/reviews/submit/`, { id: 7, content: '谢谢' }]])
  reply({ errno: 1 })
  await isAt('reviewsList')
  expect(service.getReviewReplyCard()).toMatchObject(answered)
  expect(service.getReviewReplyCard().reply_time).toBeGreaterThan(1.7e9)
})

test.each(['回复', '提交'])(
  'who comes back while a reply is on its way sends no other by "%s"',
  async (status) => {
    let reply = (_answer: object) => {}
    answer = () => new Promise((resolve) => (reply = resolve))
    await open({ item: review, status: '提交', value: '谢谢' })
    tap('提交')
    // The request outlives the card that sent it. What is under way is noted in the module
    // `replies`, not in the component, so the next card can know of it.
    app.unmount()
    // A copy, because a reloaded list has new objects too: reviews are compared by platform and
    // id.
    await open({ item: { ...review }, status, value: '谢谢' })
    tap(status)
    // The path is checked as well, since "回复" would otherwise lead to the reply page.
    expect([toast.value?.text, router.currentRoute.value.path]).toEqual(['正在提交，请稍候', '/'])
    expect(call).toHaveBeenCalledOnce()
    reply({ errno: 1 })
    await vi.waitFor(() => expect(service.getReviewReplyCard().is_reply).toBe('1'))
  },
)

test('no reply goes out empty, and a refused one can be changed', async () => {
  answer = () => Promise.reject({ errno: 2, message: '含有敏感词' })
  await open({ item: review, status: '提交' })
  tap('提交')
  expect([toast.value?.text, call.mock.calls.length]).toEqual(['请输入回复内容', 0])
  type('谢谢')
  // The refusal arrives only after the tap has returned, so the first round can't see its toast
  // yet. `waitFor` repeats tap and check until it shows.
  await vi.waitFor(() => {
    tap('提交')
    expect(toast.value?.text).toBe('含有敏感词')
  })
  expect([field().value, service.getReviewReplyCard().is_reply]).toEqual(['谢谢', '2'])
})

test('a generated reply replaces nothing that was written since', async () => {
  // Holds the generated text back, so that `write` can be typed between the tap and the answer.
  // Without `write` the field is unchanged since the tap and gets "感谢支持"; with it, "谢谢光临" stays.
  const generate = async (write = '') => {
    let reply = (_answer: object) => {}
    answer = () => new Promise((resolve) => (reply = resolve))
    tap('生成回复')
    if (write) type(write)
    reply({ data: [{ content: '感谢支持' }] })
    await wait(0)
    return field().value
  }
  await open({ item: review, status: '提交', value: '谢谢' })
  expect([await generate(), await generate('谢谢光临')]).toEqual(['感谢支持', '谢谢光临'])
})

test('without an answer the user is sent to look', async () => {
  // A failure without an `errno` stands for a missing answer, unlike the refusal with `errno` 2
  // above.
  answer = () => Promise.reject({ message: '网络开小差' })
  await open({ item: review, status: '提交', value: '谢谢' })
  tap('提交')
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons.at(-1)!.tap()
  await isAt('reviewsList')
})

test('what was written is still there after a reply without an answer, until it has arrived', async () => {
  // Leaves the page and opens the form afresh, without a `value`, so any text in the field comes
  // from `unheardReplies`.
  const openForm = async (item = review) => {
    app.unmount()
    await open({ item: { ...item }, status: '提交' })
    return field().value
  }
  await open({ item: review, status: '提交' })
  type('谢谢')
  answer = () => Promise.reject({ message: '网络开小差' })
  tap('提交')
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  // The first button leaves the user on the form, where the text can still be changed.
  dialogs[0]!.buttons[0]!.tap()
  type('谢谢光临')
  // The kept form is a ref, so it has the later "谢谢光临" and not the "谢谢" that was sent. Review 8
  // has another key and gets nothing. Review 7 is opened last because the next tap needs its form.
  expect([await openForm({ ...review, id: 8 }), await openForm()]).toEqual(['', '谢谢光临'])

  answer = () => Promise.resolve({ errno: 1 })
  tap('提交')
  await isAt('reviewsList')
  // `sendOnce` forgets the text once the request has succeeded.
  expect(await openForm()).toBe('')
})

test('in a list it leads to the reply, and its row hears nothing of that', async () => {
  // Another review is stored first, so that finding id 8 afterwards proves the tap has stored its
  // own.
  service.setReviewReplyCard(answered)
  await open({ item: { ...review, id: 8 } })
  tap('回复')
  await isAt('reply')
  expect([service.getReviewReplyCard().id, rowTapped.mock.calls.length]).toEqual([8, 0])
})

// An `appeal_id` other than 0 means there is an appeal already; with 0, `could_appeal` 0 forbids
// one. Without any appeal data the page opens and no toast appears.
test.each([
  [{ appeal_id: 3 }, '已申诉', '已申诉，不可二次申诉'],
  [{ appeal_id: 0, could_appeal: 0 }, '评价申诉', '此条评论不支持申诉'],
  [undefined, '评价申诉', undefined],
])('an answered review with the appeal %o offers "%s"', async (appeal, name, refusal) => {
  await open({ item: { ...answered, appeal } })
  tap(name)
  expect(toast.value?.text).toBe(refusal)
  if (!refusal) await isAt('appeal')
})
