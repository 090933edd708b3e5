import { isUnanswered } from '@/api'
import type { Failure } from '@/types/reply'
import { warnOfUnanswered } from '@/utils/dialog'
import { $loading, $toast } from '@/utils/toast'

/**
 * Sends what must not be done twice. Without an answer it may be done all the same: the user is told `where` to look
 * before it is sent again, and `look` leads there.
 */
export async function sendOrWarn<T>(send: () => Promise<T>, where: string, look?: () => unknown) {
  try {
    return await send()
  } catch (error) {
    // A call that was cancelled has no message.
    if (!isUnanswered(error) || !(error as Failure).message) throw error
    $toast.close()
    // A mask of the caller would lie over the question.
    $loading.close()
    await warnOfUnanswered(where, look)
    throw 'close'
  }
}
