/*
 * Runs `useMessages` on a memory database and a faked `$api.call`, and compares the ids in its
 * list with those written for the conversation. `write` adds messages at the service only; a chat
 * gets them by syncing or by a push, so each test decides what the phone already has. `isOffline`
 * makes the service reject. Tests about overlapping requests hold back one `getListByMsgId` answer
 * and let another request finish first. `beforeEach` resets the database, messages and account, so
 * ids can start at 1 again.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { $api } from '@/api'
import { platform } from '@/platform'
import { memoryDatabase } from '@/platform/memoryDatabase'
import type { ChatMessage } from '@/types/im'
import { forgetMerchant } from '@/store/merchant'
import { eventBus } from '@/utils/eventBus'
import { service } from '@/utils/service'
import { getMsg } from '../data/msgCenter'
import { useMessages } from './useMessages'

const database = await memoryDatabase()
platform.database = database

/** The messages that the service has. */
let messages: ChatMessage[] = []
let isOffline = false

/**
 * Tests write ids from 1 without gaps, so `messages[9]` is the message with id 10.
 */
const write = (user_id: number, ...ids: number[]) =>
  messages.push(
    ...ids.map((id) => ({ id, user_id, merchant_id: 1, msg_source: 2, msg_type: 1, read_status: 0 })),
  )
const upTo = (last: number, first = 1) => Array.from({ length: last - first + 1 }, (_, at) => first + at)

vi.spyOn($api, 'call').mockImplementation(async (path, fields = {}) => {
  if (isOffline) throw { message: '网络开小差' }
  if (!path.endsWith('/App/GetMsgList/')) return {}
  const { user_id, msg_id, direction } = fields as Record<string, number>
  // The message asked from is itself part of the reply for older ones, so a caller has to cope
  // with getting it twice.
  const isWanted = ({ id }: ChatMessage) => (direction! > 0 ? id > msg_id! : id <= msg_id!)
  return { data: messages.filter((each) => each.user_id === user_id && isWanted(each)).reverse() as never }
})

beforeEach(() => {
  database.clear()
  messages = []
  isOffline = false
  // The merchant id must equal the one in `write`: the phone's queries filter by it.
  service.setAccountInfo({ id: 1, merchant_id: 1 })
  forgetMerchant()
  setActivePinia(createPinia())
})

/**
 * The anchor is undefined, which becomes 0, so the service is asked at every start.
 */
const open = (userId = ref(7)) =>
  effectScope().run(() =>
    useMessages(
      () => userId.value,
      () => undefined,
    ),
  )!
const ids = ({ msgList }: ReturnType<typeof open>) => msgList.value.map(({ id }) => id)
const isAnswered = (chat: ReturnType<typeof open>) =>
  vi.waitFor(() => expect(chat.isAnswered.value).toBe(true))

test('the newest messages first, older ones as the user scrolls up, each once', async () => {
  write(7, ...upTo(50))
  write(8, 51)
  const chat = open()
  await isAnswered(chat)
  expect(ids(chat)).toEqual(upTo(50, 31))

  // The second call returns at once because the first is still asking, so one page is added: 31
  // becomes 11, not 1.
  await Promise.all([chat.loadOlder(), chat.loadOlder()])
  expect(ids(chat)).toEqual(upTo(50, 11))
  await chat.loadOlder()
  expect([ids(chat), chat.isEnded.value]).toEqual([upTo(50), true])
})

test('says that nothing could be had, until it can', async () => {
  write(7, 1)
  isOffline = true
  const chat = open()
  await isAnswered(chat)
  expect([ids(chat), chat.isFailed.value]).toEqual([[], true])
  isOffline = false
  await chat.load()
  expect([ids(chat), chat.isFailed.value]).toEqual([[1], false])
})

test('without a network the chat shows what the phone has, and later what it missed', async () => {
  write(7, 1, 2)
  await isAnswered(open())
  isOffline = true
  write(7, 3)
  const chat = open()
  await isAnswered(chat)
  expect(ids(chat)).toEqual([1, 2])

  isOffline = false
  eventBus.$emit('appResume')
  await vi.waitFor(() => expect(ids(chat)).toEqual([1, 2, 3]))
})

