import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { openOrderMore } from '@/components/delivery/records/openOrderMore'
import { changeOrder, submitChange } from '@/components/order/changeOrder'
import { openUploadImage } from '@/components/order/photos/useMediaImages'
import type { Order } from '@/types/order'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'

/** Asks an order's own back end about the order. */
export async function askAbout<T>(order: string, path: string, name: 'id' | 'order_id' = 'id') {
  const { baseUrl, orderId } = orderRoot(order)
  return (await $api.call<T>(baseUrl + path, { [name]: orderId }, 'get')).data
}

/** Shows what a path answers about an order: see `openOrderMore`. */
export async function openMore(order: string, type: string, path: string) {
  const load = () => askAbout(order, path)
  void openOrderMore({ type, data: await whileHere(load()), load })
}

export const openDeliveries = (order: string, type: string) =>
  underMask(() => openMore(order, type, '/delivery/list/'))

/** What the customer asked back, and what he wants changed. */
export const openCancel = (order: string) => openMore(order, 'cancel', '/cancel/detail/')
export const openAudit = (order: string) => openMore(order, 'audit', '/OrderAudit/detail/')

/**
 * Changes an order on its back end and says so. Answers whether that was done. What the user has agreed to before isn't
 * dropped without a word.
 */
export async function submitOrder(
  order: string,
  path: string,
  fields: object,
  text: string,
  { isAgreed = false } = {},
) {
  const { baseUrl, orderId: id } = orderRoot(order)
  const send = isAgreed ? submitChange : changeOrder
  const isDone = !!(await send(order, () => $api.call(baseUrl + path, { id, ...fields })))
  if (isDone) $toast(text)
  return isDone
}

export const confirmOrder = (order: string) =>
  submitOrder(order, '/order/work/', { status: 'confirm' }, '订单确认成功')

/** Asks whether the order has an album for the photo sheet. Photos of all orders are on the main back end. */
export async function loadAlbum(order: Order) {
  const query = { order_id: orderRoot(order.id).orderId }
  const { data } = await $api.call<Partial<Order>>('/order/getOrderMedia/', query, 'get')
  order.show_system_album = data?.show_system_album
  order.system_album_id = data?.system_album_id
}

/** Opens the sheet for photos of the goods, where the order takes any. */
export async function openPhotos(order: Order) {
  await whileHere(underMask(() => loadAlbum(order)))
  if (order.media_btn_show) openUploadImage(order)
}
