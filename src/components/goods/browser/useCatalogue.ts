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
  /** What its pages are asked for with, besides the category. */
  fields?: () => Fields
  onChoose?: () => void
  /** The user has the list read again. */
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

  /**
   * What was lost on the way comes with the list, and so does what an import may have filled since: nobody has to leave
   * the page for it.
   */
  function reload() {
    if (browser.categories.isFailed || browser.isEmpty.value) void browser.categories.load()
    onReload?.()
    return browser.reload()
  }

  void browser.reload()
  return { ...browser, reload }
}

interface Catalogue extends Pick<Goods, 'onReload' | 'isUnmarked'> {
  /** Go with every page that is asked for. */
  fields?: Fields
}

/** The merchant's catalogue by state and category. */
export function useCatalogue({ fields, onReload, isUnmarked }: Catalogue = {}) {
  const filter = ref<NonNullable<GoodsTab['filter']>>(0)
  const source = useCatalogueGoods({
    fields: () => ({ filter: filter.value, ...fields }),
    onChoose: () => void tabs.load(),
    onReload() {
      if (tabs.isFailed || source.isEmpty.value) void tabs.load()
      onReload?.()
    },
    isUnmarked,
  })

  /** With how many goods each of them has in the category. */
  const tabs = useLoad(async () => {
    const { id: category } = source.category.value
    return listOf((await $api.call<GoodsTab[]>(`${API_GOODS}/goods/summary/`, { category })).data)
  })
  /** One that the service gives no code goes by its place. */
  const codeOf = (tab: GoodsTab) => tab.filter ?? tabs.data!.indexOf(tab)

  function chooseTab(tab: GoodsTab) {
    filter.value = codeOf(tab)
    void refresh('restart')
  }

  /** After a change a goods may stand behind another tab. */
  function refresh(how: 'restart' | 'reload' | 'renew') {
    void tabs.load()
    return source[how]()
  }

  /** With the categories, for what may have changed them too. */
  function refreshAll(how: Parameters<typeof refresh>[0]) {
    void source.categories.load()
    return refresh(how)
  }
  // A search, a form or a publication has been between.
  useFresh(() => refreshAll('renew'))

  return { source, tabs, filter, codeOf, chooseTab, refresh, refreshAll }
}
