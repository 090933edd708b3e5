import { useBusEvent } from '@/composables/useBusEvent'

/** Loads a page's data anew whenever a shop was bound, here or on another phone. */
export function useBindingEnd(refreshData: () => unknown) {
  useBusEvent('channelAuthFinished', refreshData)
  useBusEvent('channelBindSuccess', refreshData)
}
