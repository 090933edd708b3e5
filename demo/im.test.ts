/*
 * Runs the message centre against a demo world and checks what the phone stores, what counts as
 * read and what screens are told. A test first writes on the service's side with `customerWrites`,
 * `answer` or `addChat`. The news then reaches the phone as a push through `receive`, or the
 * centre fetches it with `syncMsg` and `syncUserList`. Results are read back through `stored`,
 * `getUser` and `told`, which the event bus fills. The helpers call `getMsg` anew each time,
 * because a test may sign in as another account halfway.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { getMsg } from '@/components/message/data/msgCenter'
import { API_IM } from '@/config/settings'
import { IM_MSG_TYPE_TEXT } from '@/lib/const/im'
import { platform } from '@/platform'
import { useAccountStore } from '@/store/modules/account'
import { startSession, type SignInReply } from '@/store/session'
import type { ChatMessage, Conversation, ServiceConversation } from '@/types/im'
import { eventBus } from '@/utils/eventBus'
import { service } from '@/utils/service'
import { addChat, isByCustomer, isSystem } from './chatRecords'
import { memory, signInToChats, startChats } from './chatTesting'
import { answer, chatsOf, customerReads, customerWrites, moveChats } from './chats'
import { accessShops } from './rights'
import { fillChats, seedChats } from './seed/chats'
import type { Merchant, World } from './world'

let world: World
let merchant: Merchant
/** The conversations that screens have been told about so far. */
let told: Conversation[]
// Registered once for the whole file. The callback reads the variable `told` when an event
// arrives, so `beforeEach` can put a new array there without subscribing again.
eventBus.$on('page_message_receive_im_msg', (conversation) => told.push(conversation))

const receive = async (data: ChatMessage) => (await getMsg()).receive({ type: 'msg', data })
const chatOf = (id: number) => chatsOf(merchant).find(({ about }) => about.user_id === id)!
/**
 * Picks a chat in which the customer had the last word, so a test starts from a conversation that
 * waits for the staff. Notices of the service are passed over.
 */
const someChat = () =>
  chatsOf(merchant).find((chat) => !isSystem(chat) && isByCustomer(chat.messages.at(-1)!))!
const idsOf = (messages: ChatMessage[]) => messages.map(({ id }) => id)

/**
 * Gives the newest page that the phone has of a chat, newest message first. That is why tests
 * compare it with the last 20 ids of the service's chat in reverse.
 */
async function stored(userId: number) {
  const im = await getMsg()
  return (await im.getListByMsgId({ userId, msgId: 0, direction: 1 })).rows
}

beforeEach(async () => {
  // The world has to be renewed first, since `merchant` is taken from it.
  world = await startChats()
  merchant = world.merchants[0]!
  told = []
})

test('pushes that overtake each other, come twice or not at all leave each message once, in order', async () => {
  const { about, messages } = someChat()
  const write = (content: string) => customerWrites(merchant, { userId: about.user_id, content })
  // The second message is written but its push is dropped here, so the phone can learn of it only
  // by asking the service.
  const [first, , third] = ['一', '二', '三'].map(write)
  // Holds up one answer, the first, so that the push of the third message can overtake that of the
  // first.
  world.faults.push({ path: '/App/GetMsgList/', delay: 50, times: 1 })
  await Promise.all([receive(first!), receive(third!), receive(third!)])
  expect(idsOf(await stored(about.user_id))).toEqual(idsOf(messages).toReversed().slice(0, 20))
  // Screens are told of the newest message, in whatever order the pushes are handled.
  expect(told.map(({ msg }) => msg?.msg_content)).toEqual(['三', '三', '三'])
})

test('what the service could not hand out comes with the next message', async () => {
  const { about, messages } = someChat()
  // Makes the next request for messages fail, once. The push below then has to do with what it
  // carries itself.
  world.faults.push({ path: '/App/GetMsgList/', errno: 0, times: 1 })
  const lost = customerWrites(merchant, { userId: about.user_id, content: '在吗' })
  // Must not reject although the fetch fails: the screen is still told of the message.
  await receive(lost)
  expect(told[0]!.msg!.msg_content).toBe('在吗')
  // The fault is used up by now, so this push also brings what the failed request left out.
  await receive(customerWrites(merchant, { userId: about.user_id }))
  expect(idsOf(await stored(about.user_id))).toEqual(idsOf(messages).toReversed().slice(0, 20))
})

