import { $api } from '@/api'
import { API_IM } from '@/config/settings'
import { useImStore } from '@/store/modules/im'
import type { AccountInfo } from '@/types/account'
import type {
  ChatMessage,
  Conversation,
  ImCounters,
  OutgoingMessage,
  ReadConversation,
  ReadReceipt,
  ServiceConversation,
} from '@/types/im'
import type { ImPush } from '@/types/push'
import { eventBus } from '@/utils/eventBus'
import { readJson } from '@/utils/json'
import { service } from '@/utils/service'
import { ChatDatabase } from './ChatDatabase'
import { formatListUser, formatUserByMsg, isByCustomer } from './formatUser'
import { MsgModel, type MessageQuestion } from './MsgModel'
import { UserModel, type ConversationFilter } from './UserModel'

/** Chat with customers, for one account: what the phone keeps of it, and what the service knows besides. */
export class ImMessage {
  private readonly db: ChatDatabase
  private readonly users: UserModel
  private readonly messages: MsgModel
  /** How often pushes may have been missed, and how many of these gaps the list of conversations has closed. */
  private gaps = 1
  private closed = 0

  constructor(readonly account: Partial<AccountInfo>) {
    this.db = new ChatDatabase(account)
    this.users = new UserModel(this.db)
    this.messages = new MsgModel(this.db, this.users)
  }

  open = () => this.db.open()
  end = () => this.db.end()

  /** Nobody listened for a while. */
  fallBehind() {
    this.gaps++
    // Its answer may be older.
    this.syncing = undefined
    this.db.retry()
  }

  /** The phone may lack conversations that the service has. */
  get isBehind() {
    return this.closed < this.gaps
  }

  /** False without a database: then the service is asked for everything. */
  get isStored() {
    return this.db.isOpen
  }

  /** What the phone has; without a database, or when that fails, what the service has. */
  private async find<T>(stored: () => Promise<T>, served: () => Promise<T>) {
    const found = this.db.isOpen ? await stored() : undefined
    return found && this.db.isOpen ? found : served()
  }

  /** Conversations with their newest message. */
  getUserList(filter: ConversationFilter, page = 1) {
    const stored = async () => {
      const found = await this.users.getList(filter, page)
      await this.messages.attachLast(found.rows)
      return found
    }
    return this.find(stored, () => this.users.askList(filter))
  }

  /** What the phone knows of a conversation. */
  getUser = (userId: number) => this.users.getUser(userId)

  private async lastOf(userId: number) {
    const known = await this.getUser(userId)
    return Number(known?.last_msg_id ?? 0)
  }

  private syncing?: Promise<boolean>

  /** Catches up with the service's list. Answers whether it had anything new; offline it hadn't. */
  syncUserList() {
    return (this.syncing ??= this.catchUp().finally(() => (this.syncing = undefined)))
  }

  private async catchUp() {
    if (!this.db.isOpen) return false
    const { gaps } = this
    try {
      const hasNew = await this.users.syncUser(this.isBehind)
      this.closed = Math.max(this.closed, gaps)
      return hasNew
    } catch {
      return false
    }
  }

  /** Fetches what the conversation lacks up to its `last_msg_id`, and attaches its newest message. */
  async syncMsgByUser<T extends Pick<Conversation, 'id' | 'last_msg_id' | 'msg'>>(conversation: T) {
    await this.syncMsg(conversation.id, Number(conversation.last_msg_id))
    await this.messages.attachLast([conversation])
    return conversation
  }

  /** Up to 20 messages, the newest first. */
  getListByMsgId(question: MessageQuestion) {
    return this.find(
      () => this.messages.getList(question),
      () => this.messages.askList(question),
    )
  }

  /**
   * Fetches what a conversation lacks, as far as the service can be asked. The message `msgId` is known to be there; a
   * phone that has all it knows of, and has missed no push, doesn't ask. False when the service didn't answer.
   */
  async syncMsg(userId: number, msgId = 0) {
    if (!this.db.isOpen) return true
    const isSure = msgId && !this.isBehind
    const last = isSure ? Math.max(msgId, await this.lastOf(userId)) : 0
    return this.messages.syncMsg(userId, last).then(
      () => true,
      () => false,
    )
  }

  /** Rejects when the service doesn't take it. The message comes back like any other, by push. */
  async sendMsg(message: OutgoingMessage) {
    const { user_id } = message
    const sending = $api.call(`${API_IM}/App/SendMsg/`, { data: JSON.stringify(message) })
    const [last] = await Promise.all([this.lastOf(user_id), sending])
    await this.users.mark(user_id, last, 'is_reply')
  }

