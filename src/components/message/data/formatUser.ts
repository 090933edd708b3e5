import { IM_SOURCE_CUSTOMER } from '@/lib/const/im'
import type { ChatMessage, Conversation, ServiceConversation } from '@/types/im'
import { getTime } from '@/utils/date'

export const isByCustomer = ({ msg_source }: Partial<ChatMessage> = {}) =>
  Number(msg_source) === IM_SOURCE_CUSTOMER

/** The conversation that a new message belongs to. */
export function formatUserByMsg(message: ChatMessage): Conversation {
  const isCustomer = isByCustomer(message)
  const isAutomatic = Number(message.is_auto_reply) > 0
  const time = getTime(message.send_time ?? '')
  return {
    id: message.user_id,
    merchant_id: message.merchant_id,
    shop_id: message.shop_id,
    channel_id: message.channel_id,
    channel_tag: message.channel_tag,
    order_source_id: message.order_source_id,
    scene_tag: message.scene_tag,
    scene_name: message.scene_name,
    avatar: message.avatar ?? '',
    phone: message.phone ?? '',
    last_msg_id: message.id,
    last_msg_content: message.msg_content ?? '',
    msg_type: message.msg_type,
    send_time: message.send_time,
    reply_time: message.reply_time || 0,
    // What the merchant's side writes needs no reading, and says nothing about the customer.
    name: isCustomer ? message.real_name : '',
    gender: isCustomer ? message.gender : 0,
    read_status: isCustomer ? message.read_status || 0 : 1,
    is_reply: isCustomer ? message.is_reply || 0 : isAutomatic ? 0 : 1,
    ctime: time,
    utime: time,
    is_top: message.is_top || 0,
  }
}

/** A conversation of the service's list. */
export function formatListUser(row: ServiceConversation): Conversation {
  const { msg } = row
  const isCustomer = isByCustomer(msg)
  return {
    id: row.id,
    merchant_id: row.merchant_id,
    shop_id: row.shop_id,
    channel_id: row.channel_id,
    channel_tag: row.channel_tag,
    order_source_id: row.order_source_id,
    scene_tag: row.scene_tag,
    scene_name: row.scene_name,
    avatar: row.avatar ?? '',
    phone: row.phone ?? '',
    last_msg_id: row.last_msg_id || 0,
    last_msg_content: msg?.msg_content ?? '',
    msg_type: msg?.msg_type ?? '',
    send_time: row.send_time,
    reply_time: row.reply_time || 0,
    name: row.real_name,
    gender: row.gender ?? 0,
    read_status: isCustomer ? msg!.read_status || 0 : 1,
    is_reply: (isCustomer ? msg! : row).is_reply || 0,
    ctime: getTime(row.ctime ?? ''),
    utime: getTime(row.utime ?? ''),
    is_top: row.is_top || 0,
  }
}
