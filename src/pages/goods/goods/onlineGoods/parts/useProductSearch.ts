import { onBeforeRouteLeave } from 'vue-router'
import { changeShelf, productKey } from '@/components/goods/goodsActions'
import { useFoundGoods } from '@/components/goods/search/useFoundGoods'
import { cancelReading } from '@/composables/listChanges'
import { getProducts, type ListParams } from './products'
import { useProductActions } from './useProductActions'

/** Searches the goods of an online shop by name or code. */
export function useProductSearch(params: ListParams) {
  const found = useFoundGoods<string>((page, keyword) => getProducts({ ...params, page, keyword }), {
    isWhole: true,
  })

  function search() {
    cancelReading()
    found.find(found.keyword.value.trim())
  }

  onBeforeRouteLeave(({ name }) => {
    // While the user looks at a goods item or an order, further results go on loading.
    if (name !== 'goodsForm' && name !== 'orderDetail') cancelReading()
  })

  const act = useProductActions({
    channel: params.channel,
    changeShelf: (item) => changeShelf(item, productKey(item)),
    renew: found.list.renew,
  })

  return { found, search, act }
}
