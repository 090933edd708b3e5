import { useRouter } from 'vue-router'
import type { GoodsButton } from '@/components/goods/card/buttons'
import { pageInput } from '@/composables/pageInput'
import type { GoodsItem, GoodsShop } from '@/types/goods'
import { $toast } from '@/utils/toast'
import { downloadProduct } from './products'

interface Host {
  channel: GoodsShop['id']
  changeShelf(item: GoodsItem): Promise<unknown>
  /** Something has changed: the list is read again. */
  renew(): unknown
}

/** What the buttons of an online shop's goods do. */
export function useProductActions({ channel, changeShelf, renew }: Host) {
  const router = useRouter()

  /** The copy takes a while to show. Asked for once more, it would stand in the catalogue twice. */
  const asked = new Set<GoodsItem['id']>()
  async function download(item: GoodsItem) {
    if (!asked.has(item.id)) await downloadProduct(item, channel)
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
