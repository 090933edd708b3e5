/*
 * The states of a message:
 *
 * | state | kept in | shown |
 * |---|---|---|
 * | waits for those before it | `sending`, with Infinity | below the list |
 * | on its way | `sending`, with the newest id before it | below the list, until the list contains it |
 * | accepted | `sending`, until the list has been loaded again | likewise |
 * | refused, or never sent | nowhere: `send` rejects | back in the field |
 * | unanswered, and not in the list | `doubts`: `send` rejects | back in the field |
 *
 * A doubt ends when the message turns up in the list after all, which takes it out of the field, or when a later one is
 * accepted: then it was lost. Where no field is on show, and for pictures and voices, `sendAgain` asks the user.
 */
import { computed, shallowReactive, watch, type Ref } from 'vue'
import { isUnanswered } from '@/api'
import { getMsg } from '@/components/message/data/msgCenter'
import { followed } from '@/composables/listChanges'
import { IM_SOURCE_OWN } from '@/lib/const/im'
import { useImStore } from '@/store/modules/im'
import type { ChatMessage, OutgoingMessage } from '@/types/im'
import type { Failure } from '@/types/reply'
import { service } from '@/utils/service'
import { draftOf, without } from './drafts'

interface Messages {
  msgList: Ref<ChatMessage[]>
  isAnswered: Ref<boolean>
  isFailed: Ref<boolean>
  load: () => Promise<void>
}

/** The ids of a conversation on its platform: from its first message, or else from the customer's data. */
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

/** Sends the staff's messages, in order and never twice. */
export function useSending(
  { msgList, isAnswered, isFailed, load }: Messages,
  customer: () => Partial<ChatMessage>,
) {
  const im = useImStore()
  const account = () => String(service.getAccountInfo().id)
  const writer = account()

  const draft = draftOf(Number(customer().user_id))
  const { doubts } = draft

  const hasArrived = (text: string, last: number) =>
    msgList.value.some(
      (each) => each.id > last && Number(each.msg_source) === IM_SOURCE_OWN && each.msg_content === text,
    )

  /** Removes texts from the field that have arrived after all, so that they aren't sent again. */
  function settle() {
    for (const [text, last] of doubts) {
      if (!hasArrived(text, last)) continue
      doubts.delete(text)
      draft.text.value = without(draft.text.value, text)
    }
  }
  watch(msgList, settle)

  /** The messages being sent, each with the id of the newest message before it: it can only arrive behind that one. */
  const sending = shallowReactive(new Map<OutgoingMessage, number>())
  /** The messages being sent that the list doesn't contain yet. */
  const underWay = computed(() =>
    [...sending]
      .filter(([{ msg_content = '' }, last]) => !hasArrived(msg_content, last))
      .map(([message]) => message),
  )

  /**
   * Before the messages have loaded, the ids of the conversation can be missing, and an old message with the same text
   * could be mistaken for a new one.
   */
  const isLoaded = () => msgList.value.length > 0 || (isAnswered.value && !isFailed.value)

  async function post(message: OutgoingMessage) {
    const unsure = [...doubts]
    if (unsure.length || !isLoaded()) await load()
    // After a logout the message waits for the account that wrote it, and nobody else hears of it.
    if (account() !== writer) throw {} satisfies Failure
    if (!isLoaded()) throw { message: '网络开小差' } satisfies Failure
    if (!message.user_source_id) Object.assign(message, addressOf(msgList.value[0], customer()))
    for (const [words, before] of unsure)
      if (hasArrived(words, before)) message.msg_content = without(message.msg_content!, words)
    const text = message.msg_content
    if (!text) return
    const last = msgList.value.at(-1)?.id ?? 0
    sending.set(message, last)
    try {
      const chat = await getMsg()
      await chat.sendMsg(message)
      // The connection works again, so earlier texts that haven't arrived by now were lost.
      for (const [words] of unsure) doubts.delete(words)
    } catch (error) {
      if (!isUnanswered(error)) throw error
      // Perhaps only the answer was lost, so the list is checked. An error without a message means that the
      // login has ended: then nothing can be loaded.
      if ((error as Failure).message) await load()
      if (hasArrived(text, last)) return
      doubts.set(text, last)
      throw error
    }
  }

  let former: Promise<unknown> = Promise.resolve()

  /**
   * Sends one message after the other, in the order in which they were written. Rejects when the service
   * hasn't accepted the message.
   */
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
    const sent = former.then(() => followed(() => post(message), true))
    // Loads the list in case no push comes. Otherwise the message wouldn't show, and a later message with the same
    // text would be mistaken for this one.
    former = sent
      .then(load)
      .catch(() => {})
      .finally(() => sending.delete(message))
    return sent
  }

  return { send, underWay }
}
