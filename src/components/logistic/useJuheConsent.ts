import { getCurrentInstance, ref, type ComponentInternalInstance, type Ref } from 'vue'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'
import { useJuheAgreement } from './useJuheAgreement'

type Part = ComponentInternalInstance | null

/** Whether the merchant has ticked the agreement, by page: all sheets that one page opens share the tick. */
const ticks = new WeakMap<object, Ref<boolean>>()

const tickAbove = (part: Part): Ref<boolean> | null | undefined =>
  part && (ticks.get(part) ?? tickAbove(part.parent))

/**
 * The tick is set at first if the user agreed at login. It is forgotten when the page closes. If a part of the page
 * that opens sheets is built anew meanwhile, the page must call `useJuheConsent` as well, to keep the tick.
 */
function useTick() {
  const part = getCurrentInstance()
  const tick = tickAbove(part) ?? ref(!!service.getLoginInfo().isComplyAgreement)
  if (part) ticks.set(part, tick)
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
