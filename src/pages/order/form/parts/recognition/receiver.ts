import type { MapFields } from '@/store/modules/init'
import type { OrderFormRecord } from '@/types/orderForm'
import { isDef } from '@/utils/data'
import { joinPhone, splitPhone } from '@/utils/mobile'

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
 * Puts the receiver into the order. What the text doesn't tell stays as it was typed. With somebody else's phone and
 * address the former customer's place on the map goes: the courier must not drive there.
 */
export function takeReceiver(form: OrderFormRecord, receiver: Receiver, mapFields: MapFields) {
  const { name, address } = receiver
  const phone = splitPhone(receiver.phone)
  const isOther = form.phone && phone.phone && joinPhone(phone) !== joinPhone(form)
  if (address && isOther)
    Object.assign(form, { map_address: '', [mapFields.longitude]: 0, [mapFields.latitude]: 0 })
  if (name) form.real_name = name
  if (address) form.address = address
  if (phone.phone) Object.assign(form, phone)
}

/** What a text tells goes, as it is, where nothing was typed. An order keeps its own id. */
export function fillGaps(form: OrderFormRecord, receiver: Receiver) {
  for (const [field, value] of Object.entries(receiver)) {
    if (isDef(value) && value !== '' && field !== 'id') form[field] ||= value
  }
}
