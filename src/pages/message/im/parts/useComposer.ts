import { onScopeDispose } from 'vue'
import { IM_MSG_TYPE_IMAGE, IM_MSG_TYPE_TEXT, IM_MSG_TYPE_VOICE } from '@/lib/const/im'
import { draftOf, putBack } from './drafts'
import { sendAgain } from './sendAgain'

/** Rejects when the message wasn't sent. */
export type Send = (content: string, type: number) => Promise<unknown>

/** The text being written to a customer, and all that sends messages. `name` is the customer's name. */
export function useComposer(userId: number, send: Send, name: () => string | undefined = () => undefined) {
  const draft = draftOf(userId)
  const innerValue = draft.text
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  async function deliver(content: string, type: number) {
    if (!content) return
    if (type !== IM_MSG_TYPE_TEXT) return sendAgain(() => send(content, type), { to: name() })
    try {
      await sendAgain(() => send(content, type), { to: name(), isSeen: () => isOpen, text: content })
    } catch (left) {
      putBack(draft, content)
      throw left
    }
  }

  /** Empties the field at once, so that a second tap can't send the text again. */
  function doSendMsg() {
    const text = innerValue.value
    innerValue.value = ''
    return deliver(text, IM_MSG_TYPE_TEXT)
  }

  return {
    innerValue,
    doSendMsg,
    sendReply: (text: string) => deliver(text, IM_MSG_TYPE_TEXT),
    sendPicture: (url: string) => deliver(url, IM_MSG_TYPE_IMAGE),
    sendVoice: (url: string) => deliver(url, IM_MSG_TYPE_VOICE),
  }
}
