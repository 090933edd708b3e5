import { isUnanswered } from '@/api'
import { useSubmit } from '@/composables/useSubmit'
import type { Failure } from '@/types/reply'
import { warnOfUnanswered } from '@/utils/dialog'
import { $toast } from '@/utils/toast'

/** For all pages that start one: opened anew, a page would send once more what is still on its way. */
export const taskSubmit = useSubmit()

/**
 * Sends what the service runs as a task. Without an answer that may have begun all the same: the user is told where to
 * look before it is sent again.
 */
export async function startTask(send: () => Promise<unknown>) {
  try {
    await send()
  } catch (error) {
    // A call that was cancelled has no message.
    if (!isUnanswered(error) || !(error as Failure).message) throw error
    $toast.close()
    await warnOfUnanswered('任务中心')
    throw 'close'
  }
}