test('more messages than a page holds leave no gap', async () => {
  write(7, ...upTo(5))
  const chat = open()
  await isAnswered(chat)
  write(7, ...upTo(40, 6))
  await chat.load()
  // Only 20 of the 35 new messages fit a page, so 1 to 5 leave the list instead of standing before
  // a gap.
  expect([ids(chat), chat.isEnded.value]).toEqual([upTo(40, 21), false])
  // The push of a message that is older than the list comes late.
  eventBus.$emit('page_im_receive_im_msg', messages[9]!)
  // Had the pushed message 10 joined the list, this would ask for ids below 10, and 11 to 20 would
  // never load.
  await chat.loadOlder()
  await chat.loadOlder()
  expect(ids(chat)).toEqual(upTo(40))
})

test('newer messages that were read earlier but come later leave no gap either', async () => {
  write(7, 1)
  const chat = open()
  await isAnswered(chat)
  const im = await getMsg()
  const getList = im.getListByMsgId.bind(im)
  let answer: (() => void) | undefined
  vi.spyOn(im, 'getListByMsgId').mockImplementationOnce(async (question) => {
    // The rows 2 and 3 are read before the wait, so they are outdated when released. Joined as
    // they are, they would put 2 in front of 21, and 4 to 20 would stay missing.
    const found = await getList(question)
    await new Promise<void>((resolve) => (answer = resolve))
    return found
  })
  write(7, 2, 3)
  const late = chat.load()
  await vi.waitFor(() => expect(answer).toBeDefined())

  write(7, ...upTo(40, 4))
  await chat.load()
  answer!()
  await late
  await chat.loadOlder()
  await chat.loadOlder()
  expect(ids(chat)).toEqual(upTo(40))
})

test('older messages also come when newer ones have taken the place of the list that had asked for them', async () => {
  write(7, ...upTo(25))
  const chat = open()
  await isAnswered(chat)
  const im = await getMsg()
  const getList = im.getListByMsgId.bind(im)
  let answer = () => {}
  const slow = vi.spyOn(im, 'getListByMsgId').mockImplementationOnce(async (question) => {
    await new Promise<void>((resolve) => (answer = resolve))
    return getList(question)
  })
  const late = chat.loadOlder()
  await vi.waitFor(() => expect(slow).toHaveBeenCalled())

  write(7, ...upTo(60, 26))
  await chat.load()
  expect(ids(chat)).toEqual(upTo(60, 41))
  // Skipped, as the held request is still running; that request starts it again when it ends,
  // which brings 21 to 40.
  await chat.loadOlder()
  answer()
  await late
  await vi.waitFor(() => expect(ids(chat)).toEqual(upTo(60, 21)))
})

test('a push brings its message and those that had been missed before it', async () => {
  write(7, 1)
  const chat = open()
  await isAnswered(chat)
  write(7, 2, 3)
  write(8, 4)
  const im = await getMsg()
  await im.receive({ type: 'msg', data: messages[3] })
  // Ids may come as strings. Message 2 is never pushed: it appears because reading goes on from 1,
  // not from the pushed 3.
  await im.receive({ type: 'msg', data: { ...messages[2], id: '3', user_id: '7' } })
  await vi.waitFor(() => expect(ids(chat)).toEqual([1, 2, 3]))

  await im.receive({ type: 'read_msg', data: { id: '2', user_id: 7 } })
  expect(chat.msgList.value.map(({ read_status }) => read_status)).toEqual([0, 1, 0])
})

test('another customer takes the place of the first', async () => {
  write(7, ...upTo(30))
  write(8, 31, 32)
  const userId = ref(7)
  const chat = open(userId)
  await isAnswered(chat)
  // Not awaited, so the request for customer 7 is still under way when the customer changes.
  const late = chat.loadOlder()
  userId.value = 8
  await late
  await vi.waitFor(() => expect(ids(chat)).toEqual([31, 32]))
})
