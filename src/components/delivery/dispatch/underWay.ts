import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import type { Failure } from '@/types/reply'

/** Dispatches that wait for their answer, by full order id. The view that sent one may be gone. */
const underWay = new Map<string, Promise<void>>()
/** Full ids of orders whose last dispatch had no answer. */
const lost = new Set<string>()

/** Settles when the order's dispatch has ended in whatever way; nothing when none is under way. */
export const dispatchUnderWay = (orderId: string) => underWay.get(orderId)

/** Whether couriers may have been called without anybody having been told. */
export const mayBeCalled = (orderId: string) => underWay.has(orderId) || lost.has(orderId)

/** Sends a dispatch, so that every other way to the order's couriers knows of it. */
export function callCouriers<T>(orderId: string, url: string, fields: Fields) {
  const end = ({ errno }: Failure) => {
    underWay.delete(orderId)
    if (errno === undefined) lost.add(orderId)
    else lost.delete(orderId)
  }
  const call = $api.call<T>(url, fields)
  underWay.set(
    orderId,
    call.then(() => end({ errno: 1 }), end),
  )
  return call
}
