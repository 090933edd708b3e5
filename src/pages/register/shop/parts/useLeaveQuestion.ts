import { onUnmounted, type Ref } from 'vue'
import { useRouter, type RouteLocationNormalized } from 'vue-router'
import { holdOnce } from '@/composables/useBack'
import { $confirmNew } from '@/utils/dialog'
import { addLayer } from '@/utils/layers'
import { service } from '@/utils/service'

const STEP = 'registerShop'

/** Where the user may go without a question: to the next step, to a help page, or anywhere after a logout. */
const isFree = ({ name, query }: RouteLocationNormalized) =>
  (name === 'registerChannel' && query.refer === 'next_step') || name === 'webview' || !service.isLogin()

/**
 * If the user leaves the shop step without a shop, tells what that means and then opens the order list. The first
 * attempt while the shop is being sent is only told that.
 */
export function useLeaveQuestion(isSending: Ref<boolean>) {
  const router = useRouter()
  const holds = holdOnce(isSending)
  let isAsking = false
  let isSkipped = false

  async function ask() {
    if (isAsking || holds()) return
    isAsking = true
    try {
      await $confirmNew({
        title:
          '您还未完成门店信息的录入，暂时无法使用沃岚的相关功能，后续可以在系统设置中完善门店和配送等相关信息',
        confirmBtnText: '确认跳过',
      })
      isSkipped = true
      await router.replace('/')
    } catch {
      // The user stays on this step.
    } finally {
      isAsking = false
    }
  }

  // A guard of the router, not of the page: so the back key closes open sheets first.
  const stop = router.beforeEach((to, from) => {
    if (from.name !== STEP || to.name === STEP || isSkipped || isFree(to)) return
    void ask()
    return false
  })
  onUnmounted(stop)
  // If this page was opened in place of the order list, it is the first one, and the back key would leave the
  // app. This layer catches the key.
  onUnmounted(addLayer({ back: () => void ask(), leave() {} }))
}
