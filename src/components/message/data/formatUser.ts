import { IM_SOURCE_CUSTOMER } from '@/lib/const/im'
import type { ChatMessage, Conversation, ServiceConversation } from '@/types/im'
import { getTime } from '@/utils/date'

export const isByCustomer = (message?: Partial<ChatMessage>) =>
  Number(message?.msg_source) === IM_SOURCE_CUSTOMER

/** The fields that a message and a row of the service's list have in common. */
const factsOf = (source: ChatMessage | ServiceConversation) => ({
  merchant_id: source.merchant_id,
  shop_id: source.shop_id,
  channel_id: source.channel_id,
  channel_tag: source.channel_tag,
  order_source_id: source.order_source_id,
  scene_tag: source.scene_tag,
  scene_name: source.scene_name,
  avatar: source.avatar ?? '',
  phone: source.phone ?? '',
  send_time: source.send_time,
  reply_time: source.reply_time || 0,
  is_top: source.is_top || 0,
})

/** The conversation that a new message belongs to. */
export function formatUserByMsg(message: ChatMessage): Conversation {
  const isCustomer = isByCustomer(message)
  const isAutomatic = Number(message.is_auto_reply) > 0
  const time = getTime(message.send_time ?? '')
  return {
    ...factsOf(message),
    id: message.user_id,
    last_msg_id: message.id,
    last_msg_content: message.msg_content ?? '',
    msg_type: message.msg_type,
    // A message of the merchant's side counts as read, and its name and gender aren't the customer's.
    name: isCustomer ? message.real_name : '',
    gender: isCustomer ? message.gender : 0,
    read_status: isCustomer ? message.read_status || 0 : 1,
    is_reply: isCustomer ? message.is_reply || 0 : isAutomatic ? 0 : 1,
    ctime: time,
    utime: time,
  }
}

/** Turns a row of the service's list into a conversation. */
export function formatListUser(row: ServiceConversation): Conversation {
  const { msg } = row
  const isCustomer = isByCustomer(msg)
  return {
    ...factsOf(row),
    id: row.id,
    last_msg_id: row.last_msg_id || 0,
    last_msg_content: msg?.msg_content ?? '',
    msg_type: msg?.msg_type ?? '',
    name: row.real_name,
    gender: row.gender ?? 0,
    read_status: isCustomer ? msg!.read_status || 0 : 1,
    is_reply: (isCustomer ? msg! : row).is_reply || 0,
    ctime: getTime(row.ctime ?? ''),
    utime: getTime(row.utime ?? ''),
  }
}
