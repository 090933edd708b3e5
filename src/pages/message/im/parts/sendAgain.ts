import { showFailure } from '@/api'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'

/** For what nobody can write anew: when it fails, the user can have it sent again. */
export async function sendAgain<T>(send: () => Promise<T>): Promise<T> {
  try {
    return await send()
  } catch (error) {
    showFailure(error)
    // The login has ended.
    if (!(error as Failure).message) throw error
    await $confirmNew({ title: '消息没有发出去', confirmBtnText: '重新发送' })
    return sendAgain(send)
  }
}