test('a chat counts as answered once somebody of the staff has written, not by a machine', async () => {
  const { about } = someChat()
  const id = about.user_id
  const reply = { msg_type: IM_MSG_TYPE_TEXT, msg_content: '马上送到' }
  // `Number` makes the result the same whether the phone keeps the mark as a number or as text.
  const isAnswered = async () => Number((await (await getMsg()).getUser(id))!.is_reply)
  const states = []
  // These are functions so that each message is written just before its push. An `answer` without
  // an account is one by a machine. It leaves an unanswered chat at 0 and an answered one at 1,
  // and the customer's next message sets the mark back to 0.
  for (const write of [
    () => customerWrites(merchant, { userId: id }),
    () => answer(merchant, chatOf(id), reply),
    () => answer(merchant, chatOf(id), reply, merchant.accounts[0]),
    () => answer(merchant, chatOf(id), reply),
    () => customerWrites(merchant, { userId: id }),
  ]) {
    // Each push says 0, so the 1 expected after the third message can't have been copied from it:
    // the phone has to work it out from the writer.
    await receive({ ...write(), is_reply: 0 })
    states.push(await isAnswered())
  }
  expect(states).toEqual([0, 0, 1, 1, 0])
})

test('a reply from another phone keeps the name of the customer in the list', async () => {
  const { about, name } = someChat()
  await receive(customerWrites(merchant, { userId: about.user_id }))
  const reply = { msg_type: IM_MSG_TYPE_TEXT, msg_content: '好' }
  await receive(answer(merchant, chatOf(about.user_id), reply, merchant.accounts[0]))
  // `told[0]` belongs to the customer's message, `told[1]` to the reply. The reply also makes the
  // chat read.
  expect(told[1]).toMatchObject({ name, last_msg_content: '好', read_status: 1 })

  // The list also has the name of a customer to whom the staff write first.
  const [shop] = merchant.channels
  // No push announces this chat, so the staff's message is the first that the phone hears of the
  // customer.
  const chat = addChat(merchant.part(seedChats), { name: '周女士', shop: shop! })
  await receive(answer(merchant, chat, reply, merchant.accounts[0]))
  expect(told[2]).toMatchObject({ name: '周女士', last_msg_content: '好' })
})

test('a chat that is opened before the list has caught up has what came overnight', async () => {
  const { about, messages } = someChat()
  const last = messages.at(-1)!
  await receive(last)
  await (await getMsg()).syncUserList()
  // Written without a push, as if the phone had been asleep. The list still ends with `last`.
  customerWrites(merchant, { userId: about.user_id, content: '有人吗' })
  eventBus.$emit('appResume')
  // `last.id` is the newest message by the outdated list. The phone must not conclude from it that
  // it has everything.
  await (await getMsg()).syncMsg(about.user_id, last.id)
  expect(idsOf(await stored(about.user_id))).toEqual(idsOf(messages).toReversed().slice(0, 20))
})

test('a phone whose database fails midway shows all the same, and lacks nothing once it works again', async () => {
  // The chat has to be long enough to be stored in more than one portion, or the failure below
  // would not occur.
  const id = fillChats(merchant, 0, 1200)
  const { messages } = chatOf(id)
  const faults = vi.fn()
  vi.stubGlobal('reportError', faults)
  let portions = 0
  platform.database = {
    ...memory,
    async run(name, sql, values) {
      // `portions` goes up only for inserts into the message table, because `&&` stops before it
      // for other statements. The first portion is stored, the second fails, and later ones work
      // again.
      if (sql.startsWith('insert into "message"') && ++portions === 2) throw new Error('disk full')
      return memory.run(name, sql, values)
    },
  }
  const newest = idsOf(messages).toReversed().slice(0, 20)
  const im = await getMsg()
  await im.syncMsg(id)
  // The chat is readable in spite of the failure, which is reported exactly once. The count is
  // read after `stored` has finished, so a second report during reading would show up too.
  expect([idsOf(await stored(id)), faults.mock.calls.length]).toEqual([newest, 1])

  eventBus.$emit('appResume')
  await (await getMsg()).syncMsg(id)
  // Asks the database itself instead of the centre, to prove that the gap left by the failed
  // portion is filled on the phone. Ordering by id matches the order of the service's messages.
  const rows = await memory.run(`saas_message_${im.account.id}_1.3`, 'select id from message order by id')
  expect(rows.map((row) => row.id)).toEqual(idsOf(messages))
})

