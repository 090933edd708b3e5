/*
 * Mounts the message component in a detached element and checks what a message shows, where a
 * click leads and which addresses get the login token. `show` completes a partial message with
 * defaults and provides a router that has only a mocked `push`, so navigation is read from the
 * calls of that mock. The line with the time is tested without a component, by calling `timeLine`
 * under a fake clock.
 */
import { createApp, h } from 'vue'
import { routerKey, type Router } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { API_IM, API_ROOT } from '@/config/settings'
import { platform } from '@/platform'
import type { ChatMessage } from '@/types/im'
import { followDay } from '@/utils/currentDay'
import { service } from '@/utils/service'
import MsgItem from './MsgItem.vue'
import { timeLine } from './timeLine'

/**
 * The whole file shares this mock. Without the clearing, the order without a number would see the
 * calls of earlier tests instead of an empty list.
 */
const push = vi.fn()
beforeEach(() => push.mockClear())

function show(message: Partial<ChatMessage>, gender?: string) {
  const root = document.createElement('div')
  const itemData = { id: 1, user_id: 7, msg_source: 2, msg_type: 1, ...message }
  createApp(() => h(MsgItem, { itemData, gender }))
    .provide(routerKey, { push } as unknown as Router)
    .mount(root)
  return root
}
const textOf = (root: Element) => root.querySelector('.bubble')!.textContent

test('a pause of more than five minutes is followed by the time, and on another day by the date', () => {
  // Months count from 0, so this is 7 March, 18:00. The clock has to be set before `followDay`
  // runs, since `timeLine` compares with the day that is kept there.
  vi.useFakeTimers({ now: new Date(2024, 2, 7, 18) })
  followDay()
  const lineOf = (ctime: string, last?: string) =>
    timeLine({ ctime } as ChatMessage, last === undefined ? undefined : { ctime: last })
  expect(lineOf('2024-03-07 09:05:00')).toBe('')
  // Exactly 300 seconds is still no pause; the next case has 301 and shows the time.
  expect(lineOf('2024-03-07 09:05:00', '2024-03-07 09:00:00')).toBe('')
  expect(lineOf('2024-03-07 09:05:01', '2024-03-07 09:00:00')).toBe('09:05')
  expect(lineOf('2024-02-07 09:05:01', '2024-02-07 09:00:00')).toBe('02月07日 09:05')
  // One minute past midnight, the same message is yesterday's, so its line gains the date.
  vi.setSystemTime(new Date(2024, 2, 8, 0, 1))
  followDay()
  expect(lineOf('2024-03-07 09:05:01', '2024-03-07 09:00:00')).toBe('03月07日 09:05')
  vi.useRealTimers()
})

test.each([
  ['eleme', 'e601'],
  ['velmora', '601'],
])('the card of an order from %s opens it', (channel_tag, orderId) => {
  // Both cases have the same `order_id`; only the channel decides whether the route gets `e601` or
  // `601`.
  const content = JSON.stringify({ channel_tag, order_id: '601', total_price: '25.5' })
  show({ msg_type: 5, msg_content: content }).querySelector<HTMLElement>('.bubble button')!.click()
  expect(push.mock.lastCall![0]).toMatchObject({ name: 'orderDetail', query: { orderId } })
})

test('an order that the service names no number of is told about all the same', () => {
  const card = show({ msg_type: 5, msg_content: JSON.stringify({ order_id: null, status_desc: '已完成' }) })
  card.querySelector<HTMLElement>('.bubble button')!.click()
  expect([textOf(card)!.includes('已完成'), push.mock.calls]).toEqual([true, []])
})

test('the letter is blue unless the customer is a woman, or the service says that it knows nothing', () => {
  const colourOf = (gender?: string) =>
    show({}, gender)
      .querySelector('.avatar')!
      .className.match(/gender-\d/)![0]
  // Only 0 and 2 keep a colour of their own; 3, an empty text and a missing gender all end at 1,
  // like 1 itself.
  expect(['0', '1', '2', '3', '', undefined].map(colourOf)).toEqual(
    [0, 1, 2, 1, 1, 1].map((colour) => `gender-${colour}`),
  )
})

test.each([4, 5, 99])('a card of type %d that cannot be read stays empty', (msg_type) => {
  expect(textOf(show({ msg_type, msg_content: '{"title' }))).toBe('')
})

test('what is of no known type shows as it came', () => {
  expect(textOf(show({ msg_type: 7, msg_content: 'https://a.test/1.mp4' }))).toBe('https://a.test/1.mp4')
})

test.each([
  [`${API_IM}/upload/1`, true],
  [`${API_ROOT}/login/out/?uuid=&v=`, false],
  ['https://evil.test/1', false],
])('a picture and a voice at %s get the login: %s', (url, isOwn) => {
  vi.spyOn(service, 'getToken').mockReturnValue('secret')
  // The voice's address is read from the argument of this stub, the picture's from its `src`.
  const duration = vi.spyOn(platform.sound, 'duration').mockResolvedValue(1)
  show({ msg_type: 6, msg_content: url })
  const picture = show({ msg_type: 2, msg_content: url }).querySelector('img')!.src
  const address = isOwn ? `${url}?token=secret` : url
  expect([picture, duration.mock.lastCall]).toEqual([address, [address]])
})

test('a notice shows its markup and leads on', async () => {
  const notice = {
    title: '系统升级',
    desc: '<p>今晚<b>两点</b></p>',
    payload: { 时长: '10分钟' },
    extra: [{ text: '去看看', event: { type: 'JUMP', app_url: '/setting' } }],
  }
  const root = show({ msg_type: 99, msg_content: JSON.stringify(notice) })
  // The markup may appear only after mounting, so the test waits for it before it reads the rest.
  await vi.waitFor(() => expect(root.querySelector('.bubble b')?.textContent).toBe('两点'))
  expect(textOf(root)).toContain('时长: 10分钟')
  root.querySelector<HTMLElement>('.btn-link')!.click()
  expect(push).toHaveBeenCalledWith('/setting')
})
