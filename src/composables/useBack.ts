import { onActivated, onDeactivated, onUnmounted } from 'vue'
import { useRouter } from 'vue-router'

/**
 * Goes one page back, or as many as a task took; where there are fewer, such as on a page that a link has opened, the
 * main page takes their place. Once the user has left the page it does nothing: what was sent there may be answered
 * late.
 */
export function useBack(steps = 1) {
  const router = useRouter()
  let isLeft = false
  onActivated(() => (isLeft = false))
  onDeactivated(() => (isLeft = true))
  onUnmounted(() => (isLeft = true))

  return () => {
    if (isLeft) return
    const { back, position = 0 } = window.history.state ?? {}
    if (back && (steps === 1 || position >= steps)) router.go(-steps)
    else router.replace('/')
  }
}
