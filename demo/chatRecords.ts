import {
  IM_CHANNEL_SYSTEM,
  IM_MSG_TYPE_GOODS,
  IM_MSG_TYPE_IMAGE,
  IM_MSG_TYPE_ORDER,
  IM_MSG_TYPE_SYSTEM,
  IM_MSG_TYPE_TEXT,
  IM_MSG_TYPE_VIDEO,
  IM_MSG_TYPE_VOICE,
  IM_SOURCE_CUSTOMER,
  IM_SOURCE_OWN,
} from '@/lib/const/im'
import { orderState } from '@/lib/const/order'
import type { ChatMessage, ImSetting, QuickReply } from '@/types/im'
import { sourceId } from './orderDetail'
import type { DemoOrder } from './orders'
import type { DemoShop } from './seed/channels'
import { clock, seconds, stamp } from './time'
import type { Merchant } from './world'

/** Details of a conversation that stand in each of its messages. */
type About = Pick<
  ChatMessage,
  | 'user_id'
  | 'shop_id'
  | 'channel_id'
  | 'channel_name'
  | 'channel_tag'
  | 'avatar'
  | 'phone'
  | 'gender'
  | 'tail_num'
  | 'order_id'
  | 'sn'
  | 'source_sn'
  | 'order_source_id'
  | 'user_source_id'
  | 'open_receive_id'
  | 'session_id'
  | 'scene_tag'
  | 'scene_name'
>

/** The chat with one customer in one online shop, or the service's own notices of one kind. */
export interface Chat {
  about: About
  name: string
  since: number
  /** The oldest first. */
  messages: ChatMessage[]
  is_top: number
  /** 1: the staff have answered the customer's last message, at `reply_time`. */
  is_reply: number
  reply_time: number
  /** What the customer does with a message of the staff. 0: nothing; 1: only reads it; 2: answers. */
  interest: number
}

/** All chats of a merchant, and what it has set for them. */
export interface Chats {
  list: Chat[]
  /** The last ids that are in use. */
  lastChat: number
  lastMessage: number
  lastReply: number
  setting: ImSetting
  replies: QuickReply[]
  /** Customers neither read nor answer what the staff write. */
  areSilent: boolean
}

const typeNames: Record<number, string> = {
  [IM_MSG_TYPE_TEXT]: '文字',
  [IM_MSG_TYPE_IMAGE]: '[图片]',
  [IM_MSG_TYPE_GOODS]: '商品',
  [IM_MSG_TYPE_ORDER]: '订单',
  [IM_MSG_TYPE_VOICE]: '语音',
  [IM_MSG_TYPE_VIDEO]: '视频',
  [IM_MSG_TYPE_SYSTEM]: '系统通知',
}

export const isByCustomer = ({ msg_source }: ChatMessage) => msg_source === IM_SOURCE_CUSTOMER
export const isUnread = (message: ChatMessage) => isByCustomer(message) && !message.read_status
export const isSystem = ({ about }: Chat) => about.channel_tag === IM_CHANNEL_SYSTEM
export const isUrgent = ({ about }: Chat) => Number(about.scene_tag) > 0

export interface Customer {
  name: string
  shop: DemoShop
  order?: DemoOrder
  /** The address of a picture; otherwise the surname stands for it. */
  avatar?: string
  gender?: number
  isUrgent?: boolean
  interest?: number
}

const genderOf = (name: string) => (name.endsWith('女士') ? 2 : name.endsWith('先生') ? 1 : 0)

