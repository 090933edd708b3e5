import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { dispatchesInPopup, useDispatchEntry } from '@/components/delivery/dispatch/useDispatchEntry'
import { goOnWith, submitChange } from '@/components/order/changeOrder'
import { useMap } from '@/composables/map/useMap'
import { pageInput } from '@/composables/pageInput'
import { useBack, usePageEnd } from '@/composables/useBack'
import { useStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import { noPlace, useOrderFormStore } from '@/store/modules/orderForm'
import { askYesNo } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'
import { changesMerged, faultOf, orderRequest, type EditedOrder } from './orderRequest'

interface Inputs {
  /** As it was loaded; `{}` for a new one. */
  order: () => EditedOrder
  /** It was opened with the "e" of the second back end. */
  isEleme: boolean
  /** A take-goods order is made from it. */
  isCopy: boolean
  /** Name of the page that opened the form, where it gives one. */
  refer?: string
  /** `settle` of `useFormShop()`. */
  settleShop: () => Promise<void>
  /** `timesToSend` of `useExpectTime()`. */
  times: () => { delivery_time: number; delivery_end: number }
}

const SAVED = '订单保存成功'

/** Saves the order of the form: `onSubmit(true)` goes on to its couriers. */
export function useOrderSave({ order, isEleme, isCopy, refer, settleShop, times }: Inputs) {
  const form = useOrderFormStore()
  const router = useRouter()
  const back = useBack()
  const { isBaidu } = useMap()
  const { openDispatch } = useDispatchEntry()
  const { moduleClick, moduleView } = useStatistic('OrderForm')
  const { isSending, submit } = useSubmit()

  // Who went back before the answer, and comes again, may see what is saved already.
  const { saving } = form
  if (saving)
    underMask(() => saving).then(
      () => $toast(SAVED),
      () => {},
    )

  /** Whoever says no goes on with the place that the order had. */
  async function agreeToAll() {
    if (await askYesNo({ title: '修改将会同步所有订单，请确认是否修改？' })) return
    const former = order()
    for (const [field, none] of Object.entries(noPlace)) form.getForm[field] = former[field] ?? none
    throw 'cancel'
  }

  /** Answers with the saved order's full id, if the service names it. */
  async function send(isDispatch: boolean) {
    await underMask(() => whileHere(settleShop()))
    const choice = { isEleme, isCopy, isDispatch, isBaidu: isBaidu.value, times: times() }
    const { baseUrl, fields, id } = orderRequest(form.getForm, { order: order(), ...choice })
    void moduleClick({ module: isDispatch ? 'CreateSubmitDelivery' : 'CreateSubmitOrder' })
    if (id && changesMerged(fields, order())) await agreeToAll()
    // The form shows what the order is, and a save that is sent again changes nothing more. A new order has no id:
    // one whose answer was lost may exist, which the user is told before the next try.
    goOnWith(id)
    const request = () => $api.call<{ id?: number | string }>(`${baseUrl}/order/edit/`, fields)
    const { data } = await underMask(() => submitChange(id, request))
    return data?.id && `${baseUrl && 'e'}${String(data.id).replace(/^e/, '')}`
  }

  /** The form makes way for the couriers. */
  async function showCouriers(orderId: string) {
    // Their page lies behind the form, and asks anew.
    if (refer === 'orderDelivery') return back()
    const page = 'OrderIndex'
    if (!dispatchesInPopup()) return router.replace(pageInput('orderDelivery', { orderId, page }))
    const off = router.afterEach(() => {
      off()
      void openDispatch({ id: orderId }, { page })
    })
    back()
  }

  /** Whose couriers are to be called next. */
  let dispatched: string | undefined
  let couriers: unknown
  const end = usePageEnd(() => {
    if (dispatched) return (couriers = showCouriers(dispatched))
    $toast(SAVED)
    void moduleView({ module: 'OrderSubmitToast', custom: { qy_exposure_source: '订单首页' } })
    back()
  })

  async function save(isDispatch: boolean) {
    const fault = faultOf(form.getForm, order())
    if (fault) return $toast(fault)
    const id = await form.save(() => send(isDispatch))
    dispatched = isDispatch && id ? id : undefined
    end()
    // Until they are there the form takes no tap.
    await couriers
  }

  return {
    onSubmit: (isDispatch: boolean) => submit(() => save(isDispatch)),
    isSending: computed(() => isSending.value || !!form.saving),
  }
}
