import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { API_ELEME } from '@/config/settings'
import { readOrder } from '@/components/order/list/orderPages'
import type { OrderDetail } from '@/types/orderDetail'
import type { Failure } from '@/types/reply'

interface OrderAddress {
  /** The full id. */
  orderId?: string | number
  /** Of its ticket, in place of the id. */
  barcode?: string
}

/** How the barcodes of the second back end begin. */
const secondBarcode = /^00?[24]/

/** All about one order. Rejects when it is gone. */
export async function loadOrderDetail({ orderId = '', barcode }: OrderAddress) {
  const { orderId: id, isEleme } = orderRoot(orderId)
  const isOnSecond = barcode ? secondBarcode.test(barcode) : isEleme
  const address = isOnSecond ? `${API_ELEME}/order/order/` : '/order/detail/'
  const { data } = await $api.call<OrderDetail>(address, { id, barcode }, 'get')
  if (!data?.id) throw { errno: 0, message: '订单不存在' } satisfies Failure
  return readOrder(data)
}
