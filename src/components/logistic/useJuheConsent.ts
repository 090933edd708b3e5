import { getCurrentInstance, ref, type Ref } from 'vue'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'
import { useJuheAgreement } from './useJuheAgreement'

/** What one page opens in several ways has one tick. */
const ticks = new WeakMap<object, Ref<boolean>>()

/** Begins as the user agreed when they signed in, and ends with the page. */
function useTick() {
  const page = getCurrentInstance() ?? {}
  const tick = ticks.get(page) ?? ref(!!service.getLoginInfo().isComplyAgreement)
  ticks.set(page, tick)
  return tick
}

/** Whether the merchant agrees to aggregated delivery, for what is opened only then. */
export function useJuheConsent() {
  const isComplyAgreement = useTick()

  /** Asks for the tick where it is missing. */
  function hasAgreed() {
    if (!isComplyAgreement.value) $toast('请先阅读并同意勾选《聚合配送服务协议》')
    return isComplyAgreement.value
  }

  return { isComplyAgreement, hasAgreed, ...useJuheAgreement() }
}
