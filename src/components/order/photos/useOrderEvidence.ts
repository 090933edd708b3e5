/*
 * Fetches the photos that a courier took for an order and shows them in a bottom sheet. The whole
 * run goes through `holdOrder` under a key made from the order's id, with the request under a
 * mask, and it ends with a toast instead of the sheet if there are no photos.
 */
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import { listOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { Popup } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import { holdOrder } from '../changeOrder'

/** Addresses of the photos that a courier took. */
export interface CourierPhotos {
  pickup: string[]
  delivery: string[]
}

/** Shows the photos that the courier took at the shop and at the customer's. */
const checkImg = ({ id, delivery }: Pick<Order, 'id' | 'delivery'>) =>
  holdOrder(`photos ${id}`, async () => {
    const ask = () =>
      $api.call<Partial<Record<'courier_pickup_photos' | 'courier_delivery_photos', string[]>>>(
        `${orderRoot(id).baseUrl}/delivery/courierPhoto/`,
        { delivery_id: delivery?.id ?? 0, tag: delivery?.logistic_tag ?? '' },
      )
    const { data } = await whileHere(underMask(ask))
    // A reply without `data` counts as one without photos. `handover` gets its own name because
    // `delivery` is already the order's delivery.
    const { courier_pickup_photos: pickup, courier_delivery_photos: handover } = data ?? {}
    // One kind of photo is enough to open the sheet, for example a pickup photo before anything
    // was handed over.
    if (!pickup?.length && !handover?.length) return $toast('暂无可查看照片')
    const imgList: CourierPhotos = { pickup: listOf(pickup), delivery: listOf(handover) }
    Popup.new({
      component: () => import('./CheckImages.vue'),
      options: { imgList },
      position: 'bottom',
      title: '配送照片',
      showHeader: true,
      showClose: true,
      closeOnClickOverlay: true,
      zIndex: level.sheet,
    }).show()
  })

export const useOrderEvidence = () => ({ checkImg })
