import { onBeforeUnmount } from 'vue'
import { useRouter } from 'vue-router'
import { $confirmNew } from '@/utils/dialog'
import { service } from '@/utils/service'

const positionNow = () => Number(window.history.state?.position)

/** Asks before a page with unsaved changes is left. One that is being saved is left once that has been tried. */
export function useLeaveGuard(isChanged: () => boolean, saving: () => Promise<unknown> | undefined) {
  const router = useRouter()
  const position = positionNow()
  let isAsking = false
  let isFree = false

  async function mayLeave() {
    isAsking = true
    try {
      await saving()?.catch(() => {})
      if (isChanged()) await $confirmNew({ title: '修改未保存，确定要离开吗？', titleAlign: 'center' })
      return true
    } catch {
      return false
    } finally {
      isAsking = false
    }
  }

  // A page's own guard would come before the router's, which lets the back key close what lies over the page.
  const stop = router.beforeEach(() => {
    if (isAsking) return false
    // Whoever has been signed out can't save any more.
    if (isFree || !isChanged() || !service.isLogin()) return true
    const steps = positionNow() - position
    const answer = mayLeave()
    if (!steps) return answer
    // The browser has stepped back already: it returns while we ask, or the next press would go on from there.
    void answer.then((leaves) => {
      isFree = leaves
      if (leaves) router.go(steps)
    })
    return false
  })
  onBeforeUnmount(stop)
}
