import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { changeOrder, isChanging, submitChange } from '@/components/order/changeOrder'
import { prepareContext } from './context'
import { knownFrom } from './knownCouriers'
import { agreeToCall } from './lastLook'
import { refusalIn, showRefusal } from './refusals'
import { columnStyle, rowStyle } from './style'
import { useDispatchErrors } from './useDispatchErrors'
import { pageInput } from '@/composables/pageInput'
import { useSettingStore } from '@/store/modules/setting'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import type { Fields } from '@/api/HttpRequest'
import type { Failure } from '@/types/reply'
import { onThisView } from '@/utils/layers'
import { keepLoaded } from '@/utils/lazy'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** Where a dispatch is opened from. */
interface DispatchOptions {
  /** Name of the page that opens the dispatch: statistics are counted under it. */
  page?: string
  /** A repeated dispatch: the earlier courier may still be on the way, or have delivered the order. */
  resend?: boolean
  /** The called couriers that need no question (`knownCouriers.ts`); by default as the order was shown. */
  known?: string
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
  { page, resend, known }: DispatchOptions = {},
) =>
  openSheet<void>((sheet) => ({
    component: loadDispatch,
    options: { id, baseInfo: { id, ...order }, resend, known, parentName: page },
    events: { close: () => sheet.answer() },
    showHeader: false,
    closeOnClickOverlay: false,
    zIndex: level.sheet,
  })).catch(() => {})

/** Answers whether couriers were called. If a courier company has refused, the user is told why. */
async function send(url: string, fields: Fields) {
  const refusal = refusalIn(await $api.call(url, fields))
  if (refusal) showRefusal(refusal)
  return !refusal
}

/** Sends a dispatch of one or several orders that the user has agreed to. Answers whether couriers were called. */
export const callCouriers = (id: string | string[], url: string, fields: Fields, tag?: string) =>
  submitChange(id, () => send(url, fields), tag)

/** Calls couriers with one tap, without a dispatch view. Further taps do nothing until the list shows the couriers. */
export async function callAtOnce(id: string, path: string, fields: Fields = {}) {
  if (!isChanging(id)) await agreeToCall({ id })
  const { baseUrl, orderId } = orderRoot(id)
  return changeOrder(id, () => send(baseUrl + path, { id: orderId, ...fields }))
}

/** Whether the merchant's setting opens the dispatch in a popup, not on a page of its own. */
export const dispatchesInPopup = () => Number(useSettingStore().getSettingConfig.delivery_display_mode) === 1

/** True while a dispatch view is being opened: further taps are ignored. */
let isOpening = false

/** Opens the dispatch of an order, or calls couriers for it at once. */
export function useDispatchEntry() {
  const router = useRouter()
  const { deliveryErrno, tellUnsent } = useDispatchErrors()

  /** Opens the dispatch on a page or in a popup, as the merchant has set. Resolves when the popup is closed. */
  async function openDispatch(order: Pick<Order, 'id'> & Partial<Order>, options: DispatchOptions = {}) {
    if (isOpening) return
    isOpening = true
    const isPopup = options.inPopup || dispatchesInPopup()
    const { page, resend, orderInfo, known = knownFrom(order) } = options
    const input = { orderId: order.id, orderInfo, page, known, resend: resend ? 1 : undefined }
    try {
      await prepareContext(order.id, isPopup ? columnStyle : rowStyle)
      if (!isPopup) await router.push(pageInput('orderDelivery', input))
    } finally {
      isOpening = false
    }
    if (isPopup) await openDispatchPopup(order, { ...options, known })
  }

  /**
   * Calls the couriers that the merchant's settings choose. It only asks if a colleague has called some
   * meanwhile. Answers whether couriers were called.
   */
  async function quickSend(id: string) {
    const isHere = onThisView()
    try {
      if (!(await callAtOnce(id, '/delivery/quickSend/'))) return false
      $toast('一键下单成功')
      return true
    } catch (error) {
      if (isHere()) void deliveryErrno(error as Failure)
      else tellUnsent(error as Failure, [id])
      return false
    }
  }

  return { openDispatch, quickSend }
}
