import { ref, watch } from 'vue'
import { onBeforeRouteLeave } from 'vue-router'
import { $api } from '@/api'
import { changeShelf, productKey } from '@/components/goods/goodsActions'
import { usePagedList } from '@/composables/usePagedList'
import { getProducts, type ListParams } from './products'
import { useProductActions } from './useProductActions'

/** Finds goods of an online shop by name or code. */
export function useProductSearch(params: ListParams) {
  const keyword = ref('')
  /** What the goods on show were asked for with. */
  const asked = ref<string>()
  const list = usePagedList((page) => getProducts({ ...params, page, keyword: asked.value ?? '' }), {
    isFree: true,
    isWhole: true,
  })

  function search() {
    asked.value = keyword.value
    $api.callCancel()
    void list.restart()
  }

  watch(keyword, (text) => text || (asked.value = undefined))
  onBeforeRouteLeave(() => $api.callCancel())

  const { act } = useProductActions({
    channel: params.channel,
    changeShelf: (item) => changeShelf(item, productKey(item)),
    renew: list.renew,
  })

  return { keyword, asked, list, search, act }
}
