import { shallowReactive, watch } from 'vue'
import { useBack } from '@/composables/useBack'

/** The openings of the page whose couriers were called, by their key in the history. */
const sent = shallowReactive(new Set<unknown>())

/**
 * Steps back from a page once its couriers are called: the function given back says so. A customer's message may lead away
 * before the answer comes, and who comes back then would be offered another courier.
 */
export function useBackOnceSent() {
  const back = useBack()
  const opening = history.state?.pageInput ?? Symbol()
  watch(
    () => sent.has(opening),
    (isSent) => isSent && back(),
    { immediate: true },
  )
  return () => void sent.add(opening)
}
