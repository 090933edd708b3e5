/*
 * Opens a full-screen preview of an order's goods and lets the user have wrong pictures fetched
 * again. The cover drawn over each picture gets two callbacks: one hides the preview, the other
 * asks for confirmation, requests the update and hides the preview only if that worked.
 */
import { h } from 'vue'
import { showFailure } from '@/api'
import noPic from '@/assets/images/no_pic.svg'
import GoodsCover from './GoodsCover.vue'
import { $createImagePreview } from '@/composables/imagePreview'
import { useGoodsStore } from '@/store/modules/goods'
import type { OrderGoods } from '@/types/order'
import { $confirmNew } from '@/utils/dialog'
import { $toast } from '@/utils/toast'

/** Has the service load wrong pictures again. Resolves with whether that has started. */
async function correct({ order_id, channel_id }: OrderGoods) {
  try {
    const { data } = await useGoodsStore().syncThumb({ order_id, channel_id })
    // A missing or unreadable number becomes 0, which is reported as already finished.
    const minutes = Number(data?.minutes) || 0
    $toast(minutes > 0 ? `图片获取中，请于${minutes}分钟后查看详情～` : '图片获取完成～')
    return true
  } catch (error) {
    showFailure(error)
    // The failure has been shown by now, so the caller only learns that the preview should stay
    // open.
    return false
  }
}

/** Shows the pictures of an order's goods in full screen, each with a description. */
export function previewGoods(goods: OrderGoods[], initialIndex: number) {
  // `preview` is declared further down; that works because this runs only after the preview
  // exists.
  const close = () => preview.hide()
  async function ask() {
    await $confirmNew({ title: '图片显示不正确? 点击“确定”更新图片', titleAlign: 'center' })
    if (await correct(goods[initialIndex]!)) close()
  }

  const preview = $createImagePreview({
    imgs: goods.map(({ thumb }) => thumb || noPic),
    initialIndex,
    // The index counts from 0 and the label from 1, so index 0 of three goods reads "1/3".
    cover: ({ index }: { index: number }) =>
      h(GoodsCover, {
        line: goods[index]!,
        place: `${index + 1}/${goods.length}`,
        onClose: close,
        onCorrect: ask,
      }),
  })
  preview.show()
}
