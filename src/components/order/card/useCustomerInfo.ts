import { onScopeDispose, ref, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { showFailure } from '@/api'
import { useBusEvent } from '@/composables/useBusEvent'
import { useStatistic } from '@/composables/useStatistic'
import type { Order } from '@/types/order'
import { throttle } from '@/utils/timing'
import { getRealUserInfo, masked, type Customer } from '@/components/order/contact/useOrderContact'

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

type Fields = Record<string, unknown>
const textOf = (value: unknown) => String(value ?? '')

/** Masked, two numbers or addresses can look the same: these fields may tell that the customer has changed. */
const marksOf = ({ delivery_distance, monitor_remind }: Partial<Order>) =>
  [delivery_distance, monitor_remind?.content].map(textOf).join()

/**
 * Whether the unmasked data of a record hold for the one that replaces it. If that was read for the order's own page, it
 * has the unmasked data itself. Otherwise data in doubt don't hold, nor do any if the marks have changed: the list may be
 * loaded again before the event of an edit comes.
 */
const stillHolds = (real: Fields, former: Fields, now: Fields, isInDoubt: boolean) =>
  textOf(former.id) === textOf(now.id) &&
  ('unencrypted_phone' in now || (!isInDoubt && marksOf(former) === marksOf(now))) &&
  Object.keys(real).every(
    (name) =>
      textOf(former[name]) === textOf(now[name]) &&
      ['', textOf(real[name])].includes(textOf(now[`unencrypted_${name}`])),
  )

/**
 * The eye button beside masked customer data. `getUserInfo` writes the unmasked data into the record on the screen, or
 * puts the masked ones back. A record that replaces it takes them over, unless the customer has changed.
 */
export function useCustomerInfo(
  record: () => Customer | undefined,
  { orderId, page, module = 'CardBtnEys' }: Options,
) {
  const { moduleClick } = useStatistic(page)
  const isShowPhone = ref(false)
  /** The unmasked data, once they are loaded, until they are in doubt. Pages that are opened from here get them too. */
  const onSubtleOrderInfo = shallowRef<Customer>({})
  /** The unmasked data on show. */
  let onShow: Customer = {}
  /** The order whose unmasked data are being loaded. */
  let asked = ''
  let isGone = false
  /** The record has been loaded again since, so that the next tap to uncover it asks anew. */
  let isOld = false
  /** The customer may have changed since the data were asked for: what is on show stays, but isn't used again. */
  let isInDoubt = false

  function doubt() {
    isInDoubt = true
    onSubtleOrderInfo.value = {}
  }
  useBusEvent('refreshOrder', (status) => (!status || status === 'edit') && doubt())
  useBusEvent('resetOrder', ({ id } = {}) => (!id || id === toValue(orderId)) && doubt())
  useBusEvent('appResume', doubt)

  watch(record, (now, former = {}) => {
    Object.assign(former, masked.get(former))
    isOld = true
    if (now && isShowPhone.value && stillHolds(onShow, former, now, isInDoubt)) return show(onShow)
    isShowPhone.value = false
    onSubtleOrderInfo.value = {}
  })

  function show(real: Customer) {
    const shown = record()!
    const names = Object.keys(real) as (keyof Customer)[]
    masked.set(shown, Object.fromEntries(names.map((name) => [name, shown[name]])))
    Object.assign(shown, real)
    onShow = real
    isShowPhone.value = true
  }

  function hide() {
    Object.assign(record()!, masked.get(record()!))
    isShowPhone.value = false
    if (isOld) onSubtleOrderInfo.value = {}
  }

  async function reveal(scene?: string) {
    const id = toValue(orderId)
    const shown = record()!
    if (asked === id) return
    asked = id
    isInDoubt = false
    void moduleClick({ module })
    try {
      const real = await getRealUserInfo(id, scene)
      const now = record()
      if (isGone || !now || (now !== shown && !stillHolds(real, shown, now, isInDoubt))) return
      if (!isInDoubt) onSubtleOrderInfo.value = real
      isOld = false
      show(real)
    } catch (error) {
      showFailure(error)
    } finally {
      if (asked === id) asked = ''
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
