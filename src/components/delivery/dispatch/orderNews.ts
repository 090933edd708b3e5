import type { DispatchContext } from '@/types/delivery'
import type { Order } from '@/types/order'
import type { Failure } from '@/types/reply'
import { dateFormat } from '@/utils/date'

type Answer = DispatchContext & Partial<Pick<Order, 'delivery_time'>>

export const ORDER_CHANGED: Failure = { message: '订单已有变化，请核对后再发单' }

/** In metres. A distance that was only measured anew differs by less. */
const FAR = 500

const positive = (value: unknown) => (Number(value) > 0 ? Number(value) : NaN)

/** From where, to where and for when couriers are called; empty what the service doesn't tell. */
const marks = ({ shop_id, address, map_address, is_subscribe, delivery_time }: Answer) =>
  [
    shop_id,
    address,
    map_address,
    is_subscribe,
    // The time may also come in words.
    dateFormat(new Date(positive(delivery_time) * 1000), 'yyyyMMdd'),
  ].map((mark) => String(mark ?? ''))

function isSame(one: Answer, other: Answer) {
  const others = marks(other)
  const farther = Math.abs(positive(one.delivery_distance) - positive(other.delivery_distance))
  return !(farther > FAR) && marks(one).every((mark, at) => !mark || !others[at] || mark === others[at])
}

/**
 * While a dispatch is open, a colleague may move its order to another shop, place or day: couriers would be called for
 * what the dispatch still shows.
 */
export function orderNews() {
  let known: Answer[] = []
  let told: Answer[] = []

  return {
    /** The dispatch shows this answer. It's copied, because the customer's unmasked data are written into it. */
    show(answer: Answer) {
      // The service may always tell the order otherwise before a call: the user is told once, and can then send it.
      known = [{ ...answer }, ...told]
      told = []
    },
    /** Throws `ORDER_CHANGED` if the order is no longer as shown. */
    check(now: Answer) {
      if (known.some((answer) => isSame(answer, now))) return
      told = [now]
      throw ORDER_CHANGED
    },
  }
}
