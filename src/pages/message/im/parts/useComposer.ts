import { onScopeDispose, ref } from 'vue'
import { showFailure } from '@/api'
import { IM_MSG_TYPE_IMAGE, IM_MSG_TYPE_TEXT, IM_MSG_TYPE_VOICE } from '@/lib/const/im'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'

/** Rejects when the message hasn't gone out. */
export type Send = (content: string, type: number) => Promise<unknown>

/** The text that is being written, and everything that goes out. */
export function useComposer(send: Send) {
  const innerValue = ref('')
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  /** What hasn't gone out can be sent again: a text from the field, all else by itself. */
  async function deliver(content: string, type: number) {
    if (!content) return
    try {
      await send(content, type)
    } catch (error) {
      showFailure(error)
      // The login has ended.
      if (!(error as Failure).message) return
      if (type === IM_MSG_TYPE_TEXT && isOpen) {
        innerValue.value = [content, innerValue.value].filter(Boolean).join('\n')
        return
      }
      await $confirmNew({ title: '消息没有发出去', confirmBtnText: '重新发送' })
      await deliver(content, type)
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
