/*
 * Tests the demo's chats from both sides: staff act through `$api`, as the client does, while
 * customers act through direct calls of `customerWrites` and `customerReads`. Before each test a
 * new world is built, and the helpers work on its first merchant through the shared variables
 * `world` and `merchant`. What the phones hear is collected by `listen`, which has to be called
 * before the action whose pushes a test wants to see.
 */
import dayjs from 'dayjs'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME, API_IM } from '@/config/settings'
import { records } from '@/router/tables'
import type { AppMessage } from '@/types/app'
import type { ChatMessage, ImCounters, ImSettingReply, ServiceConversation } from '@/types/im'
import type { ImPush } from '@/types/push'
import { isSystem } from './chatRecords'
import { chatsOf, customerReads, customerWrites } from './chats'
import type { deliveryStats } from './report'
import { signIn, startDemo } from './testing'
import { yuan } from './wallets'
import type { Merchant, World } from './world'

let world: World
let merchant: Merchant

const ask = async <T>(path: string, fields = {}) => (await $api.call<T>(API_IM + path, fields)).data!
const getUserList = (fields = {}) => ask<ServiceConversation[]>('/App/GetUserList/', fields)
const getMsgList = (user_id: number, msg_id = 0, direction = 1) =>
  ask<ChatMessage[]>('/App/GetMsgList/', { user_id, msg_id, direction })
const counters = () => ask<ImCounters>('/im/notify/')

/**
 * A customer's message can be passed whole, for the ids of its chat. Its content and `msg_source`
 * then replace the defaults, yet the message is still stored as one of the staff.
 */
const send = (message: Partial<ChatMessage>) =>
  ask('/App/SendMsg/', {
    data: JSON.stringify({ msg_type: 1, msg_content: '马上到', msg_source: 1, ...message }),
  })

/** A new customer writes in the shop with this id. */
function meet(shopId: number, tag = 'velmora') {
  // `customerWrites` picks a shop at random from `merchant.channels` and can't be told which one,
  // so the list is cut down for the length of this call. The call is synchronous, so no other task
  // runs before the list is back.
  const others = merchant.channels
  merchant.channels = others.filter((shop) => shop.shop_id === shopId && shop.tag === tag)
  const message = customerWrites(merchant, { content: '多久到？' })
  merchant.channels = others
  return message
}

/** Collects the chat pushes that a phone of this account gets. Returns a function that gives those of one type. */
function listen(account: string) {
  const heard: ImPush[] = []
  const found = merchant.accounts.find(({ account_name }) => account_name === account)!
  // The account name serves as the id of the phone too, so each account has one phone here.
  world.signIn(found, { cid: account })
  world.listen(account, ({ type, data }) => {
    // The copy keeps the message as it was when pushed. The demo later changes the same object,
    // for example when `customerReads` sets `read_status` to 1.
    if (type === 'im') heard.push(structuredClone(data as ImPush))
  })
  // Filters anew on each call, so a test can ask again after further pushes.
  const all = (type: ImPush['type']) => heard.filter((each) => each.type === type).map(({ data }) => data)
  return all
}

beforeEach(async () => {
  window.localStorage.clear()
  world = await startDemo()
  merchant = world.merchants[0]!
})

