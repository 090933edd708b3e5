import { ref } from 'vue'
import { showFailure } from '@/api'
import { followed } from './listChanges'
import { isLeaving } from './useBack'

/**
 * For a button that sends something: further taps do nothing until the request is done and, if it ends the
 * page, until the page has been left. Failures are toasted.
 */
export function useSubmit() {
  const isSending = ref(false)

  async function submit(send: () => Promise<unknown>) {
    if (isSending.value || isLeaving()) return
    isSending.value = true
    try {
      await followed(send, true)
    } catch (error) {
      showFailure(error)
    } finally {
      isSending.value = false
    }
  }

  return { isSending, submit }
}
