/*
 * Runs the message queue and the text field together against a fake service. The mocked call puts
 * accepted messages into `taken`, and `load` copies them into `msgList` behind `first`, so a test
 * can compare the field with what really arrived. Drafts are kept per account outside the store,
 * which is why a new account signs in before each test. `isAnswered` and `isFailed` aren't reset
 * there, so their values carry over to the next test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref, shallowRef } from 'vue'
import { $api } from '@/api'
import { useAccountStore } from '@/store/modules/account'
import type { ChatMessage, OutgoingMessage } from '@/types/im'
import { dialogs } from '@/utils/dialog'
import { wait } from '@/utils/timing'
import { toast } from '@/utils/toast'
import { useComposer } from './useComposer'
import { useSending } from './useSending'

const first: ChatMessage = { id: 1, user_id: 7, msg_source: 2, msg_type: 1, user_source_id: 'u7' }
const msgList = shallowRef<ChatMessage[]>([])
/** The messages that the service has accepted; `load` puts them into the list. */
let taken: OutgoingMessage[] = []

const isAnswered = ref(true)
const isFailed = ref(false)
/**
 * Ids start at 2, behind `first` with 1, because the queue recognises an arrived message by an id
 * greater than the newest one before it was sent. A failed load leaves the list as it was.
 */
const load = vi.fn(async () => {
  await wait(0)
  isAnswered.value = true
  if (isFailed.value) return
  msgList.value = [first, ...taken.map((message, index) => ({ ...message, id: index + 2 }))]
})

const messages = { msgList, isAnswered, isFailed, load }

/** How the next calls end, in this order. */
let failures: ('none' | 'refused' | 'lost' | 'unanswered')[] = []

// 'lost' and 'unanswered' throw the same error without an `errno`, but 'unanswered' has stored the
// message before. So the sender can tell them apart only by loading the list. With no entry left,
// a call succeeds.
vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
  if (!path.endsWith('/App/SendMsg/')) return {}
  const failure = failures.shift() ?? 'none'
  if (failure === 'refused') throw { errno: 0, message: '发送失败' }
  if (failure !== 'lost') taken.push(JSON.parse(String((fields as { data: string }).data)))
  if (failure !== 'none') throw { message: '网络开小差' }
  return {}
})

const signIn = (id: string) => useAccountStore().setAccountDetail({ id })
let people = 0

beforeEach(() => {
  setActivePinia(createPinia())
  signIn(`${++people}`)
  msgList.value = [first]
  taken = []
  failures = []
  toast.value = undefined
})

/**
 * The scope lets `useComposer` register its disposal. Called inside another scope, it becomes a
 * child of that one and stops with it.
 */
function open() {
  const { send } = useSending(messages, () => ({ user_id: 7, channel_id: 5, user_source_id: 'old' }))
  return effectScope().run(() => useComposer(7, send))!
}
const texts = () => taken.map(({ msg_content }) => msg_content)

// A single space counts as text. The second tap finds an empty field and sends nothing, so one
// message is taken. 'u7' from the list wins over 'old', while the channel 5 comes from the
// customer's data, because `first` names none.
test('a message goes to whom the conversation names, and leaves the field at once', async () => {
  const { innerValue, doSendMsg } = open()
  innerValue.value = ' '
  const sent = doSendMsg()
  expect(innerValue.value).toBe('')
  await Promise.all([sent, doSendMsg()])
  expect(taken).toEqual([
    expect.objectContaining({
      user_id: 7,
      channel_id: 5,
      user_source_id: 'u7',
      msg_content: ' ',
      real_name: '客服',
    }),
  ])
})

test('what is sent before the chat has loaded goes to the customer all the same, once it has', async () => {
  msgList.value = []
  isAnswered.value = false
  const { send } = useSending(messages, () => ({ user_id: 7 }))
  isFailed.value = true
  await expect(send('在的', 0)).rejects.toEqual({ message: '网络开小差' })
  expect(taken).toEqual([])

  // With an empty list, `isAnswered` has to be false again for the queue to load once more. Both
  // messages were built without a `user_source_id` and get it after that load.
  isAnswered.value = isFailed.value = false
  await Promise.all([send('在的', 0), send('请稍等', 0)])
  expect(taken.map(({ user_source_id }) => user_source_id)).toEqual(['u7', 'u7'])
})

