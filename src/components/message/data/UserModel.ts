import { $api } from '@/api'
import { API_IM } from '@/config/settings'
import { IM_CHANNEL_SYSTEM } from '@/lib/const/im'
import type { ChatMessage, Conversation, ServiceConversation } from '@/types/im'
import { listOf } from '@/utils/data'
import type { ChatDatabase } from './ChatDatabase'
import { formatListUser, formatUserByMsg, isByCustomer } from './formatUser'

export const PAGE_SIZE = 20

export interface ConversationFilter {
  /** Chats with customers, or the service's own notices. */
  msgType: 'im' | 'system'
  flag: 'all' | 'unread' | 'unreply'
  /** Empty or left out: all online shops. */
  channelIds?: (number | string)[]
}

const getUserList = async (fields: Parameters<typeof $api.call>[1]) =>
  listOf((await $api.call<ServiceConversation[]>(`${API_IM}/App/GetUserList/`, fields)).data)

const conditions = {
  all: '',
  unread: ' and read_status = 0',
  unreply: ' and read_status = 1 and is_reply = 0',
}

/** The conversations on this phone. */
export class UserModel {
  constructor(private readonly db: ChatDatabase) {}

  /** Renews the conversation that a new message belongs to, or adds it. */
  saveByMsg(message: ChatMessage) {
    return this.save([formatUserByMsg(message)], { keepsReply: !isByCustomer(message) })
  }

  /**
   * Adds conversations. Known ones get the fields of their newest message, unless the phone has a newer one.
   * The marks "read" and "answered" stay until a newer message comes. `keepsReply`: "answered" stays even then, as the
   * staff wrote that message. `isListed`: the rows come from the service's list, which alone knows what other
   * phones have pinned.
   */
  save(conversations: Conversation[], { keepsReply = false, isListed = false } = {}) {
    const fields = ['send_time', 'last_msg_id', 'last_msg_content', 'msg_type']
    if (isListed) fields.push('is_top')
    const renewed = fields.map((field) => `${field} = excluded.${field}`)
    // If the merchant's side wrote first, the customer's name is empty until the customer writes.
    const found = ['name', 'avatar'].map(
      (field) => `${field} = case when ${field} = '' then excluded.${field} else ${field} end`,
    )
    const mark = (field: string, isNew: string) =>
      `${field} = case when ${isNew} then excluded.${field} else max(${field}, excluded.${field}) end`
    const isNewer = 'excluded.last_msg_id > last_msg_id'
    const marks = [mark('read_status', isNewer), mark('is_reply', keepsReply ? 'false' : isNewer)]
    return this.db.save(
      'user',
      conversations,
      `(id) do update set ${[...renewed, ...found, ...marks]} where excluded.last_msg_id >= last_msg_id`,
    )
  }

  async getUser(id: number) {
    const [row] = await this.db.select<Conversation>('select * from user where merchant_id = ? and id = ?', [
      this.db.merchantId,
      id,
    ])
    return row as Conversation | undefined
  }

  /** Id of the newest message that the phone has heard of. */
  async lastMsgId() {
    const sql = 'select max(last_msg_id) as id from user where merchant_id = ?'
    const [row] = await this.db.select<{ id: number | null }>(sql, [this.db.merchantId])
    return row?.id ?? 0
  }

  /**
   * Saves the service's conversations: those newer than the phone's, or all with `isForced`. Resolves to
   * whether any came.
   */
  async syncUser(isForced: boolean) {
    const { merchantId } = this.db
    const newest = 'select max(id) as id from user where merchant_id = ?'
    const [row] = isForced ? [] : await this.db.select<{ id: number | null }>(newest, [merchantId])
    const found = await getUserList({ user_id: row?.id ?? 0, direction: 1 })
    await this.save(found.map(formatListUser), { isListed: true })
    return found.length > 0
  }

  /** Pinned ones first, then those with the newest message. */
  async getList({ msgType, flag, channelIds = [] }: ConversationFilter, page: number) {
    const shops = channelIds.length ? ` and channel_id in (${channelIds.map(() => '?')})` : ''
    const rows = await this.db.select<Conversation>(
      `select * from user where merchant_id = ? and channel_tag ${msgType === 'system' ? '=' : '<>'} ?` +
        `${conditions[flag]}${shops}` +
        ` order by is_top desc, send_time desc, id desc limit ${PAGE_SIZE} offset ?`,
      [this.db.merchantId, IM_CHANNEL_SYSTEM, ...channelIds.map(Number), (page - 1) * PAGE_SIZE],
    )
    return { rows, isLast: rows.length < PAGE_SIZE }
  }

  /** Like `getList`, but from the service. It sends all conversations at once, and can't filter them by `msgType`. */
  async askList({ msgType, flag, channelIds = [] }: ConversationFilter) {
    const found = await getUserList({ flag, user_id: [], channelIds })
    const rows = found
      .filter(({ channel_tag }) => (channel_tag === IM_CHANNEL_SYSTEM) === (msgType === 'system'))
      .map((row): Conversation => ({ ...formatListUser(row), msg: row.msg }))
    return { rows, isLast: true }
  }

  /** Marks a conversation as read or answered, unless it has a message after `last`: nobody has seen that one yet. */
  mark = (id: number, last: number, field: 'read_status' | 'is_reply') =>
    this.db.update('user', { [field]: 1 }, 'id = ? and last_msg_id <= ?', [id, last])
  updateTop = (id: number, is_top: 0 | 1) => this.db.update('user', { is_top }, 'id = ?', [id])
  markAllRead = (last: number) =>
    this.db.update('user', { read_status: 1 }, 'read_status = 0 and last_msg_id <= ?', [last])
}
