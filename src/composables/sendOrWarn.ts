import { isUnanswered } from '@/api'
import type { Failure } from '@/types/reply'
import { warnOfUnanswered } from '@/utils/dialog'
import { $toast } from '@/utils/toast'

/**
 * Sends a request that must not be sent twice. If no reply comes, it may have worked all the same: the user
 * is told `where` to check before trying again, and `look` opens that place.
 */
export async function sendOrWarn<T>(send: () => Promise<T>, where: string, look?: () => unknown) {
  try {
    return await send()
  } catch (error) {
    // A cancelled call has no message, and needs no warning.
    if (!isUnanswered(error) || !(error as Failure).message) throw error
    $toast.close()
    await warnOfUnanswered(where, look)
    throw 'close'
  }
}
