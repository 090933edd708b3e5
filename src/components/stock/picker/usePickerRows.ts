import { computed, ref } from 'vue'
import { $api } from '@/api'
import { useGoodsBrowser } from '@/components/goods/browser/useGoodsBrowser'
import { usePagedList } from '@/composables/usePagedList'
import { API_STOCK } from '@/config/settings'
import { useStockStore } from '@/store/modules/stock'
import type { GoodsCategory, NamedId } from '@/types/goods'
import type { CostCardGoods, StockChannel } from '@/types/stock'
import { listOf } from '@/utils/data'
import { categoryTree } from '../choices'
import type { PickerInput, PickerSource } from './usePicker'

/** Rows per page: a page with fewer rows is the last one. */
const FULL_PAGE = 10

const RELATED: NamedId = { id: 'related', name: '已关联的' }

interface Given {
  source: PickerSource
  input: Partial<PickerInput>
  channel?: StockChannel
  related: () => CostCardGoods[]
  /** Removes the ticks when another category is chosen. */
  clear: () => void
}

/** The rows of the item list: by category, and as search results. */
export function usePickerRows({ source, input, channel, related, clear }: Given) {
  const store = useStockStore()
  const isOnline = source === 'online_goods'
  const place = {
    channelId: channel?.id ?? '',
    warehouse_id: source === 'location' ? (input.warehouse_id ?? '') : '',
  }
  const { warehouse_id } = place
  const { getCategories, path } = {
    object: { getCategories: () => store.goodsCategory(), path: '/goods/list/' },
    local_goods: { getCategories: () => store.consumeCategory(), path: '/consume/list/' },
    online_goods: { getCategories: () => store.onlineCategory(place), path: '/online/onlineList/' },
    location: { getCategories: () => store.stockCategory({ warehouse_id }), path: '/stock/list/' },
  }[source]
  const search = source === 'location' ? '/stock/search/' : path

  async function getRows(url: string, query: Record<string, string | number>) {
    const { data } = await $api.call<{ data?: CostCardGoods[] }>(
      API_STOCK + url,
      { ...place, ...query },
      'get',
    )
    const rows = listOf(data?.data)
    return { rows, isLast: rows.length < FULL_PAGE }
  }

  /** Rows chosen earlier get a category of their own. It stays even when all of them have been removed. */
  const hadRelated = related().length > 0

  /** Name of the chosen first-level category; empty before one is chosen. */
  let categoryName = ''
  const browser = useGoodsBrowser<CostCardGoods>({
    isChildFirst: false,
    async getCategories(): Promise<GoodsCategory[]> {
      const nodes = categoryTree(await getCategories())
      const entries = nodes.map(({ value, name, number, child }): GoodsCategory => ({
        parent: { id: value, name },
        child: child.map((each) => ({ id: each.value, name: each.name })),
        count: isOnline ? undefined : number,
      }))
      const own: GoodsCategory = {
        parent: RELATED,
        get count() {
          return isOnline ? undefined : related().length
        },
      }
      if (hadRelated) return [own, ...entries]
      // The first category is marked at the start, though all rows are listed until one is chosen.
      browser.parentId.value ||= entries[0]?.parent.id
      return entries
    },
    onChoose(): void {
      const parents = browser.categories.data?.map(({ parent }) => parent)
      const name = parents?.find(({ id }) => id === browser.parentId.value)?.name
      categoryName = name?.replace('└ ', '') ?? ''
    },
    async getPage(page, { id }) {
      if (id === RELATED.id) return { rows: [], isLast: true }
      return getRows(path, { page, category: id || '', categoryName, keyword: '' })
    },
  })
  const isRelatedShown = () => browser.category.value.id === RELATED.id
  const byCategory = {
    ...browser,
    // A related row can be taken off elsewhere, as among the search results, while its category is open.
    rows: computed(() => (isRelatedShown() ? related() : browser.rows.value)),
    isEmpty: computed(() => (isRelatedShown() ? !related().length : browser.isEmpty.value)),
    chooseParent(entry: GoodsCategory) {
      clear()
      return browser.chooseParent(entry)
    },
  }
  if (hadRelated) void browser.chooseParent({ parent: RELATED })
  else void browser.reload()

  const keyword = ref(input.keyword ?? '')
  const isAsked = ref(false)
  const found = usePagedList((page) => getRows(search, { page, keyword: keyword.value }), { isFree: true })
  function find() {
    isAsked.value = true
    void found.restart()
  }

  /** Reloads both lists and the categories' counts after a change. Resolves with the rows on show. */
  async function renew() {
    void browser.categories.load()
    await Promise.all([browser.renew(), isAsked.value && found.renew()])
    return isAsked.value ? found.rows.value : byCategory.rows.value
  }

  return { byCategory, isRelatedShown, keyword, isAsked, found, find, renew }
}
