import { onBeforeUnmount, watch, type Ref } from 'vue'
import { useRouter } from 'vue-router'
import { holdOnce } from '@/composables/useBack'
import { $confirmNew } from '@/utils/dialog'
import { service } from '@/utils/service'

const positionNow = () => Number(window.history.state?.position)

/**
 * Asks before a page with unsaved changes is left. While they are being saved, the first attempt waits for that, and the
 * next one no longer, in case no reply comes.
 */
export function useLeaveGuard(isChanged: () => boolean, isSending: Ref<boolean>) {
  const router = useRouter()
  const holds = holdOnce(isSending)
  const position = positionNow()
  let isAsking = false
  let isFree = false
  let endWait = () => {}
  const sent = () =>
    new Promise<void>((resolve) => {
      endWait = resolve
      watch(isSending, () => resolve(), { once: true })
    })

  async function mayLeave() {
    isAsking = true
    try {
      if (holds()) await sent()
      if (isChanged()) await $confirmNew({ title: '修改未保存，确定要离开吗？', titleAlign: 'center' })
      return true
    } catch {
      return false
    } finally {
      isAsking = false
    }
  }

  // A guard of the page itself would run too early, before the back key has closed open sheets.
  const stop = router.beforeEach(() => {
    if (isAsking) {
      endWait()
      return false
    }
    // After a logout nothing can be saved any more.
    if (isFree || !isChanged() || !service.isLogin()) return true
    const steps = positionNow() - position
    const answer = mayLeave()
    if (!steps) return answer
    // The browser has already gone back. Returning false undoes that while the user is asked; otherwise the
    // next press would go back even further.
    void answer.then((leaves) => {
      isFree = leaves
      if (leaves) router.go(steps)
    })
    return false
  })
  onBeforeUnmount(stop)
}
