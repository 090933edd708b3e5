import { ref, shallowRef, watch } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { useMissed } from '@/composables/useMissed'
import type { ChatMessage } from '@/types/im'
import { getMsg } from '../data/msgCenter'

/** Those on show stay: a receipt may have marked them since the others were read. */
function join(known: ChatMessage[], found: ChatMessage[]) {
  const ids = new Set(known.map(({ id }) => id))
  const added = found.filter(({ id }) => !ids.has(id))
  return added.length ? [...known, ...added].sort((a, b) => a.id - b.id) : known
}

/**
 * The messages of one conversation: at once what the phone has, then what the service adds, and from then on what comes
 * by push. Another `userId` begins anew. `anchor` is a message that the conversation is known to have; without one the
 * service is asked in any case.
 */
export function useMessages(userId: () => number | string, anchor: () => number | string | undefined) {
  /** Oldest first. A record is replaced when it changes. */
  const msgList = shallowRef<ChatMessage[]>([])
  /** Nothing older follows. */
  const isEnded = ref(false)
  /** The phone and the service were asked: an empty list means that there are none. */
  const isAnswered = ref(false)
  /** The service didn't answer: the phone may lack some, or all. */
  const isFailed = ref(false)

  const current = () => Number(userId())
  /** Up to here the phone has told all. A pushed message can be on show before those that came ahead of it. */
  let newest = 0

  async function showNewer(id: number) {
    const im = await getMsg()
    const from = newest
    const { rows, isLast, isFailed } = await im.getListByMsgId({ userId: id, msgId: from, direction: 1 })
    if (id !== current() || isFailed) return !isFailed
    if (!from || !isLast) isEnded.value = isLast
    if (!rows.length) return true
    newest = Math.max(newest, rows[0]!.id)
    // More have come than one page holds: those between them and the list follow when the user scrolls up.
    const oldest = isLast ? 0 : rows.at(-1)!.id
    const known = msgList.value.filter((message) => message.id >= oldest)
    msgList.value = join(known, rows)
    return true
  }

  async function catchUp(msgId?: number) {
    const id = current()
    isFailed.value = false
    isAnswered.value &&= msgList.value.length > 0
    const im = await getMsg()
    const isSynced = await im.syncMsg(id, msgId)
    const isShown = await showNewer(id)
    if (id !== current()) return
    isAnswered.value = true
    isFailed.value = !isSynced || !isShown
  }

  /** Fetches what is new. */
  const load = () => catchUp()

  let isAsking = false

  /** Adds up to 20 older ones in front. */
  async function loadOlder() {
    const [first] = msgList.value
    if (!first || isAsking || isEnded.value) return
    isAsking = true
    let isOvertaken = false
    try {
      const im = await getMsg()
      const question = { userId: current(), msgId: first.id, direction: -1 } as const
      const { rows, isLast, isFailed } = await im.getListByMsgId(question)
      isOvertaken = first.id !== msgList.value[0]?.id
      if (isFailed || isOvertaken) return
      isEnded.value = isLast
      msgList.value = join(msgList.value, rows)
    } finally {
      isAsking = false
      // The list that has taken its place meanwhile has asked in vain.
      if (isOvertaken) void loadOlder()
    }
  }

  async function begin() {
    msgList.value = []
    newest = 0
    isEnded.value = isAnswered.value = isFailed.value = false
    await showNewer(current())
    await catchUp(Number(anchor()) || 0)
  }

  watch(current, begin, { immediate: true })
  useMissed(load)

  useBusEvent('page_im_receive_im_msg', (message) => {
    if (message.user_id !== current()) return
    msgList.value = join(msgList.value, [message])
    void showNewer(current())
  })
  useBusEvent('receiveReadMsg', ({ id }) => {
    const place = msgList.value.findIndex((message) => message.id === Number(id))
    // Most receipts are about other conversations.
    if (place < 0) return
    msgList.value = msgList.value.map((message, at) =>
      at === place ? { ...message, read_status: 1 } : message,
    )
  })

  return { msgList, isEnded, isAnswered, isFailed, load, loadOlder }
}
