import { ref } from 'vue'
import { useBindingEnd } from '@/components/channel/binding/useBindingEnd'
import { useLoad } from '@/composables/useLoad'
import type { GoodsItem } from '@/types/goods'
import { hasFields } from '@/utils/data'
import { checkedShops, getShopGroups, type ShopId } from './shopGroups'

/** What a page gives to `ShopChoice`. Given goods, the shops that sell them already are chosen at first. */
export function useShopChoice(goods?: GoodsItem['id'][]) {
  const ids = ref<ShopId[]>([])
  const shops = useLoad(async () => {
    const groups = await getShopGroups(goods)
    if (goods) ids.value = checkedShops(groups)
    return groups
  })
  // What is chosen stays, and in sight: only whoever had no shop may have bound one.
  useBindingEnd(() => hasFields(shops.data) || shops.load())

  return { ids, shops }
}