  /** Rejects when the service doesn't hear of it: then the messages stay unread, like those that come meanwhile. */
  async readMsg(conversation: ReadConversation) {
    const im = useImStore()
    const { user_id } = conversation
    const [last] = await Promise.all([this.lastOf(user_id), im.readMsg(conversation)])
    await this.users.mark(user_id, last, 'read_status')
    await this.messages.read(user_id, last)
    eventBus.$emit('conversationRead', user_id, last)
    im.notify()
  }

  /** Everything counts as read, in the same way. */
  async readMsgAll() {
    const im = useImStore()
    const [last] = await Promise.all([this.users.lastMsgId(), im.clearMsg()])
    const { msg_id = 0, account_id, ...rest } = service.getIM()
    // Beside the mark of another account older messages of this one would stay unread.
    const isOwn = String(account_id) === String(this.account.id)
    await this.messages.readAll(isOwn ? Number(msg_id) : 0, last)
    await this.users.markAllRead(last)
    service.setIM({ ...rest, msg_id: last, account_id: this.account.id })
    im.notify()
  }

  /** Pins a conversation, or unpins it. */
  async setTop(userId: number, isTop: 0 | 1) {
    await $api.call(`${API_IM}/im/setTop/`, { user_id: userId, is_top: isTop })
    await this.users.updateTop(userId, isTop)
    eventBus.$emit('setTop', userId, isTop)
  }

  /** Whether this is the chat of an account. */
  isOf = ({ id, merchant_id }: Partial<AccountInfo>) =>
    String(id) === String(this.account.id) && String(merchant_id) === String(this.account.merchant_id)

  /**
   * Takes in what the service tells of the chats. Screens hear of a message once the phone has it. Answers the message
   * or the conversation that came, unless it is not for whoever is signed in by then.
   */
  async receive({ type, data }: ImPush): Promise<Partial<ChatMessage> | undefined> {
    const im = useImStore()
    const record = readJson<object | undefined>(data) ?? {}
    if (type === 'msg') return this.receiveMessage(record as ChatMessage)
    if (type === 'initiate_chat') return this.receiveChat(record as ServiceConversation)
    if (type === 'read_msg') {
      const receipt = record as ReadReceipt
      await this.messages.receiveRead(receipt)
      eventBus.$emit('receiveReadMsg', receipt)
      im.notify()
    } else if (type === 'notify') {
      if (im.isAdmin) im.setNotify(record as ImCounters)
      else im.notify()
    }
  }

  private async receiveMessage(pushed: ChatMessage) {
    if (!this.isOwn(pushed)) return
    const message = { ...pushed, id: Number(pushed.id), user_id: Number(pushed.user_id) }
    // Only the service's list knows to whom a colleague writes first.
    if (!isByCustomer(message) && this.db.isOpen && !(await this.getUser(message.user_id))) {
      this.fallBehind()
      await this.syncUserList()
    }
    await this.users.saveByMsg(message)
    await this.syncMsg(message.user_id, message.id)
    if (await this.tell(formatUserByMsg(message), message)) return message
  }

  /** A conversation that was opened from an order. */
  private async receiveChat(row: ServiceConversation) {
    if (!this.isOwn(row)) return
    const conversation = formatListUser(row)
    await this.syncUserList()
    // One that the phone has follows its messages, and the order's row may come without any.
    if (!(await this.getUser(row.id))) await this.users.save([conversation])
    useImStore().notify()
    await this.syncMsg(conversation.id, Number(conversation.last_msg_id))
    if (await this.tell(conversation)) return row
  }

  /** A notification can be older than the sign-in. */
  private isOwn({ merchant_id }: { merchant_id?: number }) {
    return !merchant_id || Number(merchant_id) === Number(this.account.merchant_id)
  }

  /** Tells of a conversation as the phone has it by now: a newer message may have overtaken this one. */
  private async tell(conversation: Conversation, message?: ChatMessage) {
    const known: Conversation = { ...conversation, ...(await this.getUser(conversation.id)), msg: message }
    await this.messages.attachLast([known])
    if (!this.isOf(service.getAccountInfo())) return false
    const news = message ?? known.msg
    if (news) eventBus.$emit('page_im_receive_im_msg', news)
    eventBus.$emit('page_message_receive_im_msg', known)
    return true
  }
}
