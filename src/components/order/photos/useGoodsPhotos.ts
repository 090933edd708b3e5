import { computed, ref } from 'vue'
import { $api } from '@/api'
import { UPLOAD_FLAG_ORDER_MEDIA } from '@/config/upload'
import { deepClone, writeJson } from '@/utils/data'
import { goOnWith, mayBeDone, orderChanged } from '../changeOrder'
import { openHistoryImages } from './useMediaImages'
import { reportMeal } from '@/components/order/card/reportMeal'
import { lostChanges } from '@/composables/lostChanges'
import { uploadPictures } from '@/composables/pictures'
import type { Picture } from '@/types/picture'
import { useSubmit } from '@/composables/useSubmit'
import type { Order, OrderPhoto } from '@/types/order'
import { $toast, waitingToast } from '@/utils/toast'

const MAX_TIMES = 3

interface PhotoButton {
  text: string
  isPrimary?: boolean
  isDim: boolean
  run: () => unknown
}

/** Photos of the goods that go to the customer before a courier takes them. */
export function useGoodsPhotos(order: Order, close: () => void) {
  const { isSending, submit } = useSubmit()
  const photos = ref<Picture[]>(deepClone(order.media_images) as Picture[])
  const lost = lostChanges()

  /** An extra order: its booker must approve the photos before the order is dispatched. */
  const isExtraOrder = [order.delivery_type, order.origin_delivery_type].some((type) => Number(type) === 16)
  const times = Number(order.media_update_times) || 0
  const confirmed = Number(order.order_transfer?.media_confirm_status)
  const isFixed = isExtraOrder ? [1, 2].includes(confirmed) : times >= MAX_TIMES

  /** Sends the photos. Resolves with whether that worked. */
  async function saveOrderImages() {
    photos.value = await uploadPictures(photos.value, UPLOAD_FLAG_ORDER_MEDIA, true)
    if (photos.value.some(({ src }) => !src)) {
      $toast('上传图片异常,请刷新重试')
      return false
    }
    // The main back end keeps the photos of all orders, so the id is sent with the "e" of the second back end.
    const { id, system_album_id: album_id = '' } = order
    const fields = { id, images: writeJson(photos.value), album_id }
    try {
      await lost.save(['photos'], () => $api.call('/order/saveOrderMedia/', fields))
    } catch (error) {
      if (!mayBeDone(error, id)) throw error
      // The customer may have the photos: the lists must show that before the order is changed again.
      orderChanged(id)
      return false
    }
    $toast('返图成功，可在详情中查看返图记录')
    order.media_images = photos.value as OrderPhoto[]
    orderChanged(id)
    return true
  }

  const save = (then: () => unknown) =>
    submit(async () => {
      // Sending none takes back what the customer has or may have. Else it would only use up one of `MAX_TIMES`.
      const hasSome = photos.value.length || order.media_images.length || lost.has('photos')
      if (!hasSome) throw { message: '请上传图片' }
      const waiting = waitingToast('数据提交...')
      try {
        if (await saveOrderImages()) await then()
      } finally {
        waiting.hide()
      }
    })

  function doSaveOrderImage() {
    if (confirmed === 2) return
    return save(close)
  }

  /** Sends the photos and reports that the meal is ready, or the goods are picked. */
  function pickUp() {
    if (Number(order.meal_status) > 0) return
    return save(() => {
      close()
      goOnWith(order.id)
      return reportMeal(order)
    })
  }

  async function lookHistoryImg() {
    photos.value = [...(await openHistoryImages({ orderId: order.id }, photos.value))]
  }

  /** Buttons for the order's state. Dim ones look disabled, but a tap may still tell why, or send the photos again. */
  const buttons = computed((): PhotoButton[] => {
    if (isExtraOrder) {
      return [{ text: '上传图片', isPrimary: true, isDim: isFixed, run: doSaveOrderImage }]
    }
    if (times >= MAX_TIMES) {
      return [{ text: '上传次数已达上限', isDim: true, run: () => $toast('上传图片次数已上限') }]
    }
    if (!order.media_btn_show) return []
    const isDim = isSending.value
    if (!order.meal_btn_show) return [{ text: '保存发送', isPrimary: true, isDim, run: doSaveOrderImage }]
    const isReported = Number(order.meal_status) > 0
    const report = isReported ? '已拣货' : '返图并上报拣货'
    return [
      { text: '仅返图', isDim, run: doSaveOrderImage },
      { text: report, isPrimary: true, isDim: isDim || isReported, run: pickUp },
    ]
  })

  return { photos, isExtraOrder, isFixed, times, buttons, isSending, lookHistoryImg }
}
