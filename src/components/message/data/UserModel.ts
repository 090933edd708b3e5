import { $api } from '@/api'
import { API_IM } from '@/config/settings'
import { IM_CHANNEL_SYSTEM } from '@/lib/const/im'
import type { ChatMessage, Conversation, ServiceConversation } from '@/types/im'
import { listOf, partsOf } from '@/utils/data'
import { service } from '@/utils/service'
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

/**
 * What `shop_id` can be in the chats of the account: one of its shops, or empty (see `save`). No values: the account has
 * all shops.
 */
function ownShops() {
  const own = partsOf(service.getAccountInfo().shop_id)
  return own.length ? ['', ...own.map(Number)] : []
}

const among = (field: string, values: unknown[]) =>
  values.length ? ` and ${field} in (${values.map(() => '?')})` : ''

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
   * phones have pinned, and to which shop an old conversation belongs now.
   */
  save(conversations: Conversation[], { keepsReply = false, isListed = false } = {}) {
    const own = ownShops()
    // The service knows best whom the account has to answer: what it sends is shown, whatever shop it names.
    const rows = conversations.map((row) =>
      own.includes(Number(row.shop_id)) || !own.length ? row : { ...row, shop_id: '' },
    )
    const isNewer = 'excluded.last_msg_id > last_msg_id'
    // The fields that change, and when.
    const changes = Object.entries({
      send_time: true,
      last_msg_id: true,
      last_msg_content: true,
      msg_type: true,
      is_top: isListed,
      shop_id: isListed || isNewer,
      // If the merchant's side wrote first, the customer's name is empty until the customer writes.
      name: "name = ''",
      avatar: "avatar = ''",
      read_status: `${isNewer} or excluded.read_status > read_status`,
      is_reply: `${!keepsReply && isNewer} or excluded.is_reply > is_reply`,
    }).map(([field, isNew]) => `${field} = case when ${isNew} then excluded.${field} else ${field} end`)
    return this.db.save(
      'user',
      rows,
      `(id) do update set ${changes} where excluded.last_msg_id >= last_msg_id`,
    )
  }

  /** A conversation, unless its shop isn't the account's any more. */
  async getUser(id: number) {
    const own = ownShops()
    const [row] = await this.db.select<Conversation>(
      `select * from user where merchant_id = ? and id = ?${among('shop_id', own)}`,
      [this.db.merchantId, id, ...own],
    )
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
    const own = msgType === 'im' ? ownShops() : []
    const rows = await this.db.select<Conversation>(
      `select * from user where merchant_id = ? and channel_tag ${msgType === 'system' ? '=' : '<>'} ?` +
        `${conditions[flag]}${among('channel_id', channelIds)}${among('shop_id', own)}` +
        ` order by is_top desc, send_time desc, id desc limit ${PAGE_SIZE} offset ?`,
      [this.db.merchantId, IM_CHANNEL_SYSTEM, ...channelIds.map(Number), ...own, (page - 1) * PAGE_SIZE],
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
