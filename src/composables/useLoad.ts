import { ref, type Ref } from 'vue'
import { showFailure } from '@/api'

/** What a page asks the service for when it opens. After a failure `LoadFailed` offers to ask again. */
export function useLoad<T>(ask: () => Promise<T>) {
  const data = ref() as Ref<T | undefined>
  const isFailed = ref(false)

  async function load() {
    isFailed.value = false
    try {
      data.value = await ask()
    } catch (error) {
      isFailed.value = true
      showFailure(error)
    }
  }

  load()
  return { data, isFailed, load }
}
