import type { Order } from '@/types/order'
import type { OrderDetail } from '@/types/orderDetail'
import { hasFields, isObj, listOf } from '@/utils/data'
import { readOrder, sent } from './orderPages'

type Fields = Record<string, unknown>

/** The service sends all sorts of things for "none". */
const isNothing = (value: unknown) => (isObj(value) ? !hasFields(value as object) : !value || value === '0')

/** Whether `now` says all that `former` says. It may say more. */
function saysSame(now: unknown, former: unknown): boolean {
  if (isNothing(former)) return isNothing(now)
  if (!isObj(former)) return String(now) === String(former)
  return (
    listOf(now as object).length === listOf(former as object).length &&
    Object.entries(former as object).every(([name, value]) => saysSame((now as Fields)?.[name], value))
  )
}

/**
 * Brings an order of a list up to date with what its own page gets, which is more. As in `renewOrder`, an order that the
 * service hasn't changed keeps its record. There the customer's data may be uncovered.
 */
export function followOrder(known: Order, detail: OrderDetail) {
  const listed = readOrder(JSON.parse(sent.get(known)!) as Order)
  const order = readOrder({ ...listed, ...detail })
  order.is_checked = known.is_checked
  // A new room number doesn't change the address as it is covered.
  const { unencrypted_address: address = known.address } = detail
  const isMoved = known.address !== listed.address && known.address !== address
  if (isMoved || !saysSame(order, listed)) return order
  sent.set(known, sent.get(order)!)
  return Object.assign(known, { ...order, ...known })
}
