import { ref, shallowRef, watch } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { useMissed } from '@/composables/useMissed'
import type { ChatMessage } from '@/types/im'
import { getMsg } from '../data/msgCenter'

/** A message in both lists keeps its known record, which a read receipt may have marked as read meanwhile. */
function join(known: ChatMessage[], found: ChatMessage[]) {
  const ids = new Set(known.map(({ id }) => id))
  const added = found.filter(({ id }) => !ids.has(id))
  return added.length ? [...known, ...added].sort((a, b) => a.id - b.id) : known
}

/**
 * The messages of one conversation: at once those that the phone keeps, then what the service adds, and later
 * what comes by push. With another `userId` the list starts over. `anchor` is the id of the newest message that the
 * caller knows of: if the phone has stored all up to that one, the service isn't asked at the start.
 */
export function useMessages(userId: () => number | string, anchor: () => number | string | undefined) {
  /** Oldest first. A message that changes gets a new record: only then is it drawn again. */
  const msgList = shallowRef<ChatMessage[]>([])
  /** There are no messages older than those in the list. */
  const isEnded = ref(false)
  /** The phone and the service were both asked, so an empty list means that there are no messages. */
  const isAnswered = ref(false)
  /** The service didn't answer, so messages may be missing from the list. */
  const isFailed = ref(false)

  const current = () => Number(userId())
  /**
   * Id of the newest message that `showNewer` has read; its next call reads from there. Messages shown straight from
   * a push don't count, because earlier ones may still be missing.
   */
  let newest = 0

  async function showNewer(id: number): Promise<boolean> {
    const im = await getMsg()
    const from = newest
    const { rows, isLast, isFailed } = await im.getListByMsgId({ userId: id, msgId: from, direction: 1 })
    if (id !== current() || isFailed) return !isFailed
    // Another call has read further meanwhile: between these rows and the newer ones some may be missing.
    if (from !== newest) return showNewer(id)
    if (!from || !isLast) isEnded.value = isLast
    if (!rows.length) return true
    newest = Math.max(newest, rows[0]!.id)
    // If there are more new messages than came with this request, the older rows leave the list, so that it has no
    // gap. They load again when the user scrolls up.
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

  /** Fetches new messages. */
  const load = () => catchUp()

  let isAsking = false

  /** Adds up to 20 older messages in front. */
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
      // The list has started over meanwhile. Its request for older messages was skipped because of this one.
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
    const [first] = msgList.value
    // One from before the list comes with the older ones: alone it would leave a gap.
    if (!first || isEnded.value || message.id > first.id) msgList.value = join(msgList.value, [message])
    void showNewer(current())
  })
  useBusEvent('receiveReadMsg', ({ id }) => {
    const place = msgList.value.findIndex((message) => message.id === Number(id))
    // Most read receipts are about messages of other conversations.
    if (place < 0) return
    msgList.value = msgList.value.map((message, at) =>
      at === place ? { ...message, read_status: 1 } : message,
    )
  })

  return { msgList, isEnded, isAnswered, isFailed, load, loadOlder }
}
