import { noPlace } from '@/store/modules/orderForm'
import type { OrderFormRecord } from '@/types/orderForm'
import { isDef } from '@/utils/data'
import { joinPhone, splitPhone } from '@/utils/mobile'

/** For whatever was filled in by recognition. */
export const CHECK = '请确认收货地址、电话及收货人名称是否准确'

/** What the service reads out of a text. */
export interface Receiver {
  name?: string
  /** A number with its extension, "_" between them. */
  phone?: string | number
  address?: string
  /** The region in which the address is looked up. */
  city_code?: string | number
  [field: string]: unknown
}

/**
 * Puts the receiver into the order. What the text doesn't tell stays as it was typed, unless it tells of somebody else:
 * then two of name, phone and address take the place of others. Of the former customer nothing may stay, or the courier
 * would call them, or drive to their door.
 */
export function takeReceiver(form: OrderFormRecord, receiver: Receiver) {
  const { name, address } = receiver
  const phone = splitPhone(receiver.phone)
  const replaced = [
    name && form.real_name && name !== form.real_name,
    phone.phone && form.phone && joinPhone(phone) !== joinPhone(form),
    address && (form.address || form.map_address),
  ]
  if (replaced.filter(Boolean).length > 1)
    Object.assign(form, noPlace, { real_name: '', phone: '', phone_ext: '' })
  if (name) form.real_name = name
  if (address) form.address = address
  if (phone.phone) Object.assign(form, phone)
}

/** What a text tells goes, as it is, where nothing was typed. An order keeps its own id. Answers what that changed. */
export function fillGaps(form: OrderFormRecord, receiver: Receiver) {
  const gaps = Object.entries(receiver).filter(
    ([field, value]) => isDef(value) && value !== '' && field !== 'id' && !form[field],
  )
  Object.assign(form, Object.fromEntries(gaps))
  return gaps.map(([field]) => field)
}
