import { onActivated, onDeactivated, onUnmounted } from 'vue'
import { useRouter } from 'vue-router'

/** Once the user has left the page it does nothing: what was sent there may be answered late. */
function untilLeft(go: () => unknown) {
  let isLeft = false
  onActivated(() => (isLeft = false))
  onDeactivated(() => (isLeft = true))
  onUnmounted(() => (isLeft = true))
  return () => void (isLeft || go())
}

/**
 * Goes one page back, or as many as a task took; where there are fewer, such as on a page that a link has opened, the
 * main page takes their place.
 */
export function useBack(steps = 1) {
  const router = useRouter()
  return untilLeft(() => {
    const { back, position = 0 } = window.history.state ?? {}
    if (back && (steps === 1 || position >= steps)) router.go(-steps)
    else router.replace('/')
  })
}

/** Leads to the list that shows what was saved: mostly it is the page before, and needn't stand there twice. */
export function useBackTo(name: string) {
  const router = useRouter()
  return untilLeft(() => {
    const { back } = window.history.state ?? {}
    if (back && router.resolve(back).name === name) router.back()
    else router.replace({ name })
  })
}
