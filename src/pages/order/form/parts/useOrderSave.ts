import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { dispatchesInPopup, useDispatchEntry } from '@/components/delivery/dispatch/useDispatchEntry'
import { goOnWith, submitChange } from '@/components/order/changeOrder'
import { useMap } from '@/composables/map/useMap'
import { pageInput } from '@/composables/pageInput'
import { holdBackWhile, useBack, usePageEnd } from '@/composables/useBack'
import { useStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import { noPlace, useOrderFormStore } from '@/store/modules/orderForm'
import type { Failure } from '@/types/reply'
import type { OrderFormRecord } from '@/types/orderForm'
import { askYesNo } from '@/utils/dialog'
import { onThisPage } from '@/utils/layers'
import { $toast } from '@/utils/toast'
import { changesMerged, faultOf, orderRequest, type EditedOrder } from './orderRequest'

interface Inputs {
  /** The order as it was loaded; `{}` for a new one. */
  order: () => EditedOrder
  /** The order was opened on the second back end: its id began with "e". */
  isEleme: boolean
  /** The form makes a new order from the loaded one: a courier fetches its goods from the customer (帮我取货). */
  isCopy: boolean
  /** Name of the page that opened the form, if that page gave one. */
  refer?: string
  /** The called couriers that need no question (`knownCouriers.ts`). */
  known?: string
  /** Id of the merged order that the order belongs to: couriers are called for that one. */
  mergedId?: string
  /** `settle` and `send` of `useOrderForm()`. */
  settle: (record: OrderFormRecord) => Promise<void>
  send: <T>(request: () => Promise<T>) => Promise<T>
  /** `timesToSend` of `useExpectTime()`. */
  times: (record: OrderFormRecord) => { delivery_time: number; delivery_end: number }
}

const SAVED = '订单保存成功'

/** Ends a save whose user has left the form in the belief that the order is saved. */
function endUnsaved({ real_name, phone }: OrderFormRecord, why = '请重新操作'): never {
  $toast(`“${real_name || phone}”的订单未保存，${why}`)
  throw 'close'
}

/** Saves the order in the form. `onSubmit(true)` then opens the dispatch of the order. */
export function useOrderSave({ order, isEleme, isCopy, refer, known, mergedId, times, ...of }: Inputs) {
  const form = useOrderFormStore()
  const router = useRouter()
  const back = useBack()
  const { isBaidu } = useMap()
  const { openDispatch } = useDispatchEntry()
  const { moduleClick, moduleView } = useStatistic('OrderForm')
  const { isSending, submit, underMask } = useSubmit()
  holdBackWhile(isSending)

  // The user left while an order was being saved, and opened the form again: tell them once it is saved.
  const { saving } = form
  if (saving)
    underMask(() => saving).then(
      () => $toast(SAVED),
      () => {},
    )

  function check(record: OrderFormRecord) {
    const message = faultOf(record, order())
    if (message) throw { message } satisfies Failure
  }

  /** Asks whether all orders in a merged order may change. After "no" the form gets the former place back. */
  async function agreeToAll() {
    if (await askYesNo({ title: '修改将会同步所有订单，请确认是否修改？' })) return
    const former = order()
    for (const [field, none] of Object.entries(noPlace)) form.getForm[field] = former[field] ?? none
    throw 'cancel'
  }

  /** Resolves with the id of the saved order (with the "e" of the second back end), if the service sends one. */
  async function send(isDispatch: boolean) {
    const record = form.getForm
    const isHere = onThisPage()
    await underMask(() => of.settle(record)).catch((error) => {
      if (error === 'close') endUnsaved(record)
      throw error
    })
    check(record)
    const choice = { isEleme, isCopy, isDispatch, isBaidu: isBaidu.value, times: times(record) }
    const { baseUrl, fields, id } = orderRequest(record, { order: order(), ...choice })
    void moduleClick({ module: isDispatch ? 'CreateSubmitDelivery' : 'CreateSubmitOrder' })
    if (id && changesMerged(fields, order())) {
      if (!isHere()) endUnsaved(record)
      await agreeToAll()
    }
    // The form shows the order's current state, and saving it twice does no harm: no need to wait for a list.
    // A new order has no id: if the answer is lost it may exist, and the user is warned before the next try.
    goOnWith(id)
    const request = () => $api.call<{ id?: number | string }>(`${baseUrl}/order/edit/`, fields)
    const { data } = await underMask(() => submitChange(id, () => of.send(request)))
    return data?.id && `${baseUrl && 'e'}${String(data.id).replace(/^e/, '')}`
  }

  /** Closes the form and opens the dispatch view. */
  async function showCouriers(orderId: string) {
    // The dispatch page is behind the form, and loads the order again.
    if (refer === 'orderDelivery') return back()
    const page = 'OrderIndex'
    if (!dispatchesInPopup()) return router.replace(pageInput('orderDelivery', { orderId, page, known }))
    const off = router.afterEach(() => {
      off()
      void openDispatch({ id: orderId }, { page, known })
    })
    back()
  }

  /** Id of the order for which couriers are called next. */
  let dispatched: string | undefined
  const end = usePageEnd(() => {
    if (dispatched) return showCouriers(dispatched)
    $toast(SAVED)
    void moduleView({ module: 'OrderSubmitToast', custom: { qy_exposure_source: '订单首页' } })
    back()
  })

  async function save(isDispatch: boolean) {
    const record = form.getForm
    const isHere = onThisPage()
    check(record)
    const id = await form
      .save(() => send(isDispatch))
      .catch((error) => {
        // Who has closed a question, or was warned of a lost answer, knows.
        const isKnown = typeof error === 'string' || error instanceof Error
        if (isKnown || isHere()) throw error
        endUnsaved(record, error.message)
      })
    dispatched = (isDispatch && (mergedId || id)) || undefined
    if (!end()) $toast(dispatched ? `${SAVED}，尚未发单` : SAVED)
  }

  return {
    onSubmit: (isDispatch: boolean) => submit(() => save(isDispatch)),
    isSending: computed(() => isSending.value || !!form.saving),
  }
}
