import { ref } from 'vue'
import { showFailure } from '@/api'

/** For a button that sends something: until that is done, further taps do nothing. Failures are toasted. */
export function useSubmit() {
  const isSending = ref(false)

  async function submit(send: () => Promise<unknown>) {
    if (isSending.value) return
    isSending.value = true
    try {
      await send()
    } catch (error) {
      showFailure(error)
    } finally {
      isSending.value = false
    }
  }

  return { isSending, submit }
}
