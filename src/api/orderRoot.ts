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

/** Where the goods of an online shop are kept, by the key of its platform. */
export const goodsRoot = (tag: unknown) => (tag === 'eleme' ? API_ELEME : '')
