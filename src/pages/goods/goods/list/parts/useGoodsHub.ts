/*
 * Wires the catalogue to the shop group, the account's rights and the actions on single goods.
 * Choosing another group restarts the catalogue, and an action on a card renews it. In the other
 * direction, a reload of the catalogue loads the groups again.
 */
import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { useCatalogue } from '@/components/goods/browser/useCatalogue'
import { useCardActions } from '@/components/goods/card/useCardActions'
import { catalogueSeen } from '@/components/goods/standardGoods'
import { pageInput } from '@/composables/pageInput'
import { useGoodsStore } from '@/store/modules/goods'
import type { GoodsItem } from '@/types/goods'
import { $toast } from '@/utils/toast'
import { useShopGroup } from './useShopGroup'

/** The catalogue, and the actions on single goods. */
export function useGoodsHub() {
  const router = useRouter()
  const store = useGoodsStore()
  // `catalogue` is declared further down, which works because the callback runs only after a group
  // is chosen, not during setup.
  const shops = useShopGroup(() => catalogue.refreshAll('restart'))
  const loadRights = () => void store.getQuotePower().catch(showFailure)
  loadRights()
  catalogueSeen()
  const catalogue = useCatalogue({
    fields: { is_index_query: 1 },
    onReload() {
      // A reload doubles as the retry for rights that failed to load earlier.
      if (!store.quotePower) loadRights()
      void shops.load()
    },
  })

  const { act } = useCardActions(() => catalogue.refresh('renew'), store)

  function open({ id, isLock, price_status }: GoodsItem) {
    const isFixed = Number(isLock) === 1 || Number(price_status) === 1
    if (store.isPriced && isFixed) return $toast('不可编辑')
    return router.push(pageInput('goodsForm', { id }))
  }

  return { catalogue, shops, act, open }
}
