import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { holdOrder, orderChanged } from '@/components/order/changeOrder'
import type { Failure } from '@/types/reply'

/** Dispatches that wait for their answer, by full order id. The view that sent one may be gone. */
const underWay = new Map<string, Promise<void>>()
/** Full ids of orders whose last dispatch had no answer. */
const lost = new Set<string>()

/** Settles when the order's dispatch has ended in whatever way; nothing when none is under way. */
export const dispatchUnderWay = (orderId: string) => underWay.get(orderId)

/** Whether couriers may have been called without anybody having been told. */
export const mayBeCalled = (orderId: string) => underWay.has(orderId) || lost.has(orderId)

/** Whether a call had no answer: what it asked for may have been done all the same. */
export const isUnanswered = ({ errno, status }: Failure) => (errno ?? status) === undefined

/**
 * Sends a dispatch, so that every other way to the order's couriers knows of it. The order takes no other change until
 * the answer has come; without one, not until a list shows whether somebody was called.
 */
export function callCouriers<T>(orderId: string, url: string, fields: Fields) {
  const end = (reply: Failure) => {
    underWay.delete(orderId)
    if (!isUnanswered(reply)) return void lost.delete(orderId)
    lost.add(orderId)
    orderChanged(orderId)
  }
  const call = $api.call<T>(url, fields)
  const ending = call.then(() => end({ errno: 1 }), end)
  underWay.set(orderId, ending)
  void holdOrder(orderId, () => ending)
  return call
}
