import type { OrderDetail } from '@/types/orderDetail'
import { copy } from '@/utils/device'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { level } from '@/styles/tokens'

/** Shows the way to the locker for an order, with a link that staff can copy and pass on. */
export async function openGuide({ flower_cabinet }: Pick<OrderDetail, 'flower_cabinet'>) {
  const link = flower_cabinet?.guide_url
  if (!link) return $toast('该订单无路线引导')
  await openSheet<void>((sheet) => ({
    title: '路线引导',
    component: () => import('@/components/kit/OpenIframePopup.vue'),
    options: { link, btnText: '复制引导链接' },
    events: { confirmAgree: () => sheet.answer() },
    zIndex: level.dialog,
  }))
  copy(link, () => $toast('复制成功'))
}
