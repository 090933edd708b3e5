import { onActivated, ref } from 'vue'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { useLoad } from '@/composables/useLoad'
import { API_GOODS } from '@/config/settings'
import type { GoodsCategory, GoodsItem, GoodsTab } from '@/types/goods'
import { afterChanges } from '../goodsActions'
import { useGoodsBrowser } from './useGoodsBrowser'

const PAGE_SIZE = 20

interface Goods {
  /** What its pages are asked for with, besides the category. */
  fields?: () => Fields
  onChoose?: () => void
  isUnmarked?: boolean
}

/** The merchant's catalogue by category. */
export function useCatalogueGoods({ fields, ...options }: Goods = {}) {
  const browser = useGoodsBrowser<GoodsItem>({
    getCategories: async () => (await $api.call<GoodsCategory[]>(`${API_GOODS}/category/list/`)).data ?? [],
    async getPage(page, { id: category }) {
      const query = { category, page, status: 0, ...fields?.() }
      const { data } = await $api.call<{ data?: GoodsItem[] }>(`${API_GOODS}/goods/list/`, query)
      const rows = data?.data ?? []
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
    return browser.reload()
  }

  void browser.reload()
  return { ...browser, reload }
}

interface Catalogue {
  /** Go with every page that is asked for. */
  fields?: Fields
  /** The user has the list read again. */
  onReload?: () => void
  isUnmarked?: boolean
}

/** The merchant's catalogue by state and category. */
export function useCatalogue({ fields, onReload, isUnmarked }: Catalogue = {}) {
  const filter = ref<NonNullable<GoodsTab['filter']>>(0)
  const goods = useCatalogueGoods({
    fields: () => ({ filter: filter.value, ...fields }),
    onChoose: () => void tabs.load(),
    isUnmarked,
  })

  /** With how many goods each of them has in the category. */
  const tabs = useLoad(async () => {
    const { id: category } = goods.category.value
    return (await $api.call<GoodsTab[]>(`${API_GOODS}/goods/summary/`, { category })).data ?? []
  })
  /** One that the service gives no code goes by its place. */
  const codeOf = (tab: GoodsTab) => tab.filter ?? tabs.data!.indexOf(tab)

  function reload() {
    if (tabs.isFailed || goods.isEmpty.value) void tabs.load()
    onReload?.()
    return goods.reload()
  }
  const source = { ...goods, reload }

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
    void goods.categories.load()
    void refresh(how)
  }
  // A search, a form or a publication has been between.
  const renewAll = () => refreshAll('renew')
  onActivated(() => {
    if (!source.isAnswered.value) return
    renewAll()
    void afterChanges(renewAll)
  })

  void afterChanges(renewAll)

  return { source, tabs, filter, codeOf, chooseTab, refresh, refreshAll }
}
