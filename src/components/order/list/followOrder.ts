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
 * The record of a listed order, after its own page was read, which gets more than a list. As in `renewOrder`, an order
 * that the service hasn't changed keeps its record: the customer's data may be uncovered there.
 */
export function followOrder(known: Order, detail: OrderDetail) {
  const listed = readOrder(JSON.parse(sent.get(known)!) as Order)
  const order = readOrder({ ...listed, ...detail })
  // A new room number doesn't change the address as it is covered.
  const { unencrypted_address: address = known.address } = detail
  const isMoved = known.address !== listed.address && known.address !== address
  return isMoved || !saysSame(order, listed) ? order : known
}
