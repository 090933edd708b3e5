import { ref } from 'vue'
import { $api, showFailure } from '@/api'
import { isLeaving } from './useBack'

/** How much of what buttons send is under way, on all pages. */
let sending = 0

/**
 * Ends what is being read, for whoever goes on to something else. What a button has sent is not taken back: nobody would
 * learn whether it was done.
 */
export const cancelReading = () => void (sending || $api.callCancel())

/** For whoever sends something else than by `submit`. Returns what ends it. */
export function beginSending() {
  sending++
  return () => void sending--
}

/**
 * For a button that sends something: until that is done, and the page left if it ends with it, further taps do nothing.
 * Failures are toasted.
 */
export function useSubmit() {
  const isSending = ref(false)

  async function submit(send: () => Promise<unknown>) {
    if (isSending.value || isLeaving()) return
    isSending.value = true
    const endSending = beginSending()
    try {
      await send()
    } catch (error) {
      showFailure(error)
    } finally {
      isSending.value = false
      endSending()
    }
  }

  return { isSending, submit }
}
