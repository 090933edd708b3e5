/*
 * Lists quotes for a chosen state and store, both of which the request takes from `filter` and
 * `store` through a getter. That is why `chooseTab` and `chooseStore` set their value before
 * reloading. `begin` makes the first choice from the counts on the tabs.
 */
import { computed, ref, shallowRef } from 'vue'
import { $api, showFailure } from '@/api'
import { QUOTE_WAITING, useQuotes } from '@/components/goods/quote/useQuotes'
import { API_GOODS } from '@/config/settings'
import type { GoodsTab } from '@/types/goods'
import { listOf } from '@/utils/data'

interface Store {
  id: string | number
  title: string
}

/**
 * Stands for no particular store: its empty id leaves the account open. It is recognised by
 * identity, so this same object must be used throughout.
 */
const everywhere: Store = { id: '', title: '选择店铺' }

/** Quotes (new prices that stores ask for) by state and store. Starts with the waiting ones, if there are any. */
export function useStoreQuotes() {
  const filter = ref<NonNullable<GoodsTab['filter']>>(0)
  const stores = shallowRef<Store[]>([])
  const store = shallowRef<Store>()
  const quotes = useQuotes(() => ({ filter: filter.value, accountId: store.value?.id ?? '' }))
  const { tabs, list } = quotes

  // Both requests run side by side, but the list must be in before the tab's count is read. A
  // count of 3 switches to the waiting quotes; 0 keeps filter 0.
  async function begin() {
    const first = list.reload()
    const { data } = await $api.call<Store[]>(`${API_GOODS}/quote/saasAccount/`)
    await first
    stores.value = listOf(data)
    if (Number(tabs.value[1]?.val) > 0) {
      stores.value = [everywhere, ...stores.value]
      filter.value = QUOTE_WAITING
      void list.reload()
    }
    store.value = stores.value[0]
  }
  begin().catch(showFailure)

  const isWaiting = computed(() => Number(filter.value) === QUOTE_WAITING)
  const tabAt = computed(() => tabs.value.findIndex((tab) => String(tab.filter) === String(filter.value)))
  const emptyText = computed(() => (stores.value[0] === everywhere ? '请切换门店查看商品' : '暂无数据'))

  function chooseTab(tab: GoodsTab) {
    filter.value = tab.filter ?? 0
    void list.reload()
  }

  // The first choice of a store removes `everywhere` from the list, which also changes
  // `emptyText`.
  function chooseStore(chosen: Store) {
    stores.value = stores.value.filter((each) => each !== everywhere)
    store.value = chosen
    void list.reload()
  }

  return { ...quotes, stores, store, isWaiting, tabAt, emptyText, chooseTab, chooseStore }
}
