import { ref } from 'vue'
import { useBindingEnd } from '@/components/channel/binding/useBindingEnd'
import { useLoad } from '@/composables/useLoad'
import type { GoodsItem } from '@/types/goods'
import { hasFields } from '@/utils/data'
import { checkedShops, getShopGroups, shopsOf, type ShopId } from './shopGroups'

/** State for `ShopChoice`. With `goods`, the shops that sell these already are chosen at first. */
export function useShopChoice(goods?: GoodsItem['id'][]) {
  const ids = ref<ShopId[]>([])
  const shops = useLoad(async () => {
    const groups = await getShopGroups(goods)
    // After a reload, drop chosen shops that are no longer there.
    const there = new Set(shopsOf(groups).map(({ id }) => String(id)))
    if (hasFields(shops.data)) ids.value = ids.value.filter((id) => there.has(String(id)))
    else if (goods) ids.value = checkedShops(groups)
    return groups
  })
  useBindingEnd(shops.load)

  return { ids, shops }
}
