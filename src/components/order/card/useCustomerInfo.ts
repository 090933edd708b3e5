import { onScopeDispose, ref, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { showFailure } from '@/api'
import { useStatistic } from '@/composables/useStatistic'
import { throttle } from '@/utils/timing'
import { getRealUserInfo, type Customer } from '@/components/order/contact/useOrderContact'

/** One interval for all screens. */
const tap = throttle((run: () => void) => run(), 500)

interface Options {
  /** The full order id. */
  orderId: MaybeRefOrGetter<string>
  /** The page that is named in the statistics. */
  page: MaybeRefOrGetter<string>
  /** Under which a tap on the eye is reported. */
  module?: string
}

/**
 * The eye beside masked customer data: `getUserInfo` writes the real data into the record on screen, and the masked
 * ones back. Another record starts masked again.
 */
export function useCustomerInfo(
  record: () => Customer | undefined,
  { orderId, page, module = 'CardBtnEys' }: Options,
) {
  const { moduleClick } = useStatistic(page)
  const isShowPhone = ref(false)
  /** The real data once they are known: for the pages that are opened from here. */
  const onSubtleOrderInfo = shallowRef<Customer>({})
  let masked: Customer = {}
  /** The record whose real data are on their way. */
  let asked: Customer | undefined
  let isGone = false

  watch(record, () => {
    isShowPhone.value = false
    onSubtleOrderInfo.value = {}
  })

  function show(real: Customer) {
    const shown = record()!
    masked = Object.fromEntries(Object.keys(real).map((name) => [name, shown[name as keyof Customer]]))
    Object.assign(shown, real)
    isShowPhone.value = true
  }

  function hide() {
    Object.assign(record()!, masked)
    isShowPhone.value = false
  }

  async function reveal(scene?: string) {
    const shown = record()
    if (asked === shown) return
    asked = shown
    void moduleClick({ module })
    try {
      const real = await getRealUserInfo(toValue(orderId), scene)
      if (isGone || record() !== shown) return
      onSubtleOrderInfo.value = real
      show(real)
    } catch (error) {
      showFailure(error)
    } finally {
      if (asked === shown) asked = undefined
    }
  }

  const getUserInfo = ({ scene }: { scene?: string } = {}) =>
    tap(() => {
      if (isShowPhone.value) hide()
      else if (Object.keys(onSubtleOrderInfo.value).length) show(onSubtleOrderInfo.value)
      else if (record()) void reveal(scene)
    })

  // The record outlives what shows it.
  onScopeDispose(() => {
    isGone = true
    if (isShowPhone.value) hide()
  })

  return { isShowPhone, onSubtleOrderInfo, getUserInfo }
}
