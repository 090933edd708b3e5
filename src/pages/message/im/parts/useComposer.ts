import { onScopeDispose, ref } from 'vue'
import { IM_MSG_TYPE_IMAGE, IM_MSG_TYPE_TEXT, IM_MSG_TYPE_VOICE } from '@/lib/const/im'
import { sendAgain } from './sendAgain'

/** Rejects when the message hasn't gone out. */
export type Send = (content: string, type: number) => Promise<unknown>

/** The text that is being written, and everything that goes out. */
export function useComposer(send: Send) {
  const innerValue = ref('')
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  /** A text that hasn't gone out comes back into its field. */
  function putBack(text: string) {
    if (isOpen) innerValue.value = [text, innerValue.value].filter(Boolean).join('\n')
    return isOpen
  }

  async function deliver(content: string, type: number) {
    if (!content) return
    await sendAgain(
      () => send(content, type),
      () => type === IM_MSG_TYPE_TEXT && putBack(content),
    )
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
