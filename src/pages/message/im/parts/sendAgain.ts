import { h } from 'vue'
import { showFailure } from '@/api'
import EmojiText from '@/components/message/EmojiText.vue'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'

interface What {
  /** The customer's name: by then another chat may be on show. */
  to?: string
  text?: string
  /** The user sees by himself that it hasn't gone out. */
  isSeen?: () => boolean
}

/** When something hasn't gone out, the user can have it sent again, wherever he is by then. */
export async function sendAgain<T>(send: () => Promise<T>, what: What = {}): Promise<T> {
  try {
    return await send()
  } catch (error) {
    showFailure(error)
    // Without a word the login has ended.
    if (!(error as Failure).message || what.isSeen?.()) throw 'close'
    await $confirmNew({
      title: what.to ? `发给${what.to}的消息没有发出去` : '消息没有发出去',
      body: what.text ? () => h('p', h(EmojiText, { text: what.text })) : undefined,
      confirmBtnText: '重新发送',
      stays: true,
    })
    return sendAgain(send, what)
  }
}
