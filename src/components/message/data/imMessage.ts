import { $api, isUnanswered } from '@/api'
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
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { eventBus } from '@/utils/eventBus'
import { readJson } from '@/utils/json'
import { service } from '@/utils/service'
import { ChatDatabase } from './ChatDatabase'
import { formatListUser, formatUserByMsg, isByCustomer } from './formatUser'
import { MsgModel, type MessageQuestion } from './MsgModel'
import { UserModel, type ConversationFilter } from './UserModel'

/** The chats of one account: what the phone has stored, and what the service adds. */
export class ImMessage {
  private readonly db: ChatDatabase
  private readonly users: UserModel
  private readonly messages: MsgModel
  /**
   * `gaps` counts how often pushes may have been missed; `closed` is the last gap after which the list was
   * fetched again.
   */
  private gaps = 1
  private closed = 0

  constructor(readonly account: Partial<AccountInfo>) {
    this.db = new ChatDatabase(account)
    this.users = new UserModel(this.db)
    this.messages = new MsgModel(this.db, this.users)
  }

  open = () => this.db.open()
  end = () => this.db.end()

  /** Call this when pushes may have been missed, for example because the app was asleep. */
  fallBehind() {
    this.gaps++
    // A running sync may answer without the missed messages, so the next call must ask again.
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

  /**
   * Reads from the phone's database with `stored`; without a database, or if that fails, asks the service
   * with `served`.
   */
  private async find<T>(stored: () => Promise<T | undefined>, served: () => Promise<T>) {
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

  /**
   * Saves what is new in the service's list of conversations. Resolves to whether there was anything;
   * offline, to false.
   */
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

  /** Fetches missing messages up to `last_msg_id`, and adds the newest message to the conversation. */
  async syncMsgByUser<T extends Pick<Conversation, 'id' | 'last_msg_id' | 'msg'>>(conversation: T) {
    await this.syncMsg(conversation.id, Number(conversation.last_msg_id))
    await this.messages.attachLast([conversation])
    return conversation
  }

  /** Up to 20 messages, the newest first. In a chat that isn't the account's any more, the service decides. */
  getListByMsgId(question: MessageQuestion) {
    return this.find(
      async () => (await this.getUser(question.userId)) && this.messages.getList(question),
      () => this.messages.askList(question),
    )
  }

  /**
   * Fetches the messages of a conversation that the phone lacks. `msgId` is the newest message that the caller knows
   * of. If the phone has stored it, and no push was missed, nothing is lacking and the service isn't asked. Resolves
   * to false when the service doesn't answer.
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

  /** Rejects when the service refuses the message. Once accepted, the message comes back by push like any other. */
  async sendMsg(message: OutgoingMessage) {
    const { user_id } = message
    const sending = $api.call(`${API_IM}/App/SendMsg/`, { data: JSON.stringify(message) })
    const [last] = await Promise.all([this.lastOf(user_id), sending])
    await this.users.mark(user_id, last, 'is_reply')
  }

  /**
   * Whether the service has refused a conversation because the staff of another shop answer it now. Only this phone
   * still has it.
   */
  private async isGone(user_ids: number, { errno }: Failure) {
    if (errno === undefined) return false
    const { data } = await $api.call<object[]>(`${API_IM}/App/GetsUserLastMsg/`, { user_ids })
    return !listOf(data).length
  }

  /**
   * Marks a conversation as read. Rejects when the service can't be told: then its messages stay unread.
   * Messages that come meanwhile stay unread too. One that is gone can only be marked here, or it would stay unread
   * for ever.
   */
  async readMsg(conversation: ReadConversation) {
    const im = useImStore()
    const { user_id } = conversation
    const reading = im.readMsg(conversation).catch(async (error: Failure) => {
      if (!(await this.isGone(user_id, error))) throw error
    })
    const [last] = await Promise.all([this.lastOf(user_id), reading])
    await this.users.mark(user_id, last, 'read_status')
    await this.messages.read(user_id, last)
    eventBus.$emit('conversationRead', user_id, last)
    im.notify()
  }

  /** Marks all conversations as read, in the same way as `readMsg`. */
  async readMsgAll() {
    const im = useImStore()
    const [last] = await Promise.all([this.users.lastMsgId(), im.clearMsg()])
    const { msg_id = 0, account_id, ...rest } = service.getIM()
    // The stored id may belong to another account. Starting from it would leave older messages of this account unread.
    const isOwn = String(account_id) === String(this.account.id)
    await this.messages.readAll(isOwn ? Number(msg_id) : 0, last)
    await this.users.markAllRead(last)
    service.setIM({ ...rest, msg_id: last, account_id: this.account.id })
    im.notify()
  }

  /** Pins a conversation, or unpins it. */
  async setTop(userId: number, isTop: 0 | 1) {
    try {
      await $api.call(`${API_IM}/im/setTop/`, { user_id: userId, is_top: isTop })
      await this.users.updateTop(userId, isTop)
    } catch (error) {
      if (!isUnanswered(error)) throw error
      // The service may have done it all the same: its list tells.
      this.fallBehind()
      await this.syncUserList()
      if ((await this.getUser(userId))?.is_top !== isTop) throw error
    }
    eventBus.$emit('setTop', userId, isTop)
  }

  /** Whether these are the chats of the given account. */
  isOf = ({ id, merchant_id }: Partial<AccountInfo>) =>
    String(id) === String(this.account.id) && String(merchant_id) === String(this.account.merchant_id)

  /**
   * Handles a chat push. Screens are told about a message only when the phone has stored it. Resolves to the
   * message or conversation that came, or to nothing if it isn't for the account that is signed in by then.
   */
  async receive({ type, data }: ImPush): Promise<Partial<ChatMessage> | undefined> {
    const im = useImStore()
    const record = readJson<object | undefined>(data) ?? {}
    if (type === 'msg') return this.receiveMessage(record as ChatMessage)
    if (type === 'initiate_chat') return this.receiveChat(record as ServiceConversation)
    if (type === 'read_msg') {
      const receipt = record as ReadReceipt
      await this.messages.receiveRead(receipt)
      // Receipts also tell what the staff have read on another phone.
      await this.users.mark(receipt.user_id, receipt.id, 'read_status')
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
    // A colleague may have written first to a new customer, whom only the service's list knows.
    if (!isByCustomer(message) && this.db.isOpen && !(await this.getUser(message.user_id))) {
      this.fallBehind()
      await this.syncUserList()
    }
    await this.users.saveByMsg(message)
    await this.syncMsg(message.user_id, message.id)
    if (await this.tell(formatUserByMsg(message), message)) return message
  }

  /** Handles the push for a conversation that was opened from an order. */
  private async receiveChat(row: ServiceConversation) {
    if (!this.isOwn(row)) return
    const conversation = formatListUser(row)
    await this.syncUserList()
    // A known conversation is kept up to date by its messages, and this row may come without any.
    if (!(await this.getUser(row.id))) await this.users.save([conversation], { isListed: true })
    useImStore().notify()
    await this.syncMsg(conversation.id, Number(conversation.last_msg_id))
    if (await this.tell(conversation)) return row
  }

  /** Whether a push is for this merchant: it may have been sent while another one was signed in. */
  private isOwn({ merchant_id }: { merchant_id?: number }) {
    return !merchant_id || Number(merchant_id) === Number(this.account.merchant_id)
  }

  /**
   * Tells the screens about a conversation as the phone has it now, because a newer message may have come meanwhile.
   */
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
