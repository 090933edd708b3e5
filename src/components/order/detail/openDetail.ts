import { useRouter } from 'vue-router'
import { pageInput } from '@/composables/pageInput'
import type { Order } from '@/types/order'
import { askOrderDetail } from './loadOrderDetail'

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

/** The order that the opener has on show. */
let shown: Order | undefined

/** The record that an order's page can start with: given once, as it is older with every minute. */
export function takeShown(id?: string) {
  const order = shown
  shown = undefined
  return order?.id === id ? order : undefined
}

/** Opens the page of an order that is on show, which asks for the rest with the tap. */
export function useDetailEntry() {
  const router = useRouter()
  return async (order: Order, from: Pick<DetailInput, 'page' | 'entry' | 'orderInfo'>) => {
    void askOrderDetail({ orderId: order.id })
    shown = order
    await router.push(pageInput('orderDetail', { orderId: order.id, ...from }))
  }
}
