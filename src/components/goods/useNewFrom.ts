import { useRouter } from 'vue-router'
import { pageInput } from '@/composables/pageInput'
import { useGoodsStore } from '@/store/modules/goods'
import type { GoodsItem } from '@/types/goods'
import { $toast } from '@/utils/toast'

/** Opens the form for a new goods item, based on a catalogue one (`iscopy`) or a standard one (`isShop`). */
export function useNewFrom(source: 'iscopy' | 'isShop') {
  const router = useRouter()
  const store = useGoodsStore()
  return ({ id }: Pick<GoodsItem, 'id'>) =>
    store.mayStore('power_goods', true)
      ? router.push(pageInput('goodsForm', { id, [source]: true }))
      : $toast('该门店不能创建商品')
}
