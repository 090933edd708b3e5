import { ref } from 'vue'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { API_GOODS } from '@/config/settings'
import type { GoodsCategory, GoodsItem, GoodsTab } from '@/types/goods'
import { listOf } from '@/utils/data'
import { useGoodsBrowser } from './useGoodsBrowser'

const PAGE_SIZE = 20

interface Goods {
  /** Request fields for a page of goods, besides the category and the page number. */
  fields?: () => Fields
  onChoose?: () => void
  /** Called when the user reloads the list. */
  onReload?: () => void
  isUnmarked?: boolean
}

/** The merchant's catalogue by category. */
export function useCatalogueGoods({ fields, onReload, ...options }: Goods = {}) {
  const browser = useGoodsBrowser<GoodsItem>({
    getCategories: async () => listOf((await $api.call<GoodsCategory[]>(`${API_GOODS}/category/list/`)).data),
    async getPage(page, { id: category }) {
      const query = { category, page, status: 0, ...fields?.() }
      const { data } = await $api.call<{ data?: GoodsItem[] }>(`${API_GOODS}/goods/list/`, query)
      const rows = listOf(data?.data)
      return { rows, isLast: rows.length < PAGE_SIZE }
    },
    ...options,
  })

  /** Also loads the categories: an import may have added some. So the user needn't leave the page to see them. */
  function reload() {
    void browser.categories.load()
    onReload?.()
    return browser.reload()
  }

  void browser.reload()
  return { ...browser, reload }
}

interface Catalogue extends Pick<Goods, 'onReload' | 'isUnmarked'> {
  /** Request fields that are sent for every page of goods. */
  fields?: Fields
}

/** The merchant's catalogue by category and by state (on sale, ignored ...). */
export function useCatalogue({ fields, onReload, isUnmarked }: Catalogue = {}) {
  const filter = ref<NonNullable<GoodsTab['filter']>>(0)
  const source = useCatalogueGoods({
    fields: () => ({ filter: filter.value, ...fields }),
    onChoose: () => void tabs.load(),
    onReload() {
      void tabs.load()
      onReload?.()
    },
    isUnmarked,
  })

  /** The tabs, one per state, each with its number of goods in the chosen category. */
  const tabs = useLoad(async () => {
    const { id: category } = source.category.value
    return listOf((await $api.call<GoodsTab[]>(`${API_GOODS}/goods/summary/`, { category })).data)
  })
  /** The tab's code for the service. A tab that comes without a code is identified by its position. */
  const codeOf = (tab: GoodsTab) => tab.filter ?? tabs.data!.indexOf(tab)

  function chooseTab(tab: GoodsTab) {
    filter.value = codeOf(tab)
    void refresh('restart')
  }

  /** Loads the tabs' numbers too: after a change a goods item may belong under another tab. */
  function refresh(how: 'restart' | 'reload' | 'renew') {
    // `reload` does it itself.
    if (how !== 'reload') void tabs.load()
    return source[how]()
  }

  /** Like `refresh`, but loads the categories too: for changes that may affect them. */
  function refreshAll(how: Parameters<typeof refresh>[0]) {
    void source.categories.load()
    return refresh(how)
  }
  // The user may come back from a search, a form or a publication that has changed the goods.
  useFresh(() => refreshAll('renew'))

  return { source, tabs, filter, codeOf, chooseTab, refresh, refreshAll }
}