test('chats begin with a past: ids grow with time, cards can be read, files have addresses', async () => {
  const messages = chatsOf(merchant)
    .flatMap((chat) => chat.messages)
    .sort((a, b) => a.id - b.id)
  const times = messages.map(({ cts }) => Number(cts))
  // The messages are in the order of their ids, so this fails if a higher id has an earlier time.
  // Equal times are allowed.
  expect(times).toEqual(times.toSorted((a, b) => a - b))
  expect(times.at(-1)).toBeLessThan(Date.now() / 1000)
  // Compared as sets, so a kind that is missing fails as well as one too many.
  expect(new Set(messages.map(({ msg_type }) => msg_type))).toEqual(new Set([1, 2, 4, 5, 6, 7, 99]))

  const [first, second] = await getUserList()
  expect([first!.is_top, second!.is_top]).toEqual([1, 0])
  const voice = messages.find(({ msg_type }) => msg_type === 6)!
  const { msg_content } = (await getMsgList(voice.user_id)).find(({ id }) => id === voice.id)!
  expect(await (await fetch(msg_content!)).text()).toMatch(/^#!AMR\n/)
})

test('messages come on both sides of one that is known', async () => {
  const { messages, about } = chatsOf(merchant).find((chat) => chat.messages.length > 100)!
  // Newest first, the order in which the service lists messages.
  const ids = messages.map(({ id }) => id).reverse()
  const list = async (direction: number) =>
    (await getMsgList(about.user_id, ids[30], direction)).map(({ id }) => id)
  // Message 30 is the known one. Direction 1 gives the 30 newer ones without it, direction -1 the
  // known one itself and all that are older.
  expect(await list(1)).toEqual(ids.slice(0, 30))
  expect(await list(-1)).toEqual(ids.slice(30))
})

test('all phones of the shop hear what its staff write, and the others nothing', async () => {
  const [owner, manager, clerk] = [listen('demo1'), listen('dianzhang'), listen('dianyuan')]
  const question = meet(302)
  await send({ ...question, msg_content: '还有 5 分钟', real_name: '小青' })
  for (const heard of [owner, manager]) {
    expect(heard('msg')).toMatchObject([
      { msg_content: '多久到？', msg_source: 2 },
      { msg_content: '还有 5 分钟', msg_source: 1, real_name: '小青', read_status: 0 },
    ])
  }
  expect(clerk('msg')).toEqual([])
  // The pushed counters cover all chats of the merchant, so they are compared with the call of an
  // account that sees them all.
  expect(owner('notify').at(-1)).toEqual(await counters())

  // From here on the calls are made as the clerk. A chat that this account may not see is refused
  // with the same words as one that doesn't exist, because `chatOf` searches the visible chats
  // alone.
  await signIn('dianyuan')
  expect((await getUserList()).map(({ id }) => id)).not.toContain(question.user_id)
  await expect(getMsgList(question.user_id)).rejects.toMatchObject({ message: '会话不存在' })
})

// Each case spoils a message that would otherwise be sent, so the refusal comes from the rule
// under test. The text of 501 characters is one over the limit.
test.each<[Partial<ChatMessage>, string]>([
  [{ user_id: 7 }, '会话不存在'],
  [{ user_source_id: 'u7' }, '顾客不存在'],
  [{ msg_content: ' ' }, '消息不能为空'],
  [{ msg_content: '啊'.repeat(501) }, '消息不能超过500字'],
  [{ msg_type: 2, msg_content: 'a.png' }, '文件不存在'],
  [{ msg_type: 6, msg_content: 'https://a.test/a.amr' }, '该平台不支持语音消息'],
  [{ msg_type: 99, msg_content: '{}' }, '不支持的消息类型'],
])('is not sent: %o', async (own, message) => {
  const question = meet(301, 'swiftbuy')
  await expect(send({ ...question, msg_content: '好', ...own })).rejects.toMatchObject({ message })
  // The customer's question is still the one message, so a refused one leaves no trace in the
  // chat.
  expect((await getMsgList(question.user_id)).length).toBe(1)
})

test('both sides see what the other has read', async () => {
  const before = await counters()
  const question = meet(301)
  expect(await counters()).toEqual({ ...before, unread: before.unread! + 1 })
  // The phone starts to listen after the question, and hears what the reading causes.
  const heard = listen('demo1')
  await ask('/im/readMsg/', question)
  expect(await counters()).toEqual(before)
  // The other phones hear of it too.
  expect(heard('read_msg')).toEqual([{ id: question.id, user_id: question.user_id }])

  await send(question)
  // The list starts with the newest message, which is the answer just sent.
  const [answer] = await getMsgList(question.user_id)
  const isRead = () => ask('/im/getUserReadTime/', { merchant_msg_id: answer!.id, user_id: question.user_id })
  expect(await isRead()).toBeUndefined()
  customerReads(merchant, question.user_id)
  expect(heard('read_msg').at(-1)).toEqual({ id: answer!.id, user_id: question.user_id })
  expect(await isRead()).toBeTruthy()

  // This also clears what was unread from the start, the service's notices included.
  await ask('/im/clearMsg/')
  expect(await counters()).toEqual({ unread: 0, system: 0 })
})

describe('by itself', () => {
  // Runs after the outer `beforeEach`, so the world is built in real time. Just `setTimeout` and
  // `Date` are replaced; other timers stay real.
  beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] }))
  afterEach(() => void vi.useRealTimers())

  // Reads the stored chat, oldest first, the reverse of what `getMsgList` gives.
  const texts = (id: number) =>
    chatsOf(merchant)
      .find(({ about }) => about.user_id === id)!
      .messages.map(({ msg_content }) => msg_content)

  test('the service reminds of a customer who waits, and answers once', async () => {
    const heard = listen('demo1')
    const before = await counters()
    const { user_id, real_name } = meet(301)
    await vi.advanceTimersByTimeAsync(2000)
    expect(heard('remind').length).toBe(1)
    expect(await counters()).not.toEqual(before)
    // Now 41 seconds have passed since the question, and the automatic reply has been written.
    await vi.advanceTimersByTimeAsync(39_000)
    // The chat has left the unread ones, so it isn't counted among them either.
    expect(await counters()).toEqual(before)
    expect(texts(user_id)).toEqual(['多久到？', expect.stringContaining('正在忙碌')])
    // At 191 seconds both the limit of one minute and that of three have passed. The first
    // reminder was checked above and is skipped, and the text count shows that the automatic reply
    // didn't come again.
    await vi.advanceTimersByTimeAsync(150_000)
    expect(heard('remind').slice(1)).toEqual([
      { remind_msg: `${real_name}的消息已超过1分钟未回复` },
      { remind_msg: `${real_name}的消息已超过3分钟未回复` },
    ])
    expect(texts(user_id).length).toBe(2)
  })

  test('a customer reads an answer, and thanks for it', async () => {
    const question = meet(301)
    await send(question)
    await vi.advanceTimersByTimeAsync(7000)
    expect(texts(question.user_id).length).toBe(3)
    // The newest message is the customer's thanks, so the answer is the second.
    const [, answer] = await getMsgList(question.user_id)
    expect(answer!.read_status).toBe(1)
  })
})

