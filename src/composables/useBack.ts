import { onActivated, onDeactivated, onUnmounted } from 'vue'
import { useRouter } from 'vue-router'

/**
 * Goes one page back; a page that a link has opened, with nothing before it, gives way to the main page.
 * Once the user has left the page it does nothing: what was sent there may be answered late.
 */
export function useBack() {
  const router = useRouter()
  let isLeft = false
  onActivated(() => (isLeft = false))
  onDeactivated(() => (isLeft = true))
  onUnmounted(() => (isLeft = true))

  return () => {
    if (isLeft) return
    if (window.history.state?.back) router.back()
    else router.replace('/')
  }
}
