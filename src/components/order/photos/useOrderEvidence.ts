import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import { Popup } from '@/utils/popup'
import { throttle } from '@/utils/timing'
import { $loading, $toast } from '@/utils/toast'

/** Addresses of what a courier photographed. */
export interface CourierPhotos {
  pickup: string[]
  delivery: string[]
}

function deliveryImgInfo(imgList: CourierPhotos) {
  const popup = Popup.new({
    component: () => import('./CheckImages.vue'),
    options: { imgList },
    position: 'bottom',
    title: '配送照片',
    showHeader: true,
    showClose: true,
    closeOnClickOverlay: true,
    zIndex: level.sheet,
  })
  popup.show()
}

/** Shows what the courier photographed at the shop and at the customer's. One interval for all screens. */
const checkImg = throttle(async ({ id, delivery }: Pick<Order, 'id' | 'delivery'>) => {
  $loading.open()
  try {
    const { data } = await $api.call<
      Partial<Record<'courier_pickup_photos' | 'courier_delivery_photos', string[]>>
    >(`${orderRoot(id).baseUrl}/delivery/courierPhoto/`, {
      delivery_id: delivery.id ?? 0,
      tag: delivery.logistic_tag ?? '',
    })
    const { courier_pickup_photos: pickup, courier_delivery_photos: handover } = data ?? {}
    if (pickup?.length || handover?.length)
      deliveryImgInfo({ pickup: pickup ?? [], delivery: handover ?? [] })
    else $toast('暂无可查看照片')
  } catch (error) {
    showFailure(error)
  }
  $loading.close()
}, 1500)

export const useOrderEvidence = () => ({ checkImg })
