import { IM_MSG_TYPE_IMAGE, IM_MSG_TYPE_TEXT, IM_MSG_TYPE_VOICE, IM_SOURCE_OWN } from '@/lib/const/im'
import type { AccountInfo } from '@/types/account'
import type { ChatMessage, ImCounters, NoticeContent, OutgoingMessage, ServiceConversation } from '@/types/im'
import type { ImPush } from '@/types/push'
import {
  addChat,
  addMessage,
  addNotices,
  isByCustomer,
  isSystem,
  isUnread,
  readAll,
  type Chat,
  type Customer,
} from './chatRecords'
import { ownOrders } from './orderList'
import { createRandom } from './random'
import { found, refuse } from './reply'
import { accessShops, seesAll } from './rights'
import { contentOf, noticeOf, seedChats, text } from './seed/chats'
import type { DemoShop } from './seed/channels'
import { customerName } from './seed/people'
import { stamp } from './time'
import type { Merchant, Session } from './world'

/** All conversations of a merchant, with their messages. */
export const chatsOf = (merchant: Merchant) => merchant.part(seedChats).list

/**
 * All staff see the service's notices, but chats with customers only if these belong to their shops, or if they have the
 * order: it may have gone to another shop than its online shop's.
 */
const isFor = (merchant: Merchant, account: AccountInfo) => {
  const shops = accessShops(merchant, account).map(({ id }) => id)
  const isAll = seesAll(merchant, account)
  const orders = new Set(
    ownOrders({ merchant, account }).map(({ id, channel_tag }) => channel_tag + id.replace('e', '')),
  )
  return (chat: Chat) => {
    const { shop_id, channel_tag, order_id } = chat.about
    return (
      isAll || isSystem(chat) || shops.includes(Number(shop_id)) || orders.has(`${channel_tag}${order_id}`)
    )
  }
}

export const visibleChats = (merchant: Merchant, account: AccountInfo) =>
  chatsOf(merchant).filter(isFor(merchant, account))

/** The chats of an online shop go to the staff of the shop that serves it now. */
export function moveChats(merchant: Merchant, { id, shop_id }: DemoShop) {
  for (const { about } of chatsOf(merchant)) if (about.channel_id === id) about.shop_id = shop_id
}

export const chatOf = ({ merchant, account }: Pick<Session, 'merchant' | 'account'>, id?: string | number) =>
  found(
    visibleChats(merchant, account).find(({ about }) => String(about.user_id) === String(id)),
    '会话不存在',
  )

export function countersOf(chats: Chat[]): Required<ImCounters> {
  const count = (some: Chat[]) =>
    some.reduce((sum, { messages }) => sum + messages.filter(isUnread).length, 0)
  return { unread: count(chats), system: count(chats.filter(isSystem)) }
}

/** A conversation as the phones list it. */
export function showChat(chat: Chat, merchant: Merchant): ServiceConversation {
  const { user_id: id, user_source_id: source_id, ...about } = chat.about
  const msg = chat.messages.at(-1)
  return {
    ...about,
    id,
    source_id,
    merchant_id: Number(merchant.info.id),
    real_name: chat.name,
    last_msg_id: msg?.id ?? 0,
    send_time: msg?.send_time ?? stamp(chat.since),
    ctime: stamp(chat.since),
    utime: msg?.send_time ?? stamp(chat.since),
    is_top: chat.is_top,
    is_reply: chat.is_reply,
    reply_time: chat.reply_time,
    msg,
  }
}

/** Sends a push to the phones of all staff who may see the chat. */
export function tellPhones(merchant: Merchant, chat: Chat, data: ImPush, path?: string) {
  merchant.push({ type: 'im', data, path }, ({ account }) => isFor(merchant, account)(chat))
}

/** Sends the numbers of unread messages. Only the phones of administrators use them; the others ask for their own. */
const tellCounters = (merchant: Merchant) =>
  merchant.push({ type: 'im', data: { type: 'notify', data: countersOf(chatsOf(merchant)) } })

