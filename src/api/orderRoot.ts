import { API_ELEME } from '@/config/settings'

/**
 * The back end that holds an order. Ids of the second back end begin with "e", but its requests carry the id
 * without the "e": `$api.call(`${baseUrl}/order/detail/`, { id: orderId })`.
 */
export function orderRoot(id: string | number) {
  const text = String(id)
  const isEleme = text.startsWith('e')
  return { baseUrl: isEleme ? API_ELEME : '', orderId: isEleme ? text.slice(1) : text, isEleme }
}

/**
 * Order id, with the "e" of the second back end. In some replies of the service the "e" is missing, and only `tag`, the
 * sales platform's key beside the id, tells the back end: "eleme" is on the second one.
 */
export function fullOrderId(id?: string | number, tag = '') {
  const { orderId, isEleme } = orderRoot(id ?? '')
  const isOrder = orderId && Number(orderId) !== 0
  return isOrder ? `${isEleme || tag === 'eleme' ? 'e' : ''}${orderId}` : ''
}

/** The back end that holds the goods and reviews of an online shop, by its sales platform's key. */
export const goodsRoot = (tag: unknown) => (tag === 'eleme' ? API_ELEME : '')
