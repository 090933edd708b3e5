import { shallowReactive, watch } from 'vue'
import { useBack } from '@/composables/useBack'

/** Dispatch pages whose couriers were called, by their key in the browser history. */
const sent = shallowReactive(new Set<unknown>())

/**
 * Returns a function to call once couriers were called: it leaves the dispatch page. If the user has opened another
 * page by then, the dispatch page is left on their return, or they could call a second courier.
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