test.each(['refused', 'lost'] as const)(
  'what was %s comes back before what is typed by then',
  async (failure) => {
    failures = [failure]
    const { innerValue, doSendMsg } = open()
    innerValue.value = '第一句'
    const sent = doSendMsg()
    innerValue.value = '第二句'
    await sent.catch(() => {})
    expect([innerValue.value, texts()]).toEqual(['第一句\n第二句', []])
    expect(toast.value?.text).toBeTruthy()
  },
)

// The second failure has to land behind the first: the draft remembers '第一句' as returned, finds it
// at the beginning of the field and inserts '第二句' after it, before what was typed.
test('several that fail come back in their order', async () => {
  failures = ['lost', 'refused']
  const { innerValue, sendReply } = open()
  const sent = [sendReply('第一句'), sendReply('第二句')]
  innerValue.value = '第三句'
  await Promise.allSettled(sent)
  expect(innerValue.value).toBe('第一句\n第二句\n第三句')
})

test('a message that has arrived though its answer got lost is not sent again', async () => {
  failures = ['unanswered']
  const { innerValue, doSendMsg, sendReply } = open()
  innerValue.value = '马上到'
  await Promise.all([doSendMsg(), sendReply('谢谢')])
  expect([innerValue.value, texts()]).toEqual(['', ['马上到', '谢谢']])
})

// The first '在的' gets id 2 in the list. The second is sent with 2 as the newest id, so the first
// doesn't count as its arrival and the text comes back.
test('the same words again are not taken for the message before them', async () => {
  failures = ['none', 'lost']
  const { innerValue, sendReply } = open()
  await Promise.allSettled([sendReply('在的'), sendReply('在的')])
  expect([innerValue.value, texts()]).toEqual(['在的', ['在的']])
})

test('what fails once its chat was left is sent again on demand, or waits there for whoever wrote it', async () => {
  failures = ['refused', 'refused', 'refused']
  const scope = effectScope()
  const { innerValue, doSendMsg } = scope.run(open)!
  innerValue.value = '马上到'
  const sent = doSendMsg()
  // Stopping the scope means that the field is no longer on show, so a failure opens a dialog
  // instead of returning the text at once. Button 1 sends again, button 0 gives up.
  scope.stop()
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons[1]!.tap()
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons[0]!.tap()
  await expect(sent).rejects.toBe('cancel')
  expect([open().innerValue.value, texts()]).toEqual(['马上到', []])

  signIn('another')
  expect(open().innerValue.value).toBe('')
})

test('what still waits at a logout is neither sent nor shown by the next login, but kept for whoever wrote it', async () => {
  msgList.value = []
  isAnswered.value = false
  const { innerValue, doSendMsg } = open()
  innerValue.value = '马上到'
  const sent = doSendMsg()
  // The account changes before the queued message is posted. The queue then throws an error
  // without a message, which ends as 'close' with neither toast nor dialog, and the text returns
  // to the draft of the former account.
  signIn('another')
  await expect(sent).rejects.toBe('close')
  expect([innerValue.value, taken, toast.value, dialogs]).toEqual(['马上到', [], undefined, []])
})

test('what came back though it had arrived goes out only once', async () => {
  failures = ['unanswered', 'none', 'unanswered']
  const answer = load.getMockImplementation()!
  // With a `load` that changes nothing, the queue can't see that the message arrived, so it keeps
  // a doubt and puts the text back.
  load.mockImplementation(async () => {})
  const { innerValue, doSendMsg } = open()
  innerValue.value = '马上到'
  await doSendMsg().catch(() => {})
  expect(innerValue.value).toBe('马上到')

  // The text is back in the field, and the user sends it again before the list has loaded.
  load.mockImplementation(answer)
  // The field now holds both lines. Before posting, the queue loads the list, finds '马上到' with id
  // 2 and cuts that line, so '请稍等' goes out alone.
  innerValue.value += '\n请稍等'
  await doSendMsg()
  expect([innerValue.value, texts()]).toEqual(['', ['马上到', '请稍等']])

  load.mockImplementation(async () => {})
  innerValue.value = '五分钟'
  await doSendMsg().catch(() => {})
  innerValue.value = `您好\n${innerValue.value}\n您稍等`
  load.mockImplementation(answer)
  await load()
  // The watcher that takes arrived lines out of the field runs after the list has changed, not
  // during the assignment. It removes the middle line and keeps those typed around it.
  await nextTick()
  expect([innerValue.value, texts()]).toEqual(['您好\n您稍等', ['马上到', '请稍等', '五分钟']])
})
