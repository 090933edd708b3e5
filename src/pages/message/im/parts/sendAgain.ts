import { showFailure } from '@/api'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'

/** When something hasn't gone out, the user can have it sent again, unless `keep` has put it back where it was written. */
export async function sendAgain<T>(send: () => Promise<T>, keep = () => false): Promise<T> {
  try {
    return await send()
  } catch (error) {
    showFailure(error)
    // Without a word the login has ended.
    if (!(error as Failure).message || keep()) throw 'close'
    await $confirmNew({ title: '消息没有发出去', confirmBtnText: '重新发送' })
    return sendAgain(send, keep)
  }
}
