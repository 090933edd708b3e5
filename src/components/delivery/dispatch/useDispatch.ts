import { computed, onScopeDispose, reactive, ref, watch, type Ref } from 'vue'
import { showFailure } from '@/api'
import { useStatistic } from '@/composables/useStatistic'
import { useAccountStore } from '@/store/modules/account'
import type { DispatchContext } from '@/types/delivery'
import { currentDay } from '@/utils/currentDay'
import { underMask } from '@/utils/toast'
import { getContext, takePrepared } from './context'
import { knownSince } from './knownCouriers'
import { createOffer, isAgent as isAgentOrder } from './offers'
import { isQuoted } from './selection'
import type { DispatchStyle } from './style'
import { useAppointedCourier } from './useAppointedCourier'
import { useDispatchExtras } from './useDispatchExtras'
import { useDispatchNotice } from './useDispatchNotice'
import { useProviderAccounts } from './useProviderAccounts'
import { useProviderTap } from './useProviderTap'
import { useSubmission } from './useSubmission'

export interface DispatchInputs {
  /** Order id, with the "e" of the second back end. */
  orderId: string
  /** Name of the page that opened the dispatch: its statistics are counted under that page. */
  page?: string
  /** A repeated dispatch: the earlier courier may still be on the way, or have delivered the order. */
  resend?: boolean
  /** The called couriers that need no question (`knownCouriers.ts`). */
  known?: Ref<string | undefined>
  /** Runs once couriers were called: the view closes. */
  onSent: () => void
  /** Runs when a button of the service's notice has switched from page to popup: then the popup opens. */
  onModeChanged?: () => void
}

/** The dispatch of one order: courier companies with prices, the user's entries, and the final request. */
export function useDispatch(style: DispatchStyle, inputs: DispatchInputs) {
  const { orderId, page = '', resend = false, known = ref(), onSent, onModeChanged = () => {} } = inputs
  const { moduleClick, moduleView } = useStatistic(page)
  const click = (module: string) => void moduleClick({ module })
  const view = (module: string) => void moduleView({ module, custom: { qy_exposure_source: '订单首页' } })

  const deliveryDetail = ref<DispatchContext>({})
  const context = () => deliveryDetail.value
  const isAgent = computed(() => isAgentOrder(deliveryDetail.value))
  /** The list of courier companies has loaded. */
  const hasRequest = ref(false)
  const isFailed = ref(false)

  const early = takePrepared(orderId, style)
  const offer = early.offer ?? createOffer(orderId, style)
  const { form, providers } = offer
  let isOpen = true
  onScopeDispose(() => {
    isOpen = false
    offer.close()
  })
  const accounts = useProviderAccounts(context, style)
  const { openAppoint } = useAppointedCourier(context, click, providers)
  const notices = useDispatchNotice({ style, context, click, view, onModeChanged, reload })
  const notice = () => notices.notice.value
  const taps = useProviderTap({ style, providers, accounts, openAppoint, notice, click })

  /** All prices were requested, and statistics must be told once they are there. */
  let isUntold = false
  const { isPricing } = providers
  function tellPriced() {
    if (!isUntold || isPricing.value) return
    isUntold = false
    view('DeliverySendInfo')
  }
  watch(isPricing, tellPriced)

  function requote(kind: Parameters<typeof providers.requote>[0]) {
    if (isAgent.value) return
    providers.requote(kind)
    isUntold ||= style.choosesAnew && isPricing.value
  }
  const extras = useDispatchExtras({ context, form, style, requote, click })

  const account = useAccountStore()
  const isDisabled = computed(() => {
    const { entries, chosen } = providers
    const isPriceOpen = chosen.value.some(({ asked }) => asked)
    return !hasRequest.value || !entries.value.length || isPriceOpen || !account.supportOrderDelivery
  })

  /**
   * The order as a call expects it to be still: a copy of the service's answer, as the customer's unmasked data are
   * written into `deliveryDetail`.
   */
  let loaded: DispatchContext = {}
  const submission = useSubmission({
    orderId,
    style,
    resend,
    known: () => known.value,
    context,
    form,
    chosen: () => (isAgent.value ? providers.ticked : providers.chosen).value,
    pausePrices() {
      providers.keepChoice()
      providers.pausePrices()
    },
    resumePrices: () => isOpen && providers.resumePrices(),
    isDisabled: () => isDisabled.value,
    loaded: () => loaded,
    async showLatest() {
      const former = providers.ticked.value
      const { shop_id } = context()
      if (!(await reload())) return []
      // Should the service always tell the order otherwise before a call, the user could never send it.
      loaded = {}
      const isSameShop = context().shop_id === shop_id
      if (!isSameShop) form.rider = {}
      return providers.tickAgain(former, isSameShop)
    },
    accounts,
    view,
    onSent,
  })

  async function take(detail: DispatchContext) {
    loaded = { ...detail }
    deliveryDetail.value = detail
    known.value = knownSince(known.value, detail)
    notices.takeNotice(detail.notify_info)
    const opening = detail === early.answer ? early.opened : offer.open(detail)
    if (opening) await opening
    hasRequest.value = true
    isUntold = !isAgent.value && providers.entries.value.some(isQuoted)
    tellPriced()
  }

  async function loading(done: Promise<unknown>) {
    isFailed.value = false
    try {
      await done
    } catch (error) {
      isFailed.value = true
      if (isOpen) showFailure(error)
    }
    return isOpen && !isFailed.value
  }
  const load = (asked = getContext(orderId, style.mode)) =>
    loading(asked.then((detail) => (detail && isOpen ? take(detail) : undefined)))

  /**
   * Answers whether the latest state is on show; once the dispatch has closed, it loads nothing. The answer brings new
   * entries without the user's ticks: under the mask, nobody can tick the old ones meanwhile.
   */
  async function reload() {
    return isOpen && underMask(() => load())
  }

  // Both texts name the day on which the order is due. What the user has chosen stays.
  watch(currentDay, () =>
    getContext(orderId, style.mode)
      .then(
        (now) => now && Object.assign(deliveryDetail.value, { tips: now.tips, remain_time: now.remain_time }),
      )
      .catch(() => {}),
  )

  // If `prepareContext` already has the answer, it is shown at once.
  void (early.answer ? loading(take(early.answer)) : load(early.asked))

  return reactive({
    style,
    orderId,
    deliveryDetail,
    isAgent,
    form,
    hasRequest,
    isFailed,
    isDisabled,
    load: reload,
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
