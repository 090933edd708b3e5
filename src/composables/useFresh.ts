import { onActivated, onDeactivated, onScopeDispose } from 'vue'
import { follow } from './listChanges'

/**
 * For a list that other pages or sheets change: `renew` loads it again when the user comes back to it, and
 * when a request that was running at that moment has been answered.
 */
export function useFresh(renew: () => unknown) {
  let isAway = false
  let timer: ReturnType<typeof setTimeout>
  let leave = () => {}
  /**
   * Registers the list a moment later. If a button has opened this page, its request ends just now, and would
   * load the list a second time.
   */
  const come = () => void (timer = setTimeout(() => (leave = follow(renew))))
  function go() {
    isAway = true
    clearTimeout(timer)
    leave()
  }
  come()
  onActivated(() => {
    // A list that is shown for the first time is already loading.
    if (!isAway) return
    isAway = false
    void renew()
    come()
  })
  onDeactivated(go)
  onScopeDispose(go)
}
