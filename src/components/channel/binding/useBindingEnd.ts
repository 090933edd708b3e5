import { useFresh } from '@/composables/useFresh'
import { useBusEvent } from '@/composables/useBusEvent'

/** Loads a page's data again whenever a shop was bound, here or on another phone. */
export function useBindingEnd(refreshData: () => unknown) {
  useFresh(refreshData)
  useBusEvent('channelBindSuccess', refreshData)
}
