import { useRouter } from 'vue-router'
import { orderRoot } from '@/api/orderRoot'
import { prepareContext } from './context'
import { callCouriers, dispatchUnderWay } from './underWay'
import { useDispatchErrors } from './useDispatchErrors'
import { pageInput } from '@/composables/pageInput'
import { useSettingStore } from '@/store/modules/setting'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import type { Failure, Reply } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** Where a dispatch is opened from. */
interface DispatchOptions {
  /** Name of the page: what the dispatch reports goes under it. */
  page?: string
  /** A courier was called before, and another one is wanted all the same. */
  resend?: boolean
  /** The customer's real data, where they were revealed already. */
  orderInfo?: object
}

/** Opens the dispatch popup over whatever page is on show. Resolves once it was left; `resetOrder` tells of a dispatch. */
export const openDispatchPopup = (
  { id, ...order }: Pick<Order, 'id'> & Partial<Order>,
  { page, resend }: DispatchOptions = {},
) =>
  openSheet<void>((sheet) => ({
    component: () => import('./ComponentDelivery.vue'),
    options: { id, baseInfo: { id, ...order }, resend, parentName: page },
    events: { close: () => sheet.answer() },
    showHeader: false,
    closeOnClickOverlay: false,
    zIndex: level.sheet,
  })).catch(() => {})

interface Refusal {
  code?: number | string
  error_tips?: string
  message?: string
}

/** A provider can refuse in a reply that the service accepted. */
export function isRefused({ data }: Reply) {
  const { code, error_tips } = (data ?? {}) as Refusal
  return !!code && !!error_tips
}

/** Whether the couriers were called. If not, the user is told why. */
export function isDispatched(reply: Reply) {
  if (!isRefused(reply)) return true
  const { error_tips, message } = reply.data as Refusal
  void $confirmNew({ type: 'alert', title: message, message: error_tips, confirmBtnText: '我知道了' })
  return false
}

/** The ways from an order to its couriers. */
export function useDispatchEntry() {
  const router = useRouter()
  const { deliveryErrno } = useDispatchErrors()

  /** Opens the dispatch as the merchant likes it: on a page of its own, or in a popup, until that was left. */
  async function openDispatch(order: Pick<Order, 'id'>, options: DispatchOptions = {}) {
    const isPopup = Number(useSettingStore().getSettingConfig.delivery_display_mode) === 1
    prepareContext(order.id, isPopup ? 1 : 0)
    if (isPopup) return openDispatchPopup(order, options)
    const { page, resend, orderInfo } = options
    const input = { orderId: order.id, orderInfo, page, resend: resend ? 1 : undefined }
    await router.push(pageInput('orderDelivery', input))
  }

  /** Calls couriers as the merchant's settings say, without a question. Answers whether that worked. */
  async function quickSend(id: string) {
    if (dispatchUnderWay(id)) return false
    const { baseUrl, orderId } = orderRoot(id)
    try {
      const reply = await callCouriers(id, `${baseUrl}/delivery/quickSend/`, { id: orderId })
      if (!isDispatched(reply)) return false
    } catch (error) {
      void deliveryErrno(error as Failure)
      return false
    }
    $toast('一键下单成功')
    return true
  }

  return { openDispatch, quickSend }
}
