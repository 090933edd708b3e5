import { h } from 'vue'
import { showFailure } from '@/api'
import EmojiText from '@/components/message/EmojiText.vue'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'

interface What {
  /** The customer's name, because another chat may be open by then. */
  to?: string
  text?: string
  /** Whether the user can see for himself that the message wasn't sent: then no question is asked. */
  isSeen?: () => boolean
}

/** Sends something. If that fails, the user is asked on any page whether to send it again. */
export async function sendAgain<T>(send: () => Promise<T>, what: What = {}): Promise<T> {
  try {
    return await send()
  } catch (error) {
    showFailure(error)
    // An error without a message means that the login has ended.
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
