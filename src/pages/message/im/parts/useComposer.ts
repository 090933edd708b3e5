import { onScopeDispose } from 'vue'
import { IM_MSG_TYPE_IMAGE, IM_MSG_TYPE_TEXT, IM_MSG_TYPE_VOICE } from '@/lib/const/im'
import { draftOf, putBack } from './drafts'
import { sendAgain } from './sendAgain'

/** Rejects when the message hasn't gone out. */
export type Send = (content: string, type: number) => Promise<unknown>

/** The text that is being written to a customer, and everything that goes out. `name` is the customer's. */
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

  /** The text can't go out twice: it leaves the field at once. */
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
