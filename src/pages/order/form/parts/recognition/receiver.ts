import { noPlace } from '@/store/modules/orderForm'
import type { OrderFormRecord } from '@/types/orderForm'
import { isDef } from '@/utils/data'
import { joinPhone, splitPhone } from '@/utils/phone'

/** Shown when fields were filled in by recognition. */
export const CHECK = '请确认收货地址、电话及收货人名称是否准确'

/** What the service recognises in a text. */
export interface Receiver {
  name?: string
  /** Phone number and extension, with "_" between them. */
  phone?: string | number
  address?: string
  /** The region in which the address is looked up. */
  city_code?: string | number
  [field: string]: unknown
}

/** Whether a recognised receiver is another person than the one in the order. */
export function isSomebodyElse(form: OrderFormRecord, receiver: Receiver) {
  const { name } = receiver
  const phone = splitPhone(receiver.phone)
  return !!(
    (name && form.real_name && name !== form.real_name) ||
    (phone.phone && form.phone && joinPhone(phone) !== joinPhone(form))
  )
}

const { address: _address, ...place } = noPlace
/** Fields that are filled in together. */
const parts = [['real_name'], ['phone', 'phone_ext'], ['address'], Object.keys(place)]

/**
 * Puts the recognised receiver into the order. Fields that the text doesn't mention keep what was typed. But if the
 * text names another person and an address, all data of the former customer are deleted: the courier would call the
 * wrong number or go to the wrong door. Another person without an address leaves the place as it is. What the user has
 * changed since the order was as in `asked` stays.
 */
export function takeReceiver(form: OrderFormRecord, receiver: Receiver, asked = { ...form }) {
  const { name, address } = receiver
  const phone = splitPhone(receiver.phone)
  const isElsewhere = address && (asked.address || asked.map_address)
  const taken = { ...asked }
  if (isElsewhere && isSomebodyElse(asked, receiver))
    Object.assign(taken, noPlace, { real_name: '', phone: '', phone_ext: '' })
  if (name) taken.real_name = name
  if (address) taken.address = address
  if (phone.phone) Object.assign(taken, phone)
  const untouched = parts.filter((fields) => fields.every((field) => form[field] === asked[field]))
  for (const field of untouched.flat()) form[field] = taken[field]
}

/** Fills only the empty fields of the order; its id never changes. Returns the names of the filled fields. */
export function fillGaps(form: OrderFormRecord, receiver: Receiver) {
  const phone = form.phone ? {} : splitPhone(receiver.phone)
  const gaps = Object.entries({ ...receiver, ...phone }).filter(
    ([field, value]) => isDef(value) && value !== '' && field !== 'id' && !form[field],
  )
  Object.assign(form, Object.fromEntries(gaps))
  return gaps.map(([field]) => field)
}
