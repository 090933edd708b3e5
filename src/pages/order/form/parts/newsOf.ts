import type { OrderFormRecord } from '@/types/orderForm'

/** Whoever changes one of these has seen the others. */
const together = [
  ['map_address', 'address', 'longitude', 'latitude', 'gcj02_longitude', 'gcj02_latitude'],
  ['phone', 'phone_ext'],
  ['delivery_type', 'delivery_time', 'delivery_end'],
]

/** What has changed of an order since it was put into the form, but for what was changed in the form too. */
export function newsOf(form: OrderFormRecord, former: OrderFormRecord, now: OrderFormRecord) {
  const single = Object.keys(now).filter((field) => !together.flat().includes(field))
  const isSame = (one: OrderFormRecord, other: OrderFormRecord) => (field: string) =>
    JSON.stringify(one[field]) === JSON.stringify(other[field])
  const news = [...together, ...single.map((field) => [field])].filter(
    (fields) => !fields.every(isSame(former, now)) && fields.every(isSame(form, former)),
  )
  return Object.fromEntries(news.flat().map((field) => [field, now[field]]))
}
