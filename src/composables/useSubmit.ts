import { ref } from 'vue'
import { showFailure } from '@/api'
import type { Failure } from '@/types/reply'
import { onThisPage } from '@/utils/layers'
import { nameFailure } from '@/utils/nameFailure'
import { $toast, ownMask, underMask } from '@/utils/toast'
import { followed } from './listChanges'

/** How the page on show ends (`usePageEnd`). */
export const pageEnd: {
  /** Asks its last question, or waits for the next page. */
  running?: () => unknown
  /** Couldn't open the next page. */
  failed?: () => unknown
  /** Whether the page on show ends because its request has been answered. */
  isSent?: boolean
} = {}

/**
 * For a button that sends something: further taps do nothing until the request is done and, if it ends the
 * page, until the page has been left. Failures are toasted. Its `underMask` covers nothing once the user has left the
 * page or popup of the button.
 */
export function useSubmit() {
  const isSending = ref(false)
  /** Whether the latest request has ended the page on show. */
  let isDone = () => false
  /** Before the first tap there is nothing that the user could have left. */
  let mask = underMask

  async function submit(send: () => Promise<unknown>) {
    if (isSending.value || pageEnd.running) return
    // All has been sent, and only the page couldn't be left. The user may have corrected something meanwhile.
    if (pageEnd.failed && isDone()) {
      void pageEnd.failed()
      return $toast('已提交，之后的修改未保存')
    }
    isSending.value = true
    mask = ownMask()
    const isHere = onThisPage()
    const heading = [...document.querySelectorAll('h1')].at(-1)
    // In some pages, a search bar or a choice of shops stands there.
    const title = heading?.childElementCount ? '' : heading?.textContent
    try {
      await followed(send, true)
      pageEnd.isSent = !!pageEnd.running
      isDone = pageEnd.isSent ? onThisPage() : () => false
    } catch (error) {
      // On another page, "网络开小差" alone would seem to be about that one.
      showFailure(isHere() || !title ? error : nameFailure(error as Failure, `“${title}”`))
    } finally {
      isSending.value = false
    }
  }

  return { isSending, submit, underMask: <T>(run: () => Promise<T>) => mask(run) }
}
