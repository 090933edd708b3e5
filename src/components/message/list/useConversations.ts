import { computed, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { useBusEvent } from '@/composables/useBusEvent'
import { useMissed } from '@/composables/useMissed'
import { joinNew, usePagedList } from '@/composables/usePagedList'
import { API_IM } from '@/config/settings'
import { IM_CHANNEL_SYSTEM } from '@/lib/const/im'
import { useImStore } from '@/store/modules/im'
import type { ChatMessage, Conversation } from '@/types/im'
import { listOf } from '@/utils/data'
import { getTime } from '@/utils/date'
import { $confirmNew } from '@/utils/dialog'
import { onThisPage } from '@/utils/layers'
import { afterPaint, showsAfter } from '@/utils/timing'
import { underMask } from '@/utils/toast'
import { isByCustomer } from '../data/formatUser'
import { getMsg } from '../data/msgCenter'
import type { ConversationFilter } from '../data/UserModel'

/** For conversations with a message in the last two days, the service is asked whether they have a newer one. */
const RECENT_SECONDS = 172_800
const RECENT_COUNT = 1000

const isRecent = ({ send_time = '' }: Conversation) =>
  Date.now() / 1000 - (getTime(String(send_time)) ?? 0) <= RECENT_SECONDS

const isSystem = ({ channel_tag }: Conversation) => channel_tag === IM_CHANNEL_SYSTEM
const isPinned = ({ is_top }: Conversation) => Number(is_top) > 0

/** The route of the page that shows a conversation, with its input. */
function pageOf(row: Conversation) {
  const { msg = {} as Partial<ChatMessage>, last_msg_id } = row
  const query = {
    user_id: row.id,
    msg_id: msg.id ?? last_msg_id,
    name: row.name || row.real_name || '',
    channel_tag: row.channel_tag,
    channel_name: row.channel_name || msg.channel_name,
    tail_num: row.tail_num || msg.tail_num,
  }
  if (isSystem(row)) return pageInput('messageSystemDetail', query)
  const { gender = 0, is_top = 0 } = row
  return pageInput('messageIm', { ...query, gender, is_top, order_id: msg.order_id })
}

/**
 * A list of conversations: at once what the phone has, then what the service adds, and later what comes by
 * push. `filter` is called again whenever more rows are loaded.
 */
export function useConversations(filter: () => ConversationFilter) {
  const router = useRouter()
  const list = usePagedList(
    async (page: number) => {
      const im = await getMsg()
      return im.getUserList(filter(), page)
    },
    { join: joinNew },
  )
  const { rows } = list
  /** Whether the list is on show: it also loads behind a chat, which it mustn't cover. */
  const isHere = onThisPage()

  /** The phone may lack conversations: then an empty list doesn't say "no messages". */
  const isBehind = ref(false)
  const isSyncing = ref(false)
  const isEmpty = computed(() => list.isEmpty.value && !isBehind.value)
  const isFailed = computed(
    () => list.isFailed.value || (list.isEmpty.value && isBehind.value && !isSyncing.value),
  )

  const rowOf = (id: number) => rows.value.find((row) => row.id === id)

  /** Updates a conversation's card with its newest message. */
  function show(row: Conversation | undefined, msg?: ChatMessage) {
    if (!row || !msg || msg.id < Number(row.msg?.id)) return
    const { id: last_msg_id, msg_type, msg_content: last_msg_content, send_time } = msg
    const read_status = isByCustomer(msg) ? msg.read_status : 1
    Object.assign(row, { msg, last_msg_id, msg_type, last_msg_content, send_time, read_status })
  }

  async function fetchMessages(id: number, last_msg_id: number) {
    const im = await getMsg()
    const { msg } = await im.syncMsgByUser<Pick<Conversation, 'id' | 'last_msg_id' | 'msg'>>({
      id,
      last_msg_id,
    })
    show(rowOf(id), msg)
  }

  /** Fetches the newest message of each of these conversations, if the phone lacks it. */
  async function complete(shown: Conversation[]) {
    for (const { id, last_msg_id, msg } of shown) {
      if (!msg && last_msg_id) void fetchMessages(id, last_msg_id)
    }
    const recent = shown.filter(isRecent).slice(0, RECENT_COUNT)
    if (!recent.length) return
    const user_ids = recent.map(({ id }) => id).join()
    const ask = $api.call<{ user_id: number; last_msg_id: number }[]>(`${API_IM}/App/GetsUserLastMsg/`, {
      user_ids,
    })
    const { data } = await ask.catch(() => ({ data: [] }))
    for (const { user_id, last_msg_id } of listOf(data)) {
      const row = rowOf(Number(user_id))
      if (row && Number(row.last_msg_id) < last_msg_id) void fetchMessages(row.id, last_msg_id)
    }
  }

  /** Fetches the conversations that the phone lacks from the service. */
  async function catchUp() {
    const im = await getMsg()
    if (!im.isStored) return
    isBehind.value = im.isBehind
    isSyncing.value = true
    const sync = () => im.syncUserList()
    const isBlank = isHere() && isBehind.value && !rows.value.length
    const hasNew = await (isBlank ? underMask(sync) : sync())
    if (hasNew) await list.renew()
    isSyncing.value = false
    isBehind.value = im.isBehind
    await complete(rows.value)
  }

  /** Starts the list over, perhaps with another filter. */
  async function restart() {
    const shown = list.restart()
    showsAfter(shown)
    await shown
    if (rows.value.length) await afterPaint()
    await catchUp()
  }

  async function renew() {
    const im = await getMsg()
    await (im.isStored ? catchUp() : list.renew())
  }
  useMissed(() => void renew())

  /** Loads the list and the counters from the service. */
  function reload() {
    useImStore().notify()
    return underMask(renew)
  }

  /**
   * A conversation on show may no longer match the filter, such as "未读". In the database the ones after it then
   * move up, and loading more rows would skip some: so the list is renewed first.
   */
  let isMoved = false
  const noteMove = () => (isMoved ||= filter().flag !== 'all')

  async function next() {
    if (isMoved) await list.renew()
    isMoved = false
    const page = await list.next()
    const im = await getMsg()
    // Not awaited: the new rows are shown before the newest messages of these conversations have come.
    if (page && im.isStored) void complete(page.rows)
  }

  useBusEvent('page_message_receive_im_msg', (conversation) => {
    const row = rowOf(conversation.id)
    noteMove()
    if (row) return show(row, conversation.msg)
    if (isSystem(conversation) !== (filter().msgType === 'system')) return
    const behindPinned = rows.value.findIndex((other) => !isPinned(other))
    rows.value.splice(behindPinned < 0 ? rows.value.length : behindPinned, 0, conversation)
    list.isEmpty.value = false
  })
  useBusEvent('setTop', () => void list.renew())
  // The conversation may have been read on another page or phone. If it has a message after `last`, it stays unread.
  function showRead(id: number, last: number) {
    const row = rowOf(id)
    noteMove()
    if (!row || (last && Number(row.last_msg_id) > last)) return
    row.read_status = 1
    if (isByCustomer(row.msg)) row.msg!.read_status = 1
  }
  useBusEvent('conversationRead', showRead)
  // A receipt that names no message tells nothing.
  useBusEvent('receiveReadMsg', ({ user_id, id }) => Number(id) && showRead(Number(user_id), Number(id)))

  async function read({ id, msg }: Conversation) {
    const im = await getMsg()
    await im.readMsg({ ...msg, user_id: id })
  }

  /** Opens the chat, or the notices. The conversation's dot goes when the service has marked it as read. */
  function open(row: Conversation) {
    read(row).catch(() => {})
    void router.push(pageOf(row))
  }

  /** Asks the user, then marks all messages as read. A refusal of the service is toasted. */
  async function readAll() {
    await $confirmNew({ title: '将所有消息标记为已读?' })
    const ask = async () => {
      const im = await getMsg()
      await im.readMsgAll()
      await list.renew()
    }
    await underMask(ask).catch(showFailure)
  }

  return { rows, isEmpty, isFailed, isEnded: list.isEnded, restart, reload, next, open, readAll }
}
