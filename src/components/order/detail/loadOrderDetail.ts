import { $api } from '@/api'
import { askEarly, takeEarly } from '@/api/early'
import { orderRoot } from '@/api/orderRoot'
import { API_ELEME } from '@/config/settings'
import { readOrder } from '@/components/order/list/orderPages'
import type { OrderDetail } from '@/types/orderDetail'
import type { Failure } from '@/types/reply'
import { dateFormat } from '@/utils/date'

interface OrderAddress {
  /** The full id. */
  orderId?: string | number
  /** Of its ticket, in place of the id. */
  barcode?: string
}

/** How the barcodes of the second back end begin. */
const secondBarcode = /^00?[24]/

function requestFor({ orderId = '', barcode }: OrderAddress) {
  const { orderId: id, isEleme } = orderRoot(orderId)
  const isOnSecond = barcode ? secondBarcode.test(barcode) : isEleme
  const query = { id, ...(barcode && { barcode }) }
  return [isOnSecond ? `${API_ELEME}/order/order/` : '/order/detail/', query, 'get'] as const
}

/** Asks while the page that shows the order is still to come. */
export const askOrderDetail = (order: OrderAddress) => askEarly(...requestFor(order))

/** All about one order. Rejects when it is gone. */
export async function loadOrderDetail(order: OrderAddress) {
  const [address, query, method] = requestFor(order)
  const early = takeEarly<OrderDetail>(address, query)
  const { data } = await (early ?? $api.call<OrderDetail>(address, query, method))
  if (!data?.id) throw { errno: 0, message: '订单不存在' } satisfies Failure
  const picked = new Date(Number(data.picker_time) * 1000)
  return readOrder({
    ...data,
    ...(Number(data.picker_time) > 0 && { picker_time_format: dateFormat(picked, 'hh:mm') }),
  })
}