test.each(['readMsg', 'readMsgAll'] as const)('%s: what comes before its answer is unread', async (read) => {
  const id = someChat().about.user_id
  // The spread gives the phone its own copy. With a shared object, a change of `read_status` on
  // the service's side would show on the phone without any work of the centre.
  const write = async () => {
    const message = { ...customerWrites(merchant, { userId: id }) }
    await receive(message)
    return message
  }
  const first = await write()
  const { fetch } = globalThis
  // Lets the service answer first, and has the customer write before the phone gets that answer.
  // The service hasn't marked this message, so a phone that marks all it has on success would hide
  // an unread one. Requests with other paths pass through unchanged, including those for messages.
  vi.stubGlobal('fetch', async (...question: Parameters<typeof fetch>) => {
    const answered = await fetch(...question)
    if (/readMsg|clearMsg/.test(String(question[0]))) await write()
    return answered
  })
  const im = await getMsg()
  await im[read](first)
  expect(Number((await im.getUser(id))!.read_status)).toBe(0)
  // Newest first: the message that came in between is unread, the one before it is read.
  expect((await stored(id)).slice(0, 2).map(({ read_status }) => read_status)).toEqual([0, 1])
})

test('what has been read stays read, also on another phone', async () => {
  const { about } = someChat()
  const id = about.user_id
  const im = await getMsg()
  const message = { ...customerWrites(merchant, { userId: id }) }
  await receive(message)
  await im.readMsg(message)
  // The same push again, after reading. A repeated push must not make the chat unread.
  await receive(message)
  expect(Number((await im.getUser(id))!.read_status)).toBe(1)

  await receive({ ...customerWrites(merchant, { userId: id }) })
  // Stands for reading on another phone: the service's records change and no push tells this
  // phone. It has to find out from the next list.
  for (const each of chatOf(id).messages) each.read_status = 1
  eventBus.$emit('appResume')
  await im.syncUserList()
  const { rows } = await im.getUserList({ msgType: 'im', flag: 'all' })
  expect(rows.find((row) => row.id === id)!.msg!.read_status).toBe(1)
})

test('reading everything counts for each account on the phone, and only for what customers wrote', async () => {
  const { about } = someChat()
  const id = about.user_id
  // Fetches the messages before marking them, so that older ones than those pushed are on the
  // phone as well.
  const readAll = async () => {
    const im = await getMsg()
    await im.syncMsg(id)
    await im.readMsgAll()
    return stored(id)
  }
  await receive(customerWrites(merchant, { userId: id }))
  await readAll()

  // Each account has its own mark for "all read": with the first account's mark, older messages would stay unread.
  await signInToChats('demo1')
  // Undoes the first account's reading on the service's side, so the second account starts with
  // unread messages.
  for (const message of chatOf(id).messages) message.read_status = 0
  const all = await readAll()
  expect(all.filter(isByCustomer).every(({ read_status }) => read_status === 1)).toBe(true)
  // Marks on the staff's own messages mean that the customer has read them, so reading everything
  // must leave those alone.
  expect(all.filter((message) => !isByCustomer(message)).some(({ read_status }) => read_status)).toBe(false)
})

test('what customers have read is marked', async () => {
  const { about } = someChat()
  const reply = { msg_type: IM_MSG_TYPE_TEXT, msg_content: '马上送到' }
  const message = answer(merchant, chatOf(about.user_id), reply, merchant.accounts[0])
  // A copy again, so that `customerReads` can't mark the phone's message. Only the push below can.
  await receive({ ...message })
  customerReads(merchant, about.user_id)
  const im = await getMsg()
  // Unlike the data of a `msg` push, this is JSON text, and the message id in it is a string. It
  // still has to match the stored message with its numeric id.
  await im.receive({
    type: 'read_msg',
    data: JSON.stringify({ id: String(message.id), user_id: about.user_id }),
  })
  expect((await stored(about.user_id))[0]).toMatchObject({ id: message.id, read_status: 1 })
})

