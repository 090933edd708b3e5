import type { Order } from '@/types/order'

type PhoneField = 'phone' | 'backup_phone' | 'phone_extend'

export interface PhoneEntry {
  name: string
  desc?: string
  phone: string
  /** The field with this number in the customer's unmasked data. */
  field: PhoneField
}

export type PhoneRecord = Pick<Order, 'id' | PhoneField> &
  Partial<Pick<Order, 'delivery_type' | 'origin_delivery_type'>>

/** Shown instead of a number for an order that a booker passed on, until its photos are approved or it is accepted. */
const hints = ['返图后可见', '接单后可见']

/** The numbers under which an order's customer can be reached. */
export function phoneEntries(order: PhoneRecord): PhoneEntry[] {
  const textOf = (field: PhoneField) => String(order[field] ?? '')
  const [phone, backup_phone, phone_extend] = [
    textOf('phone'),
    textOf('backup_phone'),
    textOf('phone_extend'),
  ]
  const entries: PhoneEntry[] = [
    { name: phone.includes('_') ? '虚拟号码' : '手机号码', phone, field: 'phone' },
  ]
  if (backup_phone) entries.push({ name: '备用号码', phone: backup_phone, field: 'backup_phone' })
  if (phone_extend && phone_extend !== phone) {
    entries.push({ name: '预订人电话', phone: phone_extend, field: 'phone_extend' })
  }
  const isExtra = [order.delivery_type, order.origin_delivery_type].some((type) => Number(type) === 16)
  return isExtra ? entries.filter((entry) => !hints.includes(entry.phone)) : entries
}
