import { onActivated, onDeactivated, onScopeDispose } from 'vue'
import { follow } from './listChanges'

/**
 * For a list that other pages or sheets change: `renew` reads it again when the user comes back to it, and once what was
 * on its way when it came is answered.
 */
export function useFresh(renew: () => unknown) {
  let isAway = false
  let timer: ReturnType<typeof setTimeout>
  let leave = () => {}
  /** The button that has led here is about to end, and the list asks for what it has done. */
  const come = () => void (timer = setTimeout(() => (leave = follow(renew))))
  function go() {
    isAway = true
    clearTimeout(timer)
    leave()
  }
  come()
  onActivated(() => {
    // Some come on show for the first time, and are being read.
    if (!isAway) return
    isAway = false
    void renew()
    come()
  })
  onDeactivated(go)
  onScopeDispose(go)
}
