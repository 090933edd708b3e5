import { inject, onActivated, onDeactivated, onUnmounted, watch, type Ref } from 'vue'
import {
  isNavigationFailure,
  matchedRouteKey,
  NavigationFailureType,
  onBeforeRouteLeave,
  useRouter,
  type Router,
} from 'vue-router'
import { hasOpenLayer } from '@/utils/layers'
import { wait } from '@/utils/timing'
import { $toast, toast } from '@/utils/toast'
import { pageEnd } from './useSubmit'

/**
 * Calls `setOff` when the user starts to leave for another page, whose code may take long to load, and `stay`
 * if the user stays after all.
 */
function onSetOff(setOff: () => void, stay: () => void) {
  const own = inject(matchedRouteKey, undefined)?.value
  // A component outside the pages is never left.
  if (!own) return
  const router = useRouter()
  let wanted: unknown
  onBeforeRouteLeave((to) => {
    wanted = to
    setOff()
  })
  function settle() {
    const isHere = wanted && router.currentRoute.value.matched.includes(own!)
    wanted = undefined
    if (isHere) stay()
  }
  // A navigation that a newer one replaces hasn't failed.
  const isReplaced = (failure: unknown) => isNavigationFailure(failure, NavigationFailureType.cancelled)
  onUnmounted(router.afterEach((_to, _from, failure) => isReplaced(failure) || settle()))
  onUnmounted(router.onError((_error, to) => to === wanted && settle()))
}

/** Milliseconds after which a submitted page says so. If the next one comes sooner, there is no need. */
const SOON = 200

const SENT = '已提交，页面加载中...'

/** Tells that all has been sent while the next page still loads, until the returned function is called. */
function tellSent() {
  // Not with a mask: if the next page fails to load, the first tap on a button that was covered would be lost.
  const timer = setTimeout(() => pageEnd.isSent && $toast(SENT, 'default', 60_000), SOON)
  return () => {
    clearTimeout(timer)
    if (toast.value?.text === SENT) $toast.close()
  }
}

/**
 * Returns a function to call once a request of this page has been answered. It runs `end`, which ends the page, for
 * example by going back, and tells whether the page was still open. If the user has opened another page by then, `end`
 * doesn't run yet. It runs when the user returns to this page, so that the same request can't be sent again from here.
 * A question in `end` that was closed by another page is then asked again.
 *
 * Until the page has been left, its buttons send nothing more (`useSubmit`). For this, `end` returns the promise of its
 * question or navigation.
 *
 * With `isTapped`, only a tap of the user calls the function. It runs `end` also while another page is loading, and does
 * nothing on a page that is moving out.
 */
export function usePageEnd(end: () => unknown, isTapped = false) {
  let isLeft = false
  /** Another page is on show. */
  let isGone = false
  let isOver = false
  let endWait = () => {}
  const isRunning = () => pageEnd.running === run
  const stop = () => void (isRunning() && (pageEnd.running = undefined))
  async function run() {
    // A last question leads on to another end, still for the same request.
    if (!pageEnd.running) pageEnd.isSent = false
    pageEnd.running = run
    pageEnd.failed = undefined
    try {
      await end()
    } catch (how) {
      if (how !== 'close' || !isLeft) throw how
      isOver = true
    } finally {
      // The user has closed a question, or the way leads nowhere: the page can be used again.
      if (!isLeft) stop()
    }
  }
  function come() {
    const isDue = isOver
    isLeft = isGone = isOver = false
    if (isDue) void run()
  }
  function setOff() {
    // The user goes elsewhere while the page that `end` opens is still loading.
    if (isLeft && isRunning()) isOver = true
    else if (isRunning()) endWait = tellSent()
    isLeft = true
  }
  function stay() {
    endWait()
    if (isRunning()) pageEnd.failed = run
    stop()
    come()
  }
  function go() {
    endWait()
    isLeft = isGone = true
    stop()
  }
  // First the guard: on return, `come` may leave the page at once.
  onSetOff(setOff, stay)
  onActivated(come)
  onDeactivated(go)
  onUnmounted(go)
  return () => {
    if (isTapped && !isGone && !isRunning()) isLeft = false
    if (isLeft) isOver = !isTapped
    else void run()
    return !isLeft
  }
}

/** A step back begins a moment later. If none has begun after a second, it leads nowhere. */
function goBack(router: Router, steps = 1) {
  router.go(-steps)
  return wait(1000)
}

/**
 * Goes back one page, or `steps` pages after a task that took several. If the history has fewer, as on a page that was
 * opened by a link, the main page opens instead.
 */
export function useBack(steps = 1, isTapped = false) {
  const router = useRouter()
  return usePageEnd(() => {
    const { back, position = 0 } = window.history.state ?? {}
    return back && (steps === 1 || position >= steps) ? goBack(router, steps) : router.replace('/')
  }, isTapped)
}

/** For a page's back or closing icon, which works also while another page is loading. */
export const useBackIcon = () => useBack(1, true)

/**
 * Opens the list that shows what was saved. Usually the user has come from there: then this goes back, also past the
 * pages on which the source of a new goods was chosen, so that the list isn't in the history twice.
 */
export function useBackTo(name: string) {
  const router = useRouter()
  return usePageEnd(() => {
    const { position, way } = window.history.state ?? {}
    // NaN if the user hasn't come from there.
    const steps = position - way?.[router.resolve({ name }).path]
    return steps ? goBack(router, steps) : router.replace({ name })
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
  onStepBack(() => (!hasOpenLayer() && holds() ? false : undefined))
}
