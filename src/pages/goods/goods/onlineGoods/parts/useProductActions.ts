import { useRouter } from 'vue-router'
import type { GoodsButton } from '@/components/goods/card/buttons'
import { pageInput } from '@/composables/pageInput'
import { useSubmit } from '@/composables/useSubmit'
import type { GoodsItem, GoodsShop } from '@/types/goods'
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
  const { isSending, submit } = useSubmit()

  const change = (run: () => Promise<unknown>) =>
    submit(async () => {
      await run()
      void renew()
    })

  function act(button: GoodsButton, item: GoodsItem) {
    if (button === 'edit') return router.push(pageInput('goodsForm', { id: item.relate_id }))
    return change(() => (button === 'download' ? downloadProduct(item, channel) : changeShelf(item)))
  }

  return { isSending, change, act }
}
