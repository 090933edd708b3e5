import type { GoodsLine, OrderFormRecord } from '@/types/orderForm'

/** The form takes over only the fields that it knows. What is null would go back to the service as a text. */
export function takeFields(form: OrderFormRecord, given: object) {
  for (const [field, value] of Object.entries(given)) {
    if (field in form && value !== null && value !== undefined) form[field] = value
  }
}

/** A stored order names its goods otherwise, and may hold them as JSON text. */
export function linesOf(goods: unknown) {
  const lines = typeof goods === 'string' ? JSON.parse(goods || '[]') : goods
  return ((lines ?? []) as (GoodsLine & { goods_name?: string })[]).map((line) => ({
    ...line,
    name: line.goods_name ?? line.name,
  }))
}

/** A copied number comes with blanks, dashes and the country's code; the field holds eleven digits. */
export const pastedPhone = (text: string) => text.replace(/[\s-]/g, '').replace(/^\+86/, '').slice(0, 11)
