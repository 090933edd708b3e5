import { inject, onActivated, onDeactivated, onUnmounted, watch, type Ref } from 'vue'
import { matchedRouteKey, onBeforeRouteLeave, useRouter, type Router } from 'vue-router'
import { hasLayers } from '@/utils/layers'
import { $toast } from '@/utils/toast'

/**
 * True while the browser goes back. That takes a moment, in which taps on the finished page must send nothing
 * (`useSubmit`).
 */
let isOnItsWay = false
export const isLeaving = () => isOnItsWay
function leave(router: Router) {
  isOnItsWay = true
  function end() {
    isOnItsWay = false
    stop()
    clearTimeout(timer)
  }
  const stop = router.afterEach(end)
  // If going back leads nowhere, the page can be used again.
  const timer = setTimeout(end, 1000)
}

/**
 * Calls `setOff` when the user starts to leave for another page, whose code may take long to load, and `stay`
 * if the user stays after all.
 */
function onSetOff(setOff: () => void, stay: () => void) {
  // A component outside the pages is never left.
  if (!inject(matchedRouteKey, undefined)?.value) return
  const router = useRouter()
  onBeforeRouteLeave(() => {
    setOff()
    const settle = (isHere: unknown) => {
      end()
      endError()
      if (isHere) stay()
    }
    const end = router.afterEach((_to, _from, failure) => settle(failure))
    const endError = router.onError(settle)
  })
}

/**
 * Returns a function to call once a request of this page has been answered. It runs `end`, which ends the page, for
 * example by going back, and tells whether the page was still open. If the user has opened another page by then, `end`
 * doesn't run yet. It runs when the user returns to this page, so that the same request can't be sent again from here.
 * A question in `end` that was closed by another page is then asked again.
 */
export function usePageEnd(end: () => unknown) {
  let isLeft = false
  let isOver = false
  async function run() {
    try {
      await end()
    } catch (how) {
      if (how !== 'close' || !isLeft) throw how
      isOver = true
    }
  }
  function come() {
    const isDue = isOver
    isLeft = isOver = false
    if (isDue) void run()
  }
  const go = () => void (isLeft = true)
  onActivated(come)
  onSetOff(go, come)
  onDeactivated(go)
  onUnmounted(go)
  return () => {
    if (isLeft) isOver = true
    else void run()
    return !isLeft
  }
}

/**
 * Goes back one page, or `steps` pages after a task that took several. If the history has fewer, as on a page that was
 * opened by a link, the main page opens instead.
 */
export function useBack(steps = 1) {
  const router = useRouter()
  return usePageEnd(() => {
    leave(router)
    const { back, position = 0 } = window.history.state ?? {}
    if (back && (steps === 1 || position >= steps)) router.go(-steps)
    else router.replace('/')
  })
}

/**
 * Opens the list that shows what was saved. Usually that is the previous page: then this goes back, so that
 * the list isn't in the history twice.
 */
export function useBackTo(name: string) {
  const router = useRouter()
  return usePageEnd(() => {
    leave(router)
    const { back } = window.history.state ?? {}
    if (back && router.resolve(back).name === name) router.back()
    else router.replace({ name })
  })
}

/**
 * Calls `run` when the user goes back from this page, by the icon or the back key. If it returns false, the user stays.
 */
export function onStepBack(run: () => false | void) {
  const place = () => Number(window.history.state?.position)
  const own = place()
  // After a step back, the browser's history position is already lower here. After a step
  // forward, it hasn't changed yet.
  onBeforeRouteLeave(() => (place() < own ? run() : undefined))
}

/**
 * For the first attempt to go back while something is being sent: returns true if the user must stay, and toasts it. On
 * the previous page the user could start the same task again before anybody knows whether it worked.
 */
export function holdOnce(isSending: Ref<unknown>) {
  let isWarned = false
  watch(isSending, () => (isWarned = false))
  return () => {
    if (!isSending.value || isWarned) return false
    isWarned = true
    $toast('正在提交，再按一次返回')
    return true
  }
}

export function holdBackWhile(isSending: Ref<boolean>) {
  const holds = holdOnce(isSending)
  // If a question is open, going back closes that instead.
  onStepBack(() => (!hasLayers() && holds() ? false : undefined))
}
