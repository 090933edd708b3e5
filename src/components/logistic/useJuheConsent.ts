import { getCurrentInstance, ref, type Ref } from 'vue'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'
import { useJuheAgreement } from './useJuheAgreement'

/** Whether the merchant has ticked the agreement, by page: all sheets that one page opens share the tick. */
const ticks = new WeakMap<object, Ref<boolean>>()

/** The tick is set at first if the user agreed at login. It is forgotten when the page closes. */
function useTick() {
  const page = getCurrentInstance() ?? {}
  const tick = ticks.get(page) ?? ref(!!service.getLoginInfo().isComplyAgreement)
  ticks.set(page, tick)
  return tick
}

/** Whether the merchant agrees to aggregated delivery. Courier companies can only be opened for it after that. */
export function useJuheConsent() {
  const isComplyAgreement = useTick()

  /** Whether the merchant has agreed. If not, a toast asks for the tick. */
  function hasAgreed() {
    if (!isComplyAgreement.value) $toast('请先阅读并同意勾选《聚合配送服务协议》')
    return isComplyAgreement.value
  }

  return { isComplyAgreement, hasAgreed, ...useJuheAgreement() }
}
