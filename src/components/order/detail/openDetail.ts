import { useRouter } from 'vue-router'
import { pageInput } from '@/composables/pageInput'
import { orderAsked } from '@/components/order/changeOrder'
import type { Order } from '@/types/order'
import type { OrderDetail } from '@/types/orderDetail'
import { wait } from '@/utils/timing'
import { loadOrderDetail } from './loadOrderDetail'

/** The input of an order's page. */
export interface DetailInput {
  /** Order id, with the "e" of the second back end. */
  orderId?: string
  /** Barcode on the order's ticket, instead of the id. */
  barcode?: string
  /** Name of the page that opened this one, for the statistics. */
  page?: string
  /** Where the page was opened, if that decides which actions are allowed: "order_query" for 订单查询. */
  entry?: string
  /** The customer's unmasked data, if the page that opened this one has shown them. */
  orderInfo?: object
  /** Set if the user wants to see where the courier is: the map starts large. */
  mapFull?: unknown
}

interface Opening {
  /** The record of the tapped order. It may lack details. */
  known: Order
  loading: Promise<OrderDetail>
  /** The whole order, once it is loaded. */
  whole?: OrderDetail
  /** To be called once the whole order is on the screen. Only then can the user change it again: see `orderAsked`. */
  tell: () => void
}
let opening: Opening | undefined

/** A delay in milliseconds that the user doesn't notice. */
const SOON = 40
/** Milliseconds after which a prepared order is too old for its page. */
const FRESH = 2000

/** What was prepared for the page of this order. It can be taken only once. */
export function takeOpening(id?: string) {
  const last = opening
  opening = undefined
  return last?.known.id === id ? last : undefined
}

/** Set while a page opens, so that a double tap opens only one. */
let isEntering = false

/** Opens the page of an order that is on show. The tap also requests the whole order. */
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
    // Waits a moment for the reply: drawing the page twice would take longer than a quick answer.
    await Promise.race([next.loading.catch(() => {}), wait(SOON)])
    await router.push(pageInput('orderDetail', { orderId, ...from })).finally(() => (isEntering = false))
  }
}
