import { level } from '@/styles/tokens'
import type { Order, OrderPhoto } from '@/types/order'
import { openSheet, Popup } from '@/utils/popup'

const MAX_PHOTOS = 6

/** Adds photos from the album. A photo that is already there is replaced, others are added if they fit. */
export function addPhotos<T extends { src?: string }>(photos: T[], picked: T[]) {
  for (const photo of picked) {
    const at = photos.findIndex(({ src }) => src === photo.src)
    photos.splice(at < 0 ? photos.length : at, 1, photo)
  }
  photos.splice(MAX_PHOTOS)
  return photos
}

/** Photos that were sent before, in the form that the photo sheet needs. */
const sentPhotos = (photos: Order['media_images'] = []): OrderPhoto[] =>
  photos.map((photo) => ({ src: typeof photo === 'string' ? photo : photo.src, source_type: 1 }))

/** Opens the sheet in which the shop sends photos of the goods to the customer. */
export function openUploadImage(order: Order) {
  order.media_images = sentPhotos(order.media_images)
  const popup = Popup.new({
    title: Number(order.media_update_times) > 0 ? '修改实拍商品图发给顾客' : '实拍商品图发给顾客',
    component: () => import('./DeliveryPhoto.vue'),
    options: { orderData: order },
    events: { close: () => popup.destroy() },
    position: 'bottom',
    showHeader: true,
    showClose: true,
    closeOnClickOverlay: true,
    zIndex: level.drawerAbove,
  })
  popup.show()
}

/** Lets the user pick photos from the order's album. Resolves with `images`, to which they were added. */
export async function openHistoryImages<T extends { src?: string }>(
  params: { orderId: string },
  images: T[],
) {
  const picked = await openSheet<T[]>((sheet) => ({
    component: () => import('./HistoryImages.vue'),
    options: { params },
    events: { selected: sheet.answer, close: () => sheet.close() },
    position: 'right',
    showHeader: false,
    zIndex: level.delivery + 5,
  }))
  return addPhotos(images, picked)
}
