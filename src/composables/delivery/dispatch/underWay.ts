import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'

/** Dispatches that wait for their answer, by full order id. The view that sent one may be gone. */
const underWay = new Map<string, Promise<void>>()

/** Settles when the order's dispatch has ended in whatever way; nothing when none is under way. */
export const dispatchUnderWay = (orderId: string) => underWay.get(orderId)

/** Sends a dispatch, so that every other way to the order's couriers knows of it. */
export function callCouriers<T>(orderId: string, url: string, fields: Fields) {
  const call = $api.call<T>(url, fields)
  const end = () => void underWay.delete(orderId)
  underWay.set(orderId, call.then(end, end))
  return call
}
