import { inject, onActivated, onDeactivated, onUnmounted, watch, type Ref } from 'vue'
import { matchedRouteKey, onBeforeRouteLeave, useRouter, type Router } from 'vue-router'
import { hasLayers } from '@/utils/layers'
import { $toast } from '@/utils/toast'

/** The browser takes a moment for a step, in which the page that is done with still takes taps. */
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
  // Where the step leads nowhere, the page can still be used.
  const timer = setTimeout(end, 1000)
}

/** The user sets off to another page, whose code may be long in coming, or stays after all. */
function onSetOff(setOff: () => void, stay: () => void) {
  // What stands outside the pages is never left.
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
 * What ends a page once something that was sent there is done. The answer may be late: nobody is taken from the page
 * that he has gone on to. One that waits behind it ends when the user comes back, or the same would be sent again; what
 * `end` asks, and another page takes away, it asks once more then. Answers whether it has ended.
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
 * Goes one page back, or as many as a task took; where there are fewer, such as on a page that a link has opened, the
 * main page takes their place.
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

/** Leads to the list that shows what was saved: mostly it is the page before, and needn't stand there twice. */
export function useBackTo(name: string) {
  const router = useRouter()
  return usePageEnd(() => {
    leave(router)
    const { back } = window.history.state ?? {}
    if (back && router.resolve(back).name === name) router.back()
    else router.replace({ name })
  })
}

/** Runs when the user steps back from this page, by its icon or by the back key. `false` keeps him there. */
export function onStepBack(run: () => false | void) {
  const place = () => Number(window.history.state?.position)
  const own = place()
  // By now the browser has made its step back, but none that leads on.
  onBeforeRouteLeave(() => (place() < own ? run() : undefined))
}

/**
 * For the first step back while something is sent: answers whether the user is to stay, and tells him. On the page
 * before, the same could be sent once more before anybody knows how it went.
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
  // A question that is open takes the step itself.
  onStepBack(() => (!hasLayers() && holds() ? false : undefined))
}
