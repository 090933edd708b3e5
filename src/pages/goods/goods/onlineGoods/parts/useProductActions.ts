import { useRouter } from 'vue-router'
import type { GoodsButton } from '@/components/goods/card/buttons'
import { pageInput } from '@/composables/pageInput'
import { sendOrWarn } from '@/composables/sendOrWarn'
import type { GoodsItem, GoodsShop } from '@/types/goods'
import { $toast } from '@/utils/toast'
import { downloadProduct } from './products'

interface Host {
  channel: GoodsShop['id']
  changeShelf(item: GoodsItem): Promise<unknown>
  /** Reloads the list after a change. */
  renew(): unknown
}

/** What the buttons of an online shop's goods do. */
export function useProductActions({ channel, changeShelf, renew }: Host) {
  const router = useRouter()

  /** Goods that the service is copying already. Copies take a while to show; asking again would add more. */
  const asked = new Set<GoodsItem['id']>()
  const showTasks = () => router.push({ name: 'goodsTask' })
  async function download(item: GoodsItem) {
    if (!asked.has(item.id)) await sendOrWarn(() => downloadProduct(item, channel), '任务中心', showTasks)
    asked.add(item.id)
    $toast('请到任务列表查看')
  }

  return async (button: GoodsButton, item: GoodsItem) => {
    if (button === 'edit') return router.push(pageInput('goodsForm', { id: item.relate_id }))
    if (button === 'download') await download(item)
    else await changeShelf(item)
    await renew()
  }
}
