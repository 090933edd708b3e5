import { onActivated } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { useCatalogue } from '@/components/goods/browser/useCatalogue'
import type { GoodsButton } from '@/components/goods/card/buttons'
import { changeShelf, goodsIgnore, goodsRecover } from '@/components/goods/goodsActions'
import { changePrices, showHistory, showTrendOf } from '@/components/goods/price/prices'
import { pageInput } from '@/composables/pageInput'
import { useSubmit } from '@/composables/useSubmit'
import { API_GOODS } from '@/config/settings'
import { useGoodsStore } from '@/store/modules/goods'
import type { GoodsItem } from '@/types/goods'
import { $toast } from '@/utils/toast'

/** The catalogue, and what is done with its goods one by one. */
export function useGoodsHub() {
  const router = useRouter()
  const store = useGoodsStore()
  const catalogue = useCatalogue({ is_index_query: 1 })
  const { source, reload } = catalogue

  store.getQuotePower().catch(showFailure)

  function reloadAll() {
    void source.categories.load()
    void reload()
  }
  // A form or a publication has been between.
  onActivated(() => source.isAnswered.value && reloadAll())

  async function send(path: string, { id: ids }: GoodsItem, done: string) {
    await $api.call(API_GOODS + path, { ids })
    $toast(done)
  }

  /** What changes goods: the list is read again after it. */
  const changes: Partial<Record<GoodsButton, (item: GoodsItem) => Promise<unknown>>> = {
    shelf: (item) => changeShelf(item),
    ignore: ({ id }) => goodsIgnore(id),
    recover: ({ id }) => goodsRecover(id),
    changePrice: changePrices,
    submit: (item) => send('/goods/goodsConfirm/', item, '提交成功'),
    subReview: (item) => send('/goods/subQuote/', item, '提交审核成功'),
  }
  const looks: Partial<Record<GoodsButton, (item: GoodsItem) => Promise<unknown>>> = {
    sync: ({ id }) => router.push(pageInput('syncShop', { ids: id, sync: '0', isSuper: store.isSuper })),
    merge: (item) => router.push(pageInput('goodsListMerge', { item })),
    priceTrends: showTrendOf,
    history: showHistory,
  }

  const { submit } = useSubmit()
  const act = (button: GoodsButton, item: GoodsItem) =>
    submit(async () => {
      await looks[button]?.(item)
      if (!changes[button]) return
      await changes[button](item)
      void reload()
    })

  function open({ id, isLock, price_status }: GoodsItem) {
    const isFixed = Number(isLock) === 1 || Number(price_status) === 1
    if (store.isPriced && isFixed) return $toast('不可编辑')
    return router.push(pageInput('goodsForm', { id }))
  }

  return { catalogue, reloadAll, act, open }
}