test('quick replies are kept in the order that the staff give them', async () => {
  const replies = async () => (await ask<ImSettingReply>('/im/getSetting/')).custom_reply_seq!
  await ask('/im/saveCustomReply/', { id: 0, content: '稍等' })
  const ids = (await replies()).map(({ id }) => id)
  // With ids 1, 2, 3 the order becomes 3, 2, 1, and deleting 1 leaves 3, 2. The new reply was
  // added last, so it now comes first.
  await ask('/im/SaveCustomReplySeq/', { seq_ids: JSON.stringify(ids.toReversed()) })
  await ask('/im/delCustomReply/', { id: ids[0] })
  expect((await replies()).map(({ id }) => id)).toEqual(ids.slice(1).reverse())
  expect((await replies())[0]!.content).toBe('稍等')
  await expect(ask('/im/delCustomReply/', { id: ids[0] })).rejects.toMatchObject({
    message: '快捷回复不存在',
  })
})

test('each order back end answers for its own pending messages', async () => {
  const pending = async () => (await $api.call<AppMessage[]>('/message/index/')).data!
  const asked = (await pending()).filter(({ event }) => event === 'dispatchConfirm')
  // An id that starts with `e` belongs to the second back end, which is called with the order's id
  // without that letter.
  const eleme = asked.find(({ id }) => String(id).startsWith('e'))!
  const order = merchant.orders.find(({ id }) => id === eleme.object_id)!
  const fields = { id: order.id.slice(1), confirm: 1 }
  const phone = vi.fn()
  world.signIn(merchant.accounts[0]!, { cid: 'phone' })
  world.listen('phone', phone)
  await $api.call(`${API_ELEME}/delivery/confirm/`, fields)
  // The other phones load the messages again, now and below.
  expect(phone).toHaveBeenCalledWith({ type: 'message' })
  expect(order.status).toBe('delivery')
  await expect($api.call(`${API_ELEME}/delivery/confirm/`, fields)).rejects.toMatchObject({
    message: '该发单已处理',
  })
  await $api.call(`${API_ELEME}/message/clear/`, {}, 'get')
  // Clearing on one back end leaves the messages of the main one.
  expect((await pending()).map(({ id }) => id)).toEqual(['31', '33', '34', '35'])
  // Forgets the earlier pushes, so that the next check proves exactly one push for the ignored
  // message.
  phone.mockClear()
  await $api.call('/message/ignore/', { id: '34' })
  expect(phone.mock.calls).toEqual([[{ type: 'message' }]])
  await $api.call('/message/clear/', {}, 'get')
  // With nothing left the service answers with an empty object, not an empty list.
  expect(await pending()).toEqual({})
})

test('notices lead to pages that exist, and a bill says what the report of its day does', async () => {
  // The content of a notice is JSON; its fields are spread over the message, so `title` and `cts`
  // can be read from one object.
  const notices = chatsOf(merchant)
    .filter(isSystem)
    .flatMap(({ messages }) => messages.map((each) => ({ ...each, ...JSON.parse(each.msg_content!) })))
  const paths = records.flatMap(({ path, children = [] }) => [path, ...children.map((each) => each.path)])
  const links = notices.flatMap(({ extra = [] }) =>
    extra.map(({ event }: { event: { app_url: string } }) => event.app_url),
  )
  // Links under `/demo/` aren't looked up in the route tables.
  for (const link of links.filter((each) => !each.startsWith('/demo/'))) {
    expect(paths).toContain(link)
  }
  const bill = notices.find(({ title }) => title === '昨日配送账单')
  // The bill is sent on the day after the one it covers, so the report is asked for the day before
  // its time.
  const day = dayjs.unix(bill.cts).subtract(1, 'day').format('YYYY-MM-DD')
  const { data } = await $api.call<ReturnType<typeof deliveryStats>>(
    '/analyze/deliveryAndTotal/',
    { filter_time: '9999', start_time: day, end_time: day },
    'get',
  )
  const { delivery_number, delivery_amount } = data!.total
  expect(bill.payload).toEqual({ 配送单数: `${delivery_number} 单`, 配送费用: `￥${yuan(delivery_amount!)}` })
})
