import { ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { $api } from '@/api'
import { usePagedList } from '@/composables/usePagedList'
import { API_GOODS } from '@/config/settings'
import type { GoodsItem } from '@/types/goods'
import type { Failure } from '@/types/reply'

const PAGE_SIZE = 20

/** Finds goods of the catalogue by a keyword, which stays in the page's address, or by a barcode. */
export function useGoodsSearch() {
  const route = useRoute()
  const router = useRouter()
  const keyword = ref(String(route.query.keyword ?? ''))
  /** What the goods on show were asked for with. */
  const asked = ref<{ keyword: string } | { upc: string }>()

  async function findByUpc(upc: string) {
    try {
      const query = { upc, page: 1, count: PAGE_SIZE }
      const { data } = await $api.call<GoodsItem[]>(`${API_GOODS}/goods/searchByUpc/`, query)
      return { rows: data ?? [], isLast: true }
    } catch (error) {
      const { message } = error as Failure
      throw { message: `${message || '未查询出商品信息'}，请手动填写商品信息` } satisfies Failure
    }
  }

  const list = usePagedList<{ rows: GoodsItem[]; isLast: boolean }>(
    async (page) => {
      const question = asked.value!
      if ('upc' in question) return findByUpc(question.upc)
      const query = { page, keyword: question.keyword }
      const { data } = await $api.call<{ data?: GoodsItem[] }>(`${API_GOODS}/goods/search/`, query)
      const rows = data?.data ?? []
      return { rows, isLast: rows.length < PAGE_SIZE }
    },
    { isFree: true },
  )

  function search() {
    if (!keyword.value) return
    void router.replace({ query: { ...route.query, keyword: keyword.value } })
    asked.value = { keyword: keyword.value }
    void list.restart()
  }

  function searchCode(upc: string) {
    asked.value = { upc }
    void list.restart()
  }

  watch(keyword, (text) => text || (asked.value = undefined))
  search()

  return { keyword, asked, list, search, searchCode }
}
