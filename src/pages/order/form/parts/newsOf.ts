import type { OrderFormRecord } from '@/types/orderForm'

/** Fields that belong together: if the user has changed one, a colleague's changes to all of them are ignored. */
const together = [
  ['map_address', 'address', 'longitude', 'latitude', 'gcj02_longitude', 'gcj02_latitude'],
  ['phone', 'phone_ext'],
  ['delivery_type', 'delivery_time', 'delivery_end'],
]

/** The fields that a colleague has changed since the order was loaded, except those changed here too. */
export function newsOf(form: OrderFormRecord, former: OrderFormRecord, now: OrderFormRecord) {
  const single = Object.keys(now).filter((field) => !together.flat().includes(field))
  const isSame = (one: OrderFormRecord, other: OrderFormRecord) => (field: string) =>
    JSON.stringify(one[field]) === JSON.stringify(other[field])
  const news = [...together, ...single.map((field) => [field])].filter(
    (fields) => !fields.every(isSame(former, now)) && fields.every(isSame(form, former)),
  )
  return Object.fromEntries(news.flat().map((field) => [field, now[field]]))
}
