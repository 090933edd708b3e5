import { ref, watch } from 'vue'

/**
 * The couriers that this dispatch page takes for known (`knownCouriers.ts`). They stay in its history entry: after a
 * reload, or a look at another page, the page is built again.
 */
export function useKnownHere(given?: string) {
  const { pageInput: opening } = history.state ?? {}
  const known = ref<string | undefined>(history.state?.[opening] ?? given)
  watch(known, (text) => {
    // The user may have left the page before its couriers were listed.
    if (history.state?.pageInput === opening) history.replaceState({ ...history.state, [opening]: text }, '')
  })
  return known
}
