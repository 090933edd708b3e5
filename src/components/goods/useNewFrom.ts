import { useRouter } from 'vue-router'
import { pageInput } from '@/composables/pageInput'
import { useGoodsStore } from '@/store/modules/goods'
import type { GoodsItem } from '@/types/goods'
import { $toast } from '@/utils/toast'

/** Begins a new goods from another one: of the catalogue (`iscopy`), or of the library of standard goods (`isShop`). */
export function useNewFrom(source: 'iscopy' | 'isShop') {
  const router = useRouter()
  const store = useGoodsStore()
  return ({ id }: Pick<GoodsItem, 'id'>) =>
    store.mayStore('power_goods', true)
      ? router.push(pageInput('goodsForm', { id, [source]: true }))
      : $toast('该门店不能创建商品')
}
