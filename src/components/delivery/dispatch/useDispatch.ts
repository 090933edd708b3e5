import { computed, reactive, ref, watch } from 'vue'
import { showFailure } from '@/api'
import { useStatistic } from '@/composables/useStatistic'
import { useAccountStore } from '@/store/modules/account'
import type { DispatchContext } from '@/types/delivery'
import { getContext, takePrepared } from './context'
import { createOffer, isAgent as isAgentOrder } from './offers'
import type { DispatchStyle } from './style'
import { useAppointedCourier } from './useAppointedCourier'
import { useDispatchExtras } from './useDispatchExtras'
import { useDispatchNotice } from './useDispatchNotice'
import { useProviderAccounts } from './useProviderAccounts'
import { useProviderTap } from './useProviderTap'
import { useSubmission } from './useSubmission'

export interface DispatchInputs {
  /** With the "e" of the second back end. */
  orderId: string
  /** Name of the page that opened it: what happens here is reported under it. */
  page?: string
  /** A courier was called before, and another one is wanted all the same. */
  resend?: boolean
  /** Couriers were called: the view ends. */
  onSent: () => void
  /** A notice has changed how the merchant dispatches: the other look opens. */
  onModeChanged?: () => void
}

/** One order's way to a courier: who could take it and for how much, what goes with it, and the call itself. */
export function useDispatch(style: DispatchStyle, inputs: DispatchInputs) {
  const { orderId, page = '', resend = false, onSent, onModeChanged = () => {} } = inputs
  const { moduleClick, moduleView } = useStatistic(page)
  const click = (module: string) => void moduleClick({ module })
  const view = (module: string) => void moduleView({ module, custom: { qy_exposure_source: '订单首页' } })

  const deliveryDetail = ref<DispatchContext>({})
  const context = () => deliveryDetail.value
  const isAgent = computed(() => isAgentOrder(deliveryDetail.value))
  /** It is known who could take the order. */
  const hasRequest = ref(false)
  const isFailed = ref(false)

  const early = takePrepared(orderId, style)
  const offer = early.offer ?? createOffer(orderId, style)
  const { form, providers } = offer
  const accounts = useProviderAccounts(context, style)
  const { openAppoint } = useAppointedCourier(context, click)
  const notices = useDispatchNotice({ style, context, click, view, onModeChanged, reload: () => load() })
  const notice = () => notices.notice.value
  const taps = useProviderTap({ style, providers, accounts, openAppoint, notice, click })
  const requote: typeof providers.requote = (kind) => isAgent.value || providers.requote(kind)
  const extras = useDispatchExtras({ context, form, style, requote, click })

  const account = useAccountStore()
  const isDisabled = computed(() => {
    const { entries, chosen } = providers
    const isPriceOpen = chosen.value.some(({ asked }) => asked)
    return !hasRequest.value || !entries.value.length || isPriceOpen || !account.supportOrderDelivery
  })

  const submission = useSubmission({
    orderId,
    style,
    resend,
    isFirst: !!early.isFirst,
    context,
    form,
    chosen: () => (isAgent.value ? providers.ticked : providers.chosen).value,
    isDisabled: () => isDisabled.value,
    accounts,
    view,
    onSent,
  })

  async function take(detail: DispatchContext) {
    deliveryDetail.value = detail
    notices.takeNotice(detail.notify_info)
    const opening = detail === early.answer ? early.opened : offer.open(detail)
    if (opening) await opening
    hasRequest.value = true
  }

  async function loading(done: Promise<unknown>) {
    isFailed.value = false
    try {
      await done
    } catch (error) {
      isFailed.value = true
      showFailure(error)
    }
  }
  const load = (asked = getContext(orderId, style.mode)) =>
    loading(asked.then((detail) => detail && take(detail)))

  // An answer that is here already is shown at once.
  void (early.answer ? loading(take(early.answer)) : load(early.asked))

  const isPriced = computed(() => hasRequest.value && !providers.isPricing.value)
  const tellPriced = () => view('DeliverySendInfo')
  if (isPriced.value) tellPriced()
  else watch(isPriced, tellPriced, { once: true })

  return reactive({
    style,
    orderId,
    deliveryDetail,
    isAgent,
    form,
    hasRequest,
    isFailed,
    isDisabled,
    load: () => load(),
    click,
    openAppoint,
    ...providers,
    ...notices,
    ...taps,
    ...extras,
    ...submission,
  })
}

export type Dispatch = ReturnType<typeof useDispatch>
