import type { Order } from '@/types/order'

/** How often a shop may send photos of an order's goods. */
const MAX_TIMES = 3

const first = { tip: '若拣货完成，可上传实拍图给客户', button: '实拍返图' }
const byBooker = [
  first,
  { tip: '返图确认中，确认后可配送', button: '返图确认中' },
  { tip: '返图已确认，可进行配送下单', button: '返图已确认' },
  { tip: '联系预定人获取需要修改的原因', button: '修改返图' },
]

export type PhotoOrder = Pick<
  Order,
  'delivery_type' | 'origin_delivery_type' | 'media_update_times' | 'order_transfer'
>

/** The state of the photos of the goods that a shop sends to the customer, as text and button. */
export function photoState(order: PhotoOrder) {
  const isExtra = [order.delivery_type, order.origin_delivery_type].some((type) => Number(type) === 16)
  const times = Number(order.media_update_times) || 0
  const confirmed = order.order_transfer && Number(order.order_transfer.media_confirm_status)
  if (isExtra) {
    const texts = byBooker[confirmed ?? -1] ?? { tip: '', button: '' }
    return { ...texts, isDue: confirmed === 0, isDim: confirmed === 2 }
  }
  const isDim = times >= MAX_TIMES || confirmed === 2
  if (times >= MAX_TIMES)
    return { tip: '返图次数已达上线，不可继续返图', button: '返图达到上限', isDue: false, isDim }
  if (times > 0) return { tip: '已进行了实拍返图，可进行修改', button: '修改实拍图', isDue: false, isDim }
  return { ...first, isDue: true, isDim }
}