function tellMessage(merchant: Merchant, chat: Chat, message: ChatMessage) {
  const { id: msg_id, user_id, channel_id, user_source_id } = message
  const query = isSystem(chat) ? { user_id, msg_id } : { user_id, msg_id, channel_id, user_source_id }
  const texts = Object.entries(query).map(([name, value]) => [name, String(value)])
  const page = isSystem(chat) ? '/message/system/detail' : '/message/im'
  tellPhones(merchant, chat, { type: 'msg', data: message }, `${page}?${new URLSearchParams(texts)}`)
  tellCounters(merchant)
}

/** These functions are called for every new message. */
export const chatFollowers = new Set<(merchant: Merchant, chat: Chat, message: ChatMessage) => void>()

function write(merchant: Merchant, chat: Chat, own: Parameters<typeof addMessage>[3]) {
  const message = addMessage(merchant, merchant.part(seedChats), chat, own)
  tellMessage(merchant, chat, message)
  for (const follow of chatFollowers) follow(merchant, chat, message)
  return message
}

const random = createRandom('customers')

function meetCustomer(
  merchant: Merchant,
  { channel_tag, ...own }: Partial<Customer> & { channel_tag?: string },
) {
  const shops = merchant.channels.filter(({ tag }) => !channel_tag || tag === channel_tag)
  if (!shops.length) throw refuse('该平台没有已绑定的店铺')
  return addChat(merchant.part(seedChats), {
    name: customerName(random),
    shop: random.pick(shops),
    ...own,
  })
}

export interface Writing {
  /** Without an id a new customer writes, on the platform `channel_tag` or any. */
  userId?: number
  channel_tag?: string
  type?: number
  content?: string
  isUrgent?: boolean
}

/** A customer writes. */
export function customerWrites(merchant: Merchant, writing: Writing = {}) {
  const { userId, type = IM_MSG_TYPE_TEXT, content, ...about } = writing
  const chat = userId
    ? found(
        chatsOf(merchant).find(({ about: { user_id } }) => user_id === userId),
        '会话不存在',
      )
    : meetCustomer(merchant, about)
  const words: Record<number, string> = { [IM_MSG_TYPE_IMAGE]: 'picture', [IM_MSG_TYPE_VOICE]: 'voice' }
  const usual =
    type === IM_MSG_TYPE_TEXT
      ? text('你好，请问现在下单多久能送到？')
      : contentOf(merchant, random, words[type] ?? 'goods')
  return write(merchant, chat, { msg_type: type, msg_content: content ?? usual.msg_content })
}

/** A customer looks at what the staff have written. */
export function customerReads(merchant: Merchant, userId: number) {
  const chat = chatsOf(merchant).find(({ about }) => about.user_id === userId)
  const unread = chat?.messages.filter((each) => !isByCustomer(each) && !each.read_status) ?? []
  const last = unread.at(-1)
  if (!chat || !last) return
  for (const message of unread) message.read_status = 1
  tellPhones(merchant, chat, { type: 'read_msg', data: { id: last.id, user_id: userId } })
}

/** The service sends a notice to all staff. */
export function sendNotice(merchant: Merchant, content: NoticeContent = {}) {
  const chat = chatsOf(merchant).findLast(isSystem) ?? addNotices(merchant.part(seedChats), '系统通知')
  const notice = { title: '系统维护通知', desc: '今晚 <b>2:00 - 3:00</b> 系统维护，期间可以正常接单。' }
  return write(merchant, chat, noticeOf({ ...notice, ...content }))
}

/** Sends a message of a staff member or, without an account, an automatic reply. */
export const answer = (
  merchant: Merchant,
  chat: Chat,
  own: Pick<OutgoingMessage, 'msg_type' | 'msg_content' | 'real_name'>,
  account?: AccountInfo,
) =>
  write(merchant, chat, {
    ...own,
    msg_source: IM_SOURCE_OWN,
    account_id: Number(account?.id ?? 0),
    is_auto_reply: account ? 0 : 1,
  })

/** The staff have read these chats: on all phones they are no longer marked as unread. */
export function readChats(merchant: Merchant, chats: Chat[]) {
  for (const chat of chats) {
    const last = readAll(chat)
    if (last) tellPhones(merchant, chat, { type: 'read_msg', data: { id: last.id, user_id: last.user_id } })
  }
  tellCounters(merchant)
}
