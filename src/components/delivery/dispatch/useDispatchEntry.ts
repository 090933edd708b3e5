import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { changeOrder, isChanging, submitChange } from '@/components/order/changeOrder'
import { prepareContext } from './context'
import { agreeToCall } from './lastLook'
import { columnStyle, rowStyle } from './style'
import { useDispatchErrors } from './useDispatchErrors'
import { pageInput } from '@/composables/pageInput'
import { useSettingStore } from '@/store/modules/setting'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import type { Fields } from '@/api/HttpRequest'
import type { Failure, Reply } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'
import { keepLoaded } from '@/utils/lazy'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** Where a dispatch is opened from. */
interface DispatchOptions {
  /** Name of the page that opens the dispatch: statistics are counted under it. */
  page?: string
  /** A repeated dispatch: the earlier courier may still be on the way, or have delivered the order. */
  resend?: boolean
  /** The page shows no called courier for the order. */
  isFirst?: boolean
  /** Opens the popup even if the merchant's setting says page. */
  inPopup?: boolean
  /** The customer's unmasked data, if the page has loaded them already. */
  orderInfo?: object
}

/** Kept after loading: a new import() takes until the next paint even for loaded code, so the popup would come late. */
export const loadDispatch = keepLoaded(() => import('./ComponentDelivery.vue'))

/**
 * Opens the dispatch popup over the current page. Resolves when the popup is closed, whether or not couriers
 * were called: the event `resetOrder` tells that.
 */
export const openDispatchPopup = (
  { id, ...order }: Pick<Order, 'id'> & Partial<Order>,
  { page, resend }: DispatchOptions = {},
) =>
  openSheet<void>((sheet) => ({
    component: loadDispatch,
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

/**
 * Whether couriers were called. A courier company can refuse although the service reports success: then a
 * dialog tells the user the reason.
 */
export function isDispatched({ data }: Reply) {
  const { code, error_tips, message } = (data ?? {}) as Refusal
  if (!code || !error_tips) return true
  void $confirmNew({ type: 'alert', title: message, message: error_tips, confirmBtnText: '我知道了' })
  return false
}

/** Sends a dispatch that the user has agreed to. Answers whether couriers were called. */
export const callCouriers = (id: string, url: string, fields: Fields, tag?: string) =>
  submitChange(id, async () => isDispatched(await $api.call(url, fields)), tag)

/** Calls couriers with one tap, without a dispatch view. Further taps do nothing until the list shows the couriers. */
export async function callAtOnce(id: string, path: string, fields: Fields = {}) {
  if (!isChanging(id)) await agreeToCall({ id })
  const { baseUrl, orderId } = orderRoot(id)
  return changeOrder(id, async () =>
    isDispatched(await $api.call(baseUrl + path, { id: orderId, ...fields })),
  )
}

/** Whether the merchant's setting opens the dispatch in a popup, not on a page of its own. */
export const dispatchesInPopup = () => Number(useSettingStore().getSettingConfig.delivery_display_mode) === 1

/** True while a dispatch view is being opened: further taps are ignored. */
let isOpening = false

/** Opens the dispatch of an order, or calls couriers for it at once. */
export function useDispatchEntry() {
  const router = useRouter()
  const { deliveryErrno } = useDispatchErrors()

  /** Opens the dispatch on a page or in a popup, as the merchant has set. Resolves when the popup is closed. */
  async function openDispatch(order: Pick<Order, 'id'>, options: DispatchOptions = {}) {
    if (isOpening) return
    isOpening = true
    const isPopup = options.inPopup || dispatchesInPopup()
    const { page, resend, isFirst = false, orderInfo } = options
    const input = { orderId: order.id, orderInfo, page, resend: resend ? 1 : undefined }
    try {
      await prepareContext(order.id, isPopup ? columnStyle : rowStyle, isFirst)
      if (!isPopup) await router.push(pageInput('orderDelivery', input))
    } finally {
      isOpening = false
    }
    if (isPopup) await openDispatchPopup(order, options)
  }

  /**
   * Calls the couriers that the merchant's settings choose. It only asks if a colleague has called some
   * meanwhile. Answers whether couriers were called.
   */
  async function quickSend(id: string) {
    try {
      if (!(await callAtOnce(id, '/delivery/quickSend/'))) return false
      $toast('一键下单成功')
      return true
    } catch (error) {
      void deliveryErrno(error as Failure)
      return false
    }
  }

  return { openDispatch, quickSend }
}
