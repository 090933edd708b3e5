import { noPlace } from '@/store/modules/orderForm'
import type { OrderFormRecord } from '@/types/orderForm'
import { isDef } from '@/utils/data'
import { joinPhone, splitPhone } from '@/utils/phone'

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
 * Puts the receiver into the order. What the text doesn't tell stays as it was typed, unless somebody else with another
 * address takes the place of who stood there: of the former customer nothing may stay then, or the courier would call
 * them, or drive to their door. Another contact at the same address changes no place.
 */
export function takeReceiver(form: OrderFormRecord, receiver: Receiver) {
  const { name, address } = receiver
  const phone = splitPhone(receiver.phone)
  const isElsewhere = address && (form.address || form.map_address)
  const isSomebodyElse =
    (name && form.real_name && name !== form.real_name) ||
    (phone.phone && form.phone && joinPhone(phone) !== joinPhone(form))
  if (isElsewhere && isSomebodyElse) Object.assign(form, noPlace, { real_name: '', phone: '', phone_ext: '' })
  if (name) form.real_name = name
  if (address) form.address = address
  if (phone.phone) Object.assign(form, phone)
}

/** What a text tells goes, as it is, where nothing was typed. An order keeps its own id. Answers what that changed. */
export function fillGaps(form: OrderFormRecord, receiver: Receiver) {
  const phone = form.phone ? {} : splitPhone(receiver.phone)
  const gaps = Object.entries({ ...receiver, ...phone }).filter(
    ([field, value]) => isDef(value) && value !== '' && field !== 'id' && !form[field],
  )
  Object.assign(form, Object.fromEntries(gaps))
  return gaps.map(([field]) => field)
}