/** Starts the chat with a customer who writes for the first time, or is written to. */
export function addChat(chats: Chats, customer: Customer, since = seconds()) {
  const { name, shop, order, avatar = name.slice(0, 1), isUrgent = false, interest = 2 } = customer
  const id = ++chats.lastChat
  const phone = order?.phone ?? ''
  const chat: Chat = {
    about: {
      user_id: id,
      shop_id: shop.shop_id,
      channel_id: shop.id,
      channel_name: shop.name,
      channel_tag: shop.tag,
      avatar,
      gender: customer.gender ?? genderOf(name),
      phone: '',
      tail_num: phone.slice(7, 11),
      order_id: Number(order?.id.replace('e', '') ?? 0),
      sn: order?.sn ?? '',
      source_sn: order?.source_sn ?? '',
      order_source_id: order ? sourceId(order) : '',
      user_source_id: `u${id}`,
      open_receive_id: `r${id}`,
      session_id: `s${id}`,
      scene_tag: isUrgent ? 1 : 0,
      scene_name: isUrgent ? '催单' : '',
    },
    name,
    since,
    messages: [],
    is_top: 0,
    // The customer hasn't written yet, so nobody waits for an answer.
    is_reply: 1,
    reply_time: 0,
    interest,
  }
  chats.list.push(chat)
  return chat
}

/** Starts a chat for the service's own notices of one kind. */
export function addNotices(chats: Chats, name: string, since = seconds()) {
  const shop = { id: 0, shop_id: 0, tag: IM_CHANNEL_SYSTEM, name } as DemoShop
  return addChat(chats, { name, shop, avatar: '/demo/static/logo/沃' }, since)
}

type Written = Pick<ChatMessage, 'msg_type' | 'msg_content'> & Partial<ChatMessage>

/** Puts a message into its chat: `msg_source` tells who wrote it, by default the customer. */
export function addMessage(merchant: Merchant, chats: Chats, chat: Chat, own: Written, at = seconds()) {
  const isStaff = own.msg_source === IM_SOURCE_OWN
  const time = stamp(at)
  const id = ++chats.lastMessage
  const message: ChatMessage = {
    ...chat.about,
    id,
    merchant_id: Number(merchant.info.id),
    account_id: 0,
    msg_id: `m${id}`,
    msg_source: IM_SOURCE_CUSTOMER,
    msg_type_name: typeNames[Number(own.msg_type)],
    real_name: isStaff ? chats.setting.account_nickname : chat.name,
    read_status: 0,
    is_reply: 0,
    is_auto_reply: 0,
    reply_time: 0,
    ctime: time,
    utime: time,
    cts: at,
    send_time: time,
    send_time_fmt: clock(at),
    is_top: chat.is_top,
    ...own,
  }
  // As on the phones, a chat has nothing unread once it was replied to, even automatically.
  if (isStaff) readAll(chat)
  chat.messages.push(message)
  if (!isStaff) Object.assign(chat, { is_reply: 0, reply_time: 0 })
  else if (!message.is_auto_reply) answerAll(chat, at)
  return message
}

/** The staff have read what the customer wrote. Returns the last message that was unread. */
export function readAll({ messages }: Chat) {
  const unread = messages.filter(isUnread)
  for (const message of unread) message.read_status = 1
  return unread.at(-1)
}

function answerAll(chat: Chat, at: number) {
  Object.assign(chat, { is_reply: 1, reply_time: at })
  for (let place = chat.messages.length - 1; place >= 0; place--) {
    const message = chat.messages[place]!
    if (!isByCustomer(message)) continue
    if (message.is_reply) break
    Object.assign(message, { is_reply: 1, reply_time: at })
  }
}

/** The card that stands for an order in a chat. */
export const orderCard = (order: DemoOrder) => ({
  msg_type: IM_MSG_TYPE_ORDER,
  msg_content: JSON.stringify({
    channel_tag: order.channel_tag,
    order_id: Number(order.id.replace('e', '')),
    status_desc: orderState(order),
    food_desc: order.goods.map(({ goods_name, number }) => `${goods_name} x${number}`).join('，'),
    total_price: (Number(order.balance_price) / 100).toFixed(2),
    real_name: order.real_name,
    phone: `尾号${order.phone.slice(7, 11)}`,
  }),
})
