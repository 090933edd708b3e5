import { API_ELEME } from '@/config/settings'

/**
 * Where an order lives. One whose id begins with "e" is on the second back end, whose requests carry the id
 * without the "e": `$api.call(`${baseUrl}/order/detail/`, { id: orderId })`.
 */
export function orderRoot(id: string | number) {
  const text = String(id)
  const isEleme = text.startsWith('e')
  return { baseUrl: isEleme ? API_ELEME : '', orderId: isEleme ? text.slice(1) : text, isEleme }
}

/** The full id of an order that the service names beside its platform's key, where the "e" can be missing. */
export function fullOrderId(id?: string | number, tag = '') {
  const { orderId, isEleme } = orderRoot(id ?? '')
  const isOrder = orderId && Number(orderId) !== 0
  return isOrder ? `${isEleme || tag === 'eleme' ? 'e' : ''}${orderId}` : ''
}

/** Where the goods and reviews of an online shop are kept, by the key of its platform. */
export const goodsRoot = (tag: unknown) => (tag === 'eleme' ? API_ELEME : '')
