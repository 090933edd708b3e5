import { onScopeDispose, ref, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { showFailure } from '@/api'
import { useStatistic } from '@/composables/useStatistic'
import { throttle } from '@/utils/timing'
import { getRealUserInfo, type Customer } from '@/components/order/contact/useOrderContact'

/** The eye buttons of all screens share this limit of one tap in 500 ms. */
const tap = throttle((run: () => void) => run(), 500)

interface Options {
  /** Order id, with the "e" of the second back end. */
  orderId: MaybeRefOrGetter<string>
  /** Name of the page, for the statistics. */
  page: MaybeRefOrGetter<string>
  /** Name under which a tap on the eye is reported. */
  module?: string
}

/**
 * The eye button beside masked customer data. `getUserInfo` writes the unmasked data into the record on
 * the screen, or puts the masked ones back. A new record starts masked again.
 */
export function useCustomerInfo(
  record: () => Customer | undefined,
  { orderId, page, module = 'CardBtnEys' }: Options,
) {
  const { moduleClick } = useStatistic(page)
  const isShowPhone = ref(false)
  /** The unmasked data, once they are loaded. Pages that are opened from here get them too. */
  const onSubtleOrderInfo = shallowRef<Customer>({})
  let masked: Customer = {}
  /** The record whose unmasked data are being loaded. */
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

  // Other components go on using the record when this one is gone, so its data are masked again.
  onScopeDispose(() => {
    isGone = true
    if (isShowPhone.value) hide()
  })

  return { isShowPhone, onSubtleOrderInfo, getUserInfo }
}