test('a chat that is opened from an order keeps what the phone knows of it', async () => {
  const { about, messages } = someChat()
  const im = await getMsg()
  const last = messages.at(-1)!
  await receive({ ...last })
  const before = await im.getUser(about.user_id)
  // Such a row has ids but no message and no name. Storing it as it is would wipe what the phone
  // knows, so the conversation must equal the one from before.
  const row: ServiceConversation = { id: about.user_id, merchant_id: last.merchant_id, last_msg_id: last.id }
  expect(await im.receive({ type: 'initiate_chat', data: row })).toEqual(row)
  expect(await im.getUser(about.user_id)).toEqual(before)
  // What screens hear is completed from the phone's data: `msg` isn't part of the row.
  expect(told[1]).toMatchObject({ last_msg_id: last.id, msg: { id: last.id } })
})

test('nobody hears of messages for the merchant who was signed in before', async () => {
  const early = customerWrites(merchant)
  const late = customerWrites(merchant)
  world.faults.push({ path: '/App/GetMsgList/', delay: 50, times: 1 })
  // Deliberately not awaited. The delayed answer keeps this push under way while another account
  // signs in.
  const receiving = receive(early)
  await signInToChats('demo2')
  expect(await receiving).toBeUndefined()
  // This push arrives after the change of account, the other way in which a message can reach the
  // wrong merchant.
  expect(await receive(late)).toBeUndefined()
  expect(told).toEqual([])
  expect(await stored(late.user_id)).toEqual([])
})

test('an account keeps nothing of what its successor may see', async () => {
  await signInToChats('dianyuan')
  await (await getMsg()).syncUserList()
  const clerk = merchant.accounts.find(({ account_name }) => account_name === 'dianyuan')!
  const places = accessShops(merchant, clerk).map(({ id }) => id)
  // Needs a channel that belongs to a shop, but to none of the clerk's. A `shop_id` of 0 would
  // mean no shop at all.
  const shop = merchant.channels.find(({ shop_id }) => shop_id && !places.includes(shop_id))!
  const { about } = addChat(merchant.part(seedChats), { name: '周女士', shop })

  const { data } = await $api.call<SignInReply>('/login/in/', { username: 'demo', password: 'demo123' })
  // Only `getMsg` is awaited, not the sync. The session changes while the clerk's sync is still
  // running, so its answers may hold chats that the clerk has no right to.
  const syncing = (await getMsg()).syncUserList()
  startSession(data)
  await syncing
  await signInToChats('dianyuan')
  expect(await (await getMsg()).getUser(about.user_id)).toBeUndefined()
})

/** Who is listed, by the shop to which the chat belongs; the service's notices have none. */
async function listed(msgType: 'im' | 'system' = 'im') {
  // Covers three pages, requested at once; a chat further down the list would not be noticed.
  const im = await getMsg()
  const pages = [1, 2, 3].map((page) => im.getUserList({ msgType, flag: 'all' }, page))
  const rows = (await Promise.all(pages)).flatMap((page) => page.rows)
  // `sort` compares as text. That gives the order of the numbers here, since the ids are 0 or have
  // three digits.
  return [...new Set(rows.map(({ id }) => Number(chatOf(id).about.shop_id)))].sort()
}

