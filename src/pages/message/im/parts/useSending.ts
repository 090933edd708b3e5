import { computed, shallowReactive, watch, type Ref } from 'vue'
import { isUnanswered } from '@/api'
import { getMsg } from '@/components/message/data/msgCenter'
import { IM_SOURCE_OWN } from '@/lib/const/im'
import { useImStore } from '@/store/modules/im'
import type { ChatMessage, OutgoingMessage } from '@/types/im'
import type { Failure } from '@/types/reply'
import { draftOf, without } from './drafts'

interface Messages {
  msgList: Ref<ChatMessage[]>
  load: () => Promise<void>
}

/** Where a conversation is on its platform: as its first message says, or else as far as the customer is known. */
export function addressOf(first: Partial<ChatMessage> | undefined, known: Partial<ChatMessage>) {
  const of = (
    field: 'channel_id' | 'user_source_id' | 'open_receive_id' | 'session_id' | 'order_source_id',
  ) => first?.[field] || known[field] || ''
  return {
    user_id: Number(known.user_id),
    channel_id: of('channel_id'),
    user_source_id: of('user_source_id'),
    open_receive_id: of('open_receive_id'),
    session_id: of('session_id'),
    order_source_id: of('order_source_id'),
  }
}

/** Sends what the staff write. */
export function useSending({ msgList, load }: Messages, customer: () => Partial<ChatMessage>) {
  const im = useImStore()

  const draft = draftOf(Number(customer().user_id))
  const { doubts } = draft

  const hasArrived = (text: string, last: number) =>
    msgList.value.some(
      (each) => each.id > last && Number(each.msg_source) === IM_SOURCE_OWN && each.msg_content === text,
    )

  /** What turns out to have arrived must not go out again. */
  function settle() {
    for (const [text, last] of doubts) {
      if (!hasArrived(text, last)) continue
      doubts.delete(text)
      draft.text.value = without(draft.text.value, text)
    }
  }
  watch(msgList, settle)

  /** What is on its way, with the newest message before it. */
  const sending = shallowReactive(new Map<OutgoingMessage, number>())
  /** Only as long as the list doesn't have it. */
  const underWay = computed(() =>
    [...sending]
      .filter(([{ msg_content = '' }, last]) => !hasArrived(msg_content, last))
      .map(([message]) => message),
  )

  async function post(message: OutgoingMessage) {
    const unsure = [...doubts]
    if (unsure.length) await load()
    for (const [words, before] of unsure)
      if (hasArrived(words, before)) message.msg_content = without(message.msg_content!, words)
    const text = message.msg_content
    if (!text) return
    const last = msgList.value.at(-1)?.id ?? 0
    sending.set(message, last)
    try {
      const chat = await getMsg()
      await chat.sendMsg(message)
      // The line holds: what isn't there by now was lost.
      for (const [words] of unsure) doubts.delete(words)
    } catch (error) {
      if (!isUnanswered(error)) throw error
      // Perhaps only the answer got lost. Without a word the login has ended, and nobody can be asked.
      if ((error as Failure).message) await load()
      if (hasArrived(text, last)) return
      doubts.set(text, last)
      throw error
    }
  }

  let former: Promise<unknown> = Promise.resolve()

  /** One message after the other, as they were written. Rejects when the service hasn't taken it. */
  function send(msg_content: string, msg_type: number) {
    const message: OutgoingMessage = {
      ...addressOf(msgList.value[0], customer()),
      msg_content,
      msg_type,
      msg_source: IM_SOURCE_OWN,
      read_status: 0,
      real_name: im.setting.account_nickname || '客服',
    }
    sending.set(message, Infinity)
    const sent = former.then(() => post(message))
    // Where no push comes it shows all the same, and the next one with the same words isn't taken for it.
    former = sent
      .then(load)
      .catch(() => {})
      .finally(() => sending.delete(message))
    return sent
  }

  return { send, underWay }
}
