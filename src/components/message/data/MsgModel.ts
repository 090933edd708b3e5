import { $api } from '@/api'
import { API_IM } from '@/config/settings'
import { IM_SOURCE_CUSTOMER } from '@/lib/const/im'
import type { ChatMessage, Conversation, ReadReceipt } from '@/types/im'
import { listOf } from '@/utils/data'
import type { ChatDatabase } from './ChatDatabase'
import { isByCustomer } from './formatUser'
import { PAGE_SIZE, type UserModel } from './UserModel'

export interface MessageQuestion {
  userId: number
  /** The message from which to search; 0 is before all messages. */
  msgId: number
  /** 1: the newest of the messages after `msgId`; -1: the messages just before it. */
  direction: 1 | -1
}

const getMsgList = async (user_id: number, msg_id: number, direction: number) =>
  listOf(
    (
      await $api.call<ChatMessage[]>(`${API_IM}/App/GetMsgList/`, {
        user_id,
        channel_id: '',
        msg_id,
        direction,
      })
    ).data,
  )

const isById = (a: ChatMessage, b: ChatMessage) => b.id - a.id

/**
 * The messages on this phone. Only replies to requests are saved, not the pushes themselves, so there are no gaps:
 * each request begins after the newest message here, and the oldest are saved first.
 */
export class MsgModel {
  constructor(
    private readonly db: ChatDatabase,
    private readonly users: UserModel,
  ) {}

  /**
   * Fetches the messages of a conversation that the phone lacks. If the phone has `msgId` or a newer message,
   * the service isn't asked; with 0 it always is. Rejects when the service doesn't answer.
   */
  async syncMsg(userId: number, msgId = 0) {
    const [row] = await this.db.select<{ id: number | null }>(
      'select max(id) as id from message where merchant_id = ? and user_id = ?',
      [this.db.merchantId, userId],
    )
    const last = row?.id ?? 0
    if (msgId && last >= msgId) return
    const found = await getMsgList(userId, last, 1)
    const messages = found.filter(({ id }) => id).sort((a, b) => a.id - b.id)
    if (!messages.length) return
    await this.db.save('message', messages, '(id) do nothing')
    await this.users.saveByMsg(messages.at(-1)!)
  }

  /** Up to 20 messages of a conversation, the newest first. */
  async getList({ userId, msgId, direction }: MessageQuestion) {
    const rows = await this.db.select<ChatMessage>(
      `select * from message where merchant_id = ? and user_id = ? and id ${direction > 0 ? '>' : '<'} ?` +
        ` order by id desc limit ${PAGE_SIZE}`,
      [this.db.merchantId, userId, msgId],
    )
    return { rows, isLast: rows.length < PAGE_SIZE, isFailed: false }
  }

  /** Like `getList`, but from the service. */
  async askList({ userId, msgId, direction }: MessageQuestion) {
    const answer = await getMsgList(userId, msgId, direction).catch(() => undefined)
    const found = answer ?? []
    return {
      rows: found
        .filter(({ id }) => id)
        .sort(isById)
        .slice(0, PAGE_SIZE),
      isLast: found.length < PAGE_SIZE,
      isFailed: !answer,
    }
  }

  /** Adds to each conversation its newest message, if the phone has that message. */
  async attachLast(conversations: Conversation[]) {
    const ids = conversations.map(({ id }) => id)
    const newest = await this.db.select<ChatMessage>(
      `select * from message where id in
        (select max(id) from message where user_id in (${ids.map(() => '?')}) group by user_id)`,
      ids,
    )
    const byUser = new Map(newest.map((message) => [message.user_id, message]))
    for (const conversation of conversations) {
      const msg = byUser.get(conversation.id)
      if (!msg || msg.id < Number(conversation.last_msg_id)) continue
      // The conversation may have been read on another phone.
      const isRead = isByCustomer(msg) && Number(conversation.read_status) > 0
      conversation.msg = isRead ? { ...msg, read_status: 1 } : msg
    }
  }

  /** Marks the customer's messages up to `last` as read by the staff. */
  read(userId: number, last: number) {
    const unread = `user_id = ? and id <= ? and msg_source = ${IM_SOURCE_CUSTOMER} and read_status = 0`
    return this.db.update('message', { read_status: 1 }, unread, [userId, last])
  }

  /** Like `read`, but for all conversations, and only for messages after `from`. */
  readAll(from: number, last: number) {
    const unread = `id > ? and id <= ? and msg_source = ${IM_SOURCE_CUSTOMER} and read_status = 0`
    return this.db.update('message', { read_status: 1 }, unread, [from, last])
  }

  /** The customer has read the conversation up to the message `id`. */
  receiveRead({ user_id, id }: ReadReceipt) {
    return this.db.update('message', { read_status: 1 }, 'user_id = ? and id <= ? and read_status = 0', [
      user_id,
      id,
    ])
  }
}
