import { onBeforeRouteLeave } from 'vue-router'
import { $api } from '@/api'
import { changeShelf, productKey } from '@/components/goods/goodsActions'
import { useFoundGoods } from '@/components/goods/search/useFoundGoods'
import { getProducts, type ListParams } from './products'
import { useProductActions } from './useProductActions'

/** Finds goods of an online shop by name or code. */
export function useProductSearch(params: ListParams) {
  const found = useFoundGoods<string>((page, keyword) => getProducts({ ...params, page, keyword }), {
    isWhole: true,
  })

  function search() {
    $api.callCancel()
    found.find(found.keyword.value)
  }

  onBeforeRouteLeave(({ name }) => {
    // Behind the form the rest of what was found goes on coming.
    if (name !== 'goodsForm') $api.callCancel()
  })

  const { act } = useProductActions({
    channel: params.channel,
    changeShelf: (item) => changeShelf(item, productKey(item)),
    renew: found.list.renew,
  })

  return { found, search, act }
}
