import { onActivated, ref } from 'vue'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { useLoad } from '@/composables/useLoad'
import { API_GOODS } from '@/config/settings'
import type { GoodsCategory, GoodsItem, GoodsTab } from '@/types/goods'
import { afterChanges } from '../goodsActions'
import { useGoodsBrowser } from './useGoodsBrowser'

const PAGE_SIZE = 20

/**
 * The merchant's catalogue by state and category. `fields` go with every page that is asked for; `onReload` runs when the
 * user has the list read again.
 */
export function useCatalogue(fields: Fields = {}, onReload?: () => void) {
  const filter = ref<NonNullable<GoodsTab['filter']>>(0)
  const browser = useGoodsBrowser<GoodsItem>({
    getCategories: async () => (await $api.call<GoodsCategory[]>(`${API_GOODS}/category/list/`)).data ?? [],
    async getPage(page, { id: category }) {
      const query = { category, page, status: 0, filter: filter.value, ...fields }
      const { data } = await $api.call<{ data?: GoodsItem[] }>(`${API_GOODS}/goods/list/`, query)
      const rows = data?.data ?? []
      return { rows, isLast: rows.length < PAGE_SIZE }
    },
    onChoose: () => void tabs.load(),
  })

  /** With how many goods each of them has in the category. */
  const tabs = useLoad(async () => {
    const { id: category } = browser.category.value
    return (await $api.call<GoodsTab[]>(`${API_GOODS}/goods/summary/`, { category })).data ?? []
  })
  /** One that the service gives no code goes by its place. */
  const codeOf = (tab: GoodsTab) => tab.filter ?? tabs.data!.indexOf(tab)

  /** What was lost on the way comes with the list: nobody has to leave the page for it. */
  function reload() {
    for (const part of [tabs, browser.categories]) if (part.isFailed) void part.load()
    onReload?.()
    return browser.reload()
  }
  const source = { ...browser, reload }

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
    void browser.categories.load()
    void refresh(how)
  }
  // A search, a form or a publication has been between.
  const renewAll = () => refreshAll('renew')
  onActivated(() => {
    if (!source.isAnswered.value) return
    renewAll()
    void afterChanges(renewAll)
  })

  void browser.reload()
  void afterChanges(renewAll)

  return { source, tabs, filter, codeOf, chooseTab, refresh, refreshAll }
}
