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
  /** Name of the page: what the dispatch reports goes under it. */
  page?: string
  /** A courier was called before, and another one is wanted all the same. */
  resend?: boolean
  /** As far as the page knows, nobody was called before. */
  isFirst?: boolean
  /** Whatever the merchant likes. */
  inPopup?: boolean
  /** The customer's real data, where they were revealed already. */
  orderInfo?: object
}

/** Kept: an import() of what is there already still comes after the next paint. */
export const loadDispatch = keepLoaded(() => import('./ComponentDelivery.vue'))

/** Opens the dispatch popup over whatever page is on show. Resolves once it was left; `resetOrder` tells of a dispatch. */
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
 * Whether the couriers were called. A provider can refuse in a reply that the service accepted: then the user is
 * told why.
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

/** Calls somebody with one tap. Further taps do nothing until the list shows who comes. */
export async function callAtOnce(id: string, path: string, fields: Fields = {}) {
  if (!isChanging(id)) await agreeToCall({ id })
  const { baseUrl, orderId } = orderRoot(id)
  return changeOrder(id, async () =>
    isDispatched(await $api.call(baseUrl + path, { id: orderId, ...fields })),
  )
}

/** Whether the merchant likes the dispatch in a popup, not on a page of its own. */
export const dispatchesInPopup = () => Number(useSettingStore().getSettingConfig.delivery_display_mode) === 1

/** A second tap while the view is still to come means the same. */
let isOpening = false

/** The ways from an order to its couriers. */
export function useDispatchEntry() {
  const router = useRouter()
  const { deliveryErrno } = useDispatchErrors()

  /** Opens the dispatch as the merchant likes it: on a page of its own, or in a popup, until that was left. */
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
   * Calls couriers as the merchant's settings say, without a question unless a colleague was faster. Answers whether they
   * were called.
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
