import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { API_ELEME } from '@/config/settings'
import { readOrder } from '@/components/order/list/orderPages'
import type { OrderDetail } from '@/types/orderDetail'
import type { Failure } from '@/types/reply'

interface OrderAddress {
  /** Order id, with the "e" of the second back end. */
  orderId?: string | number
  /** Barcode on the order's ticket, instead of the id. */
  barcode?: string
}

/** Barcodes of orders on the second back end begin like this. */
const secondBarcode = /^00?[24]/

/** Loads everything about one order. Rejects if the order no longer exists. */
export async function loadOrderDetail({ orderId = '', barcode }: OrderAddress) {
  const { orderId: id, isEleme } = orderRoot(orderId)
  const isOnSecond = barcode ? secondBarcode.test(barcode) : isEleme
  const address = isOnSecond ? `${API_ELEME}/order/order/` : '/order/detail/'
  const { data } = await $api.call<OrderDetail>(address, { id, barcode }, 'get')
  if (!data?.id) throw { errno: 0, message: '订单不存在' } satisfies Failure
  return readOrder(data)
}
