import { computed, onActivated, ref } from 'vue'
import { $api, showFailure } from '@/api'
import { useBusEvent } from '@/composables/useBusEvent'
import { usePagedList } from '@/composables/usePagedList'
import { API_IM } from '@/config/settings'
import { IM_CHANNEL_SYSTEM } from '@/lib/const/im'
import type { ChatMessage, Conversation } from '@/types/im'
import { getTime } from '@/utils/date'
import { underMask } from '@/utils/toast'
import { getMsg } from '../data/msgCenter'
import type { ConversationFilter } from '../data/UserModel'
import { useMissed } from '../useMissed'

/** Whoever wrote in the last two days may have written again. */
const RECENT_SECONDS = 172_800
const RECENT_COUNT = 1000

function withoutRepeats(rows: Conversation[]) {
  const known = new Set<number>()
  return rows.filter(({ id }) => !known.has(id) && known.add(id))
}

const isRecent = ({ send_time = '' }: Conversation) =>
  Date.now() / 1000 - (getTime(String(send_time)) ?? 0) <= RECENT_SECONDS

/**
 * A list of conversations: at once what the phone has, then what the service adds, and from then on what comes by push.
 * `filter` is asked anew each time.
 */
export function useConversations(filter: () => ConversationFilter) {
  const list = usePagedList(
    async (page: number) => {
      const im = await getMsg()
      return im.getUserList(filter(), page)
    },
    { join: (known, added) => withoutRepeats([...known, ...added]) },
  )
  const { rows } = list

  /** A phone that has no conversations yet doesn't say that there are none. */
  const isFirstSync = ref(false)
  const isEmpty = computed(() => list.isEmpty.value && !isFirstSync.value)

  const rowOf = (id: number) => rows.value.find((row) => row.id === id)

  /** What the card shows follows the newest message. */
  function show(row: Conversation | undefined, msg?: ChatMessage) {
    if (!row || !msg) return
    const { id: last_msg_id, msg_type, msg_content: last_msg_content, send_time } = msg
    Object.assign(row, { msg, last_msg_id, msg_type, last_msg_content, send_time })
  }

  async function fetchMessages(id: number, last_msg_id: number) {
    const im = await getMsg()
    const { msg } = await im.syncMsgByUser<Pick<Conversation, 'id' | 'last_msg_id' | 'msg'>>({
      id,
      last_msg_id,
    })
    show(rowOf(id), msg)
  }

  /** Fetches the newest messages that the phone lacks. */
  async function complete() {
    for (const { id, last_msg_id, msg } of rows.value) {
      if (!msg && last_msg_id) void fetchMessages(id, last_msg_id)
    }
    const recent = rows.value.filter(isRecent).slice(0, RECENT_COUNT)
    if (!recent.length) return
    const user_ids = recent.map(({ id }) => id).join()
    const ask = $api.call<{ user_id: number; last_msg_id: number }[]>(`${API_IM}/App/GetsUserLastMsg/`, {
      user_ids,
    })
    const { data } = await ask.catch(() => ({ data: [] }))
    for (const { user_id, last_msg_id } of data ?? []) {
      const row = rowOf(Number(user_id))
      if (row?.msg && row.msg.id < last_msg_id) void fetchMessages(row.id, last_msg_id)
    }
  }

  async function catchUp() {
    const im = await getMsg()
    const sync = () => im.syncUserList()
    isFirstSync.value = list.isEmpty.value
    try {
      if (await (isFirstSync.value ? underMask(sync) : sync())) await list.renew()
    } finally {
      isFirstSync.value = false
    }
    await complete()
  }

  /** Begins the list anew, perhaps with another filter. */
  async function restart() {
    await list.restart()
    await catchUp()
  }

  async function next() {
    if (await list.next()) await complete()
  }

  useMissed(() => void catchUp())

  useBusEvent('page_message_receive_im_msg', (conversation) => {
    const { id, msg } = conversation
    const row = rowOf(id)
    if (row) return show(row, msg)
    const isSystem = conversation.channel_tag === IM_CHANNEL_SYSTEM
    if (isSystem !== (filter().msgType === 'system')) return
    const behindPinned = rows.value.findIndex(({ is_top }) => !(Number(is_top) > 0))
    rows.value.splice(behindPinned < 0 ? rows.value.length : behindPinned, 0, conversation)
  })
  useBusEvent('receiveReadMsg', ({ id }) => {
    for (const { msg } of rows.value) if (msg?.id === Number(id)) msg.read_status = 1
  })
  useBusEvent('setTop', () => void list.renew())

  const markRead = (row?: Conversation) => row?.msg && (row.msg.read_status = 1)

  let opened: number | undefined
  // What came while the chat was open has been read in it.
  onActivated(() => opened && markRead(rowOf(opened)))

  /** The staff look at a conversation. Its dot goes once the service knows. */
  function read({ id, shop_id, channel_id, msg }: Conversation) {
    opened = id
    const ask = async () => {
      const im = await getMsg()
      await im.readMsg({ user_id: id, shop_id, channel_id, user_source_id: msg?.user_source_id })
      markRead(rowOf(id))
    }
    ask().catch(() => {})
  }

  /** All messages count as read; a refusal is toasted. */
  const readAll = () =>
    underMask(async () => {
      const im = await getMsg()
      await im.readMsgAll()
      for (const row of rows.value) markRead(row)
      await list.renew()
    }).catch(showFailure)

  return { rows, isEmpty, isEnded: list.isEnded, restart, next, read, readAll }
}
