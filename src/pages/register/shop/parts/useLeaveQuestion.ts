import { onUnmounted } from 'vue'
import { useRouter, type RouteLocationNormalized } from 'vue-router'
import { $confirmNew } from '@/utils/dialog'
import { addLayer } from '@/utils/layers'
import { service } from '@/utils/service'

const STEP = 'registerShop'

/** Ways that lead on, to help, or out of a login that is no longer valid. */
const isFree = ({ name, query }: RouteLocationNormalized) =>
  (name === 'registerChannel' && query.refer === 'next_step') || name === 'webview' || !service.isLogin()

/** Whoever leaves the shop step without a shop is told what that means, and comes to the order list. */
export function useLeaveQuestion() {
  const router = useRouter()
  let isAsking = false
  let isSkipped = false

  async function ask() {
    if (isAsking) return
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
      // The step stays.
    } finally {
      isAsking = false
    }
  }

  // Not a guard of the page: the back key first closes what lies over it.
  const stop = router.beforeEach((to, from) => {
    if (from.name !== STEP || to.name === STEP || isSkipped || isFree(to)) return
    void ask()
    return false
  })
  onUnmounted(stop)
  // Opened in place of the order list it can be the first page: there the back key would leave the client.
  onUnmounted(addLayer({ back: () => void ask(), leave() {} }))
}