test('an account lists and opens the chats of its shops only, whichever it has by then', async () => {
  const clerk = merchant.accounts.find(({ account_name }) => account_name === 'dianzhang')!
  const [own, other] = [301, 302].map((shop_id) =>
    merchant.channels.find((shop) => shop.shop_id === shop_id)!,
  )
  // A channel without a shop. It has an id of its own, so that its chat isn't taken for one of the
  // channel it was copied from.
  const automatic = { ...own!, id: 49_999, shop_id: 0 }
  merchant.channels.push(automatic)
  const [, lost, placeless] = [own!, other!, automatic].map((shop) => {
    const { about } = addChat(merchant.part(seedChats), { name: '周女士', shop })
    return customerWrites(merchant, { userId: about.user_id })
  })
  /** The phone hears of the account's shops, and perhaps of their chats. */
  async function give(shop_id: string, isSynced = true) {
    // The rights change in two places: in the service's account and in what the phone knows of it.
    // `fallBehind` keeps the centre from taking its list as current.
    Object.assign(clerk, { shop_id })
    useAccountStore().setAccountDetail({ ...service.getAccountInfo(), shop_id })
    const im = await getMsg()
    im.fallBehind()
    if (isSynced) await im.syncUserList()
    return listed()
  }
  await signInToChats('dianzhang')
  expect(await give('0')).toEqual([0, 301, 302, 303, 304, 305])
  // Puts these two chats on the phone while the account may still see them. Otherwise the empty
  // results below would prove nothing.
  for (const { user_id } of [lost!, placeless!]) await (await getMsg()).syncMsg(user_id)
  const notices = await listed('system')
  expect(notices).toEqual([0])

  // Without a sync, the phone has to hide the other shops' chats by itself, from the new rights
  // alone.
  expect(await give('301', false)).toEqual([301])
  expect([await listed('system'), await stored(lost!.user_id)]).toEqual([notices, []])
  expect(await stored(placeless!.user_id)).toEqual([])
  expect(await give('301,303')).toEqual([301, 303])

  // With no other shop left, these are all: the service sends such an account what belongs to no shop, too.
  merchant.shops = merchant.shops.filter(({ id }) => id === 301 || id === 303)
  expect(await give('301,303')).toContain(0)
  // The one message written above is back, now that the account's shops are all there are.
  expect(await stored(placeless!.user_id)).toHaveLength(1)
})

test('a chat follows its online shop to the staff of another shop', async () => {
  const shop = merchant.channels.find(({ shop_id }) => shop_id === 302)!
  const { about } = addChat(merchant.part(seedChats), { name: '周女士', shop })
  // `fallBehind` comes before the sync, so that the answer rests on a fresh list and not on what
  // an earlier sync left.
  const isListed = async () => {
    const im = await getMsg()
    im.fallBehind()
    await im.syncUserList()
    return !!(await im.getUser(about.user_id))
  }
  const move = (shop_id: number) =>
    $api.call('/channel/submit/', { id: shop.id, name: shop.name, shop_id, category_id: 1 })
  await move(303)
  await signInToChats('dianzhang')
  expect(await isListed()).toBe(false)
  // Both moves are made with the default account, and both looks at the list with `dianzhang`, who
  // sees shop 301 but not 303.
  await signInToChats()
  await move(301)
  await signInToChats('dianzhang')
  expect(await isListed()).toBe(true)
})

test('a chat that has gone to another shop is unread no longer once it was opened', async () => {
  const shop = merchant.channels.find(({ shop_id }) => shop_id === 301)!
  const { about } = addChat(merchant.part(seedChats), { name: '周女士', shop })
  await signInToChats('dianzhang')
  const message = { ...customerWrites(merchant, { userId: about.user_id }) }
  await receive(message)
  const im = await getMsg()
  const isRead = async () => Number((await im.getUser(about.user_id))!.read_status)

  // Any other refusal leaves the customer unread, and so does one for want of the platform's ids.
  world.faults.push({ path: '/im/readMsg/', errno: 0, times: 1 })
  await expect(im.readMsg(message)).rejects.toBeTruthy()
  await expect(im.readMsg({ user_id: about.user_id })).rejects.toBeTruthy()
  expect(await isRead()).toBe(0)

  // Now the chat belongs to a shop that this account doesn't have. Reading must succeed on the
  // phone all the same, or the chat would stay unread for good.
  moveChats(merchant, { ...shop, shop_id: 303 })
  await im.readMsg(message)
  expect(await isRead()).toBe(1)
})

test('who has got an order from another shop can chat with its customer, and so can the former staff', async () => {
  const online = merchant.channels.find(({ shop_id }) => shop_id === 303)!
  const order = merchant.orders.find(({ channel_id, parts }) => channel_id === online.id && !parts)!
  // Only the order changes shops. Its channel, and with it the chat, stays with shop 303.
  order.shop_id = 301
  await signInToChats('dianzhang')
  const { id, channel_tag } = order
  const { data } = await $api.call<ServiceConversation>(`${API_IM}/App/CallIM/`, {
    id: id.replace('e', ''),
    channel_tag,
  })
  // Has to resolve: the order gives its new shop access to the messages, while the chat itself
  // isn't moved, as the next line checks.
  await $api.call(`${API_IM}/App/GetMsgList/`, { user_id: data!.id })
  expect(chatOf(data!.id).about.shop_id).toBe(303)
})
