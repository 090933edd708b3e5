import { useRouter } from 'vue-router'
import { pageInput } from '@/composables/pageInput'
import { orderAsked } from '@/components/order/changeOrder'
import type { Order } from '@/types/order'
import type { OrderDetail } from '@/types/orderDetail'
import { wait } from '@/utils/timing'
import { loadOrderDetail } from './loadOrderDetail'

/** What the page of an order is given. */
export interface DetailInput {
  /** The full id. */
  orderId?: string
  /** Of the order's ticket, in place of the id. */
  barcode?: string
  /** Name of the page that opened it: what happens here is reported under it. */
  page?: string
  /** From where it was opened, where that decides what may be done. */
  entry?: string
  /** The customer's real data, where they were revealed already. */
  orderInfo?: object
  /** It is opened to see where the courier is. */
  mapFull?: unknown
}

interface Opening {
  /** The order as its opener has it on show. */
  known: Order
  loading: Promise<OrderDetail>
  /** All about the order, once it has come. */
  whole?: OrderDetail
  /** To be called when that stands on the screen. */
  tell: () => void
}
let opening: Opening | undefined

/** Milliseconds that nobody feels. */
const SOON = 40
/** Later than this what was asked for is too old for a page. */
const FRESH = 2000

/** What was prepared for the page of this order: given once. */
export function takeOpening(id?: string) {
  const last = opening
  opening = undefined
  return last?.known.id === id ? last : undefined
}

/** A double tap means one page. */
let isEntering = false

/** Opens the page of an order that is on show: the rest of it is asked for with the tap. */
export function useDetailEntry() {
  const router = useRouter()
  return async (known: Order, from: Pick<DetailInput, 'page' | 'entry' | 'orderInfo'>) => {
    if (isEntering) return
    isEntering = true
    const { id: orderId } = known
    const next: Opening = { known, tell: orderAsked(orderId), loading: loadOrderDetail({ orderId }) }
    next.loading.then(
      (whole) => (next.whole = whole),
      () => {},
    )
    opening = next
    setTimeout(() => opening === next && (opening = undefined), FRESH)
    // Drawn twice, the page would take longer than a quick answer.
    await Promise.race([next.loading.catch(() => {}), wait(SOON)])
    await router.push(pageInput('orderDetail', { orderId, ...from })).finally(() => (isEntering = false))
  }
}
