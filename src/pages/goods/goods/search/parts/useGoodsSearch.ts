import { useRoute, useRouter } from 'vue-router'
import { $api } from '@/api'
import { useFoundGoods } from '@/components/goods/search/useFoundGoods'
import { API_GOODS } from '@/config/settings'
import type { GoodsItem } from '@/types/goods'
import type { Failure } from '@/types/reply'

const PAGE_SIZE = 20

/** Finds goods of the catalogue by a keyword, which stays in the page's address, or by a barcode. */
export function useGoodsSearch() {
  const route = useRoute()
  const router = useRouter()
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

  const found = useFoundGoods<{ keyword: string } | { upc: string }>(async (page, question) => {
    if ('upc' in question) return findByUpc(question.upc)
    const query = { page, keyword: question.keyword }
    const { data } = await $api.call<{ data?: GoodsItem[] }>(`${API_GOODS}/goods/search/`, query)
    const rows = data?.data ?? []
    return { rows, isLast: rows.length < PAGE_SIZE }
  })

  function search() {
    const keyword = found.keyword.value.trim()
    if (!keyword) return
    void router.replace({ query: { ...route.query, keyword } })
    found.find({ keyword })
  }

  found.keyword.value = String(route.query.keyword ?? '')
  search()

  return { found, search, searchCode: (upc: string) => found.find({ upc }) }
}
