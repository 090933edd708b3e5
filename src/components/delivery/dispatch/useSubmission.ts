import { computed, ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import { goOnWith, orderChanged, submitChange } from '@/components/order/changeOrder'
import { callCouriers } from './useDispatchEntry'
import { pageInput } from '@/composables/pageInput'
import type { DispatchRider } from '@/types/courier'
import type { DispatchContext, DispatchEntry } from '@/types/delivery'
import type { Failure } from '@/types/reply'
import { deepClone } from '@/utils/data'
import { onThisView } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { Metric } from '@/utils/metric'
import { $toast, underMask } from '@/utils/toast'
import { readKnown } from './knownCouriers'
import { agreeToCall, type OrderMoved } from './lastLook'
import { isAgent } from './offers'
import { agree, showHint } from './questions'
import { ACCOUNT_EMPTY, type DispatchForm } from './quotes'
import { refusalIn, showRefusal, type Refusal } from './refusals'
import { agentRequest, dispatchRequest } from './requests'
import { isGrabbing } from './selection'
import type { DispatchStyle } from './style'
import type { ProviderAccounts } from './useProviderAccounts'

const METRIC = 'send_app_delivery_submit'

interface Inputs {
  /** Order id, with the "e" of the second back end. */
  orderId: string
  style: DispatchStyle
  resend: boolean
  /** The called couriers that need no question (`knownCouriers.ts`). */
  known: () => string | undefined
  context: () => DispatchContext
  form: DispatchForm
  chosen: () => DispatchEntry[]
  /** Stops the prices that are still missing, until the dispatch has failed. */
  pausePrices: () => void
  resumePrices: () => void
  isDisabled: () => boolean
  /** The order as a call expects it to be still. */
  loaded: () => DispatchContext
  /** Loads the dispatch anew with the same choice, for a user who was told why. Gives what he has to choose again. */
  showLatest: () => Promise<string[]>
  accounts: ProviderAccounts
  view: (module: string) => void
  /** Runs once couriers were called. */
  onSent: () => void
}

/** Calls the ticked courier companies. Further taps are ignored until the running dispatch has ended. */
export function useSubmission(inputs: Inputs) {
  const { orderId, style, resend, known, context, form, chosen, isDisabled, accounts, view, onSent } = inputs
  const { pausePrices, resumePrices, loaded, showLatest } = inputs
  const router = useRouter()
  const { riderSelector, deliveryErrno, tellUnsent } = useDeliveryPickers()
  const isSending = ref(false)
  const isDone = ref(false)
  const hasTried = ref(false)
  /** True from the tap until all questions and requests have ended; stays true once couriers were called. */
  let isTaken = false

  const whom = computed(() =>
    chosen()
      .map(({ tag, id }) => `${tag} ${id}`)
      .join(),
  )
  // After a failed try the button reads "发起配送". Another choice resets that on the page, not in the popup.
  watch(whom, () => (hasTried.value &&= !!style.mode))

  /** Whether one of the merchant's own riders must be named. Without `dispatch_type`, only the page asks. */
  const needsRider = (entries: DispatchEntry[]) => {
    const rider = entries.find(({ tag }) => tag === 'rider')
    return !!rider && !isGrabbing(rider) && (!style.mode || rider.dispatch_type !== undefined)
  }

  /** Shows the hints and questions for a single courier company. False if it isn't to be called now. */
  async function mayCall(entry: DispatchEntry) {
    const { id, tag, type, name, url, amount } = entry
    if (Number(type) === 999 && tag === 'qvr') {
      accounts.bindLogistic(url)
      return false
    }
    if (!style.mode) {
      if (Number(type) === 1 && amount === undefined) {
        $toast('当前配送计价失败，请联系客服！')
        return false
      }
      const isTaken = await showHint(tag)
      if (isTaken && tag === 'other') {
        void router.push(pageInput('logistic', { shop_id: context().shop_id }))
        return false
      }
      if (isTaken !== undefined) return true
    }
    if (!Number(id)) {
      // A no counts as a failed try.
      hasTried.value = true
      await agree(`确定使用${escapeText(name)}方式？`)
    }
    return true
  }

  /** A colleague has moved the order. This also closes the sheet of riders, who were chosen for the former one. */
  async function showMoved(reason: Partial<OrderMoved>) {
    orderChanged(orderId)
    goOnWith(orderId)
    const lost = await showLatest()
    if (lost.length) reason.message = `${reason.moved}已修改，请重新选择${lost.join('、')}`
  }

  /**
   * Calls the couriers with `request`. If some were called unnoticed, by a colleague or by a dispatch that got no answer,
   * the user is told before, and asked whether to go on. Meanwhile nothing on show can be changed: it wouldn't be sent.
   */
  const callCovered = (entries: DispatchEntry[], request: () => Promise<boolean>) =>
    underMask(async () => {
      isSending.value = true
      const chosen = entries.map(({ name }) => name)
      const seen = { id: orderId, logistic: readKnown(known()), loaded: loaded() }
      await agreeToCall({ ...seen, chosen }).catch(async (reason: Partial<OrderMoved>) => {
        isSending.value = false
        if (reason.moved) await showMoved(reason)
        throw reason
      })
      return request()
    })

  /** Asks all questions about the choice. `rider`: was chosen in the sheet, which stays open after a failed dispatch. */
  async function maySend(entries: DispatchEntry[], rider?: DispatchRider) {
    const [first] = entries
    if (!first) {
      $toast('请选择配送')
      return false
    }
    if (needsRider(entries)) {
      const { shop_id: shopId = '' } = context()
      const question = { orderId: orderRoot(orderId).orderId, shopId, rider: form.rider, again: doSubmit }
      form.rider = rider ?? (await riderSelector(question))
    }
    return entries.length > 1 || mayCall(first)
  }

  function report(
    status: 'start' | 'success' | 'fail',
    reason: { errorCode?: string; errorMsg?: string } = {},
  ) {
    const { name: page, deliveryMode } = style
    Metric.setMetric(METRIC, { methodKey: METRIC, status, deliveryMode, page, ...reason })
  }

  function fail(error: Failure): never {
    report('fail', { errorCode: String(error.errno ?? ''), errorMsg: error.message ?? '' })
    view('DeliveryOrderError')
    throw error
  }

  async function explain(error: Failure, entries: DispatchEntry[]) {
    const errno = Number(error.errno)
    const isPoor = errno === ACCOUNT_EMPTY
    // The dispatch page only toasts most reasons. An empty account has its own dialog, which opens below.
    if (style.mode || errno === 8101) await deliveryErrno(error)
    else if (!isPoor) showFailure(error)
    if (isPoor) accounts.noSufficientBalance(entries.length > 1 ? undefined : entries[0], error.message)
  }

  /** Answers whether couriers were called. */
  function send(entries: DispatchEntry[]) {
    const dispatch = { orderId, entries, form, resend, status: context().status }
    const { url, fields } = dispatchRequest(dispatch, style)
    async function call() {
      report('start')
      const refusal = refusalIn(await $api.call<Refusal>(url, fields).catch(fail))
      if (!refusal) {
        report('success')
        return true
      }
      report('fail', { errorCode: String(refusal.code), errorMsg: refusal.error_tips })
      showRefusal(refusal)
      return false
    }
    return submitChange(orderId, call, context().channel_tag)
  }

  /** Dispatches through an intermediary, who chooses the couriers if nothing is ticked on the page. */
  async function sendAgent(entries: DispatchEntry[]) {
    if (!entries.length && style.mode) {
      $toast('请选择配送')
      return false
    }
    return callCovered(entries, () => {
      const { url, fields } = agentRequest(orderId, entries, form)
      return callCouriers(orderId, url, fields, context().channel_tag)
    })
  }

  async function dispatch(entries: DispatchEntry[], rider?: DispatchRider) {
    if (isAgent(context())) return sendAgent(entries)
    const isHere = onThisView()
    if (!(await maySend(entries, rider))) return false
    try {
      const isDone = await callCovered(entries, () => send(entries))
      if (isDone) view('DeliveryOrderSuccess')
      return isDone
    } catch (error) {
      if (isHere()) await explain(error as Failure, entries)
      else tellUnsent(error as Failure, [orderId])
      return false
    }
  }

  async function doSubmit(rider?: DispatchRider) {
    if (isTaken || isDisabled()) return
    isTaken = true
    // Sends the choice as it is now, even if it changes while a question is open.
    const entries = deepClone(chosen())
    if (entries.length) pausePrices()
    try {
      isDone.value = await dispatch(entries, rider)
      if (isDone.value) {
        $toast('配送下单成功')
        return onSent()
      }
    } catch (error) {
      showFailure(error)
    }
    resumePrices()
    isTaken = false
    hasTried.value ||= isSending.value
    isSending.value = false
  }

  const submitStr = computed(() => {
    if (isSending.value) return '正在提交...'
    if (needsRider(chosen())) return '选择配送员'
    return hasTried.value ? '发起配送' : style.submitText
  })

  /** Couriers are being called. Who closes the view now could believe that none will come. */
  const isCalling = computed(() => isSending.value && !isDone.value)

  return { isSending, isCalling, submitStr, doSubmit }
}
