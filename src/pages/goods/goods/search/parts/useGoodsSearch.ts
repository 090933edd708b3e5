import { $api } from '@/api'
import { useFoundGoods, useKeywordSearch } from '@/components/goods/search/useFoundGoods'
import { API_GOODS } from '@/config/settings'
import type { GoodsItem } from '@/types/goods'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'

const PAGE_SIZE = 20

/** Finds goods of the catalogue by a keyword, which stays in the page's address, or by a barcode. */
export function useGoodsSearch() {
  async function findByUpc(upc: string) {
    try {
      const query = { upc, page: 1, count: PAGE_SIZE }
      const { data } = await $api.call<GoodsItem[]>(`${API_GOODS}/goods/searchByUpc/`, query)
      return { rows: listOf(data), isLast: true }
    } catch (error) {
      const { errno, message } = error as Failure
      // Without `errno` the network failed, or another search has cancelled this one.
      if (errno === undefined) throw error
      throw { message: `${message || '未查询出商品信息'}，请手动填写商品信息` } satisfies Failure
    }
  }

  const found = useFoundGoods<{ keyword: string } | { upc: string }>(async (page, question) => {
    if ('upc' in question) return findByUpc(question.upc)
    const query = { page, keyword: question.keyword }
    const { data } = await $api.call<{ data?: GoodsItem[] }>(`${API_GOODS}/goods/search/`, query)
    const rows = listOf(data?.data)
    return { rows, isLast: rows.length < PAGE_SIZE }
  })

  return { found, search: useKeywordSearch(found), searchCode: (upc: string) => found.find({ upc }) }
}
