import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { openOrderMore } from '@/components/delivery/records/openOrderMore'
import { changeOrder, submitChange } from '@/components/order/changeOrder'
import { openUploadImage } from '@/components/order/photos/useMediaImages'
import type { Order } from '@/types/order'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'

/** Loads data about an order from the back end that holds the order. */
export async function askAbout<T>(order: string, path: string, name: 'id' | 'order_id' = 'id') {
  const { baseUrl, orderId } = orderRoot(order)
  return (await $api.call<T>(baseUrl + path, { [name]: orderId }, 'get')).data
}

/** Loads `path` for an order and shows the reply with `openOrderMore`. */
export async function openMore(order: string, type: string, path: string) {
  const load = () => askAbout(order, path)
  void openOrderMore({ type, data: await whileHere(load()), load })
}

export const openDeliveries = (order: string, type: string) =>
  underMask(() => openMore(order, type, '/delivery/list/'))

/** Show the customer's request for a refund, and the request to change the order. */
export const openCancel = (order: string) => openMore(order, 'cancel', '/cancel/detail/')
export const openAudit = (order: string) => openMore(order, 'audit', '/OrderAudit/detail/')

/**
 * Sends a change of an order to its back end and shows `text` as a toast. Resolves with whether it was done.
 * `isAgreed`: the user has agreed in a dialog, so a change that can't be sent fails with a message instead of
 * being dropped silently.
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

/** Asks whether the order has an album of photos (历史图片). Photos of all orders are on the main back end. */
export async function loadAlbum(order: Order) {
  const query = { order_id: orderRoot(order.id).orderId }
  const { data } = await $api.call<Partial<Order>>('/order/getOrderMedia/', query, 'get')
  order.show_system_album = data?.show_system_album
  order.system_album_id = data?.system_album_id
}

/** Opens the sheet for photos of the goods, if the order accepts photos. */
export async function openPhotos(order: Order) {
  await whileHere(underMask(() => loadAlbum(order)))
  if (order.media_btn_show) openUploadImage(order)
}
