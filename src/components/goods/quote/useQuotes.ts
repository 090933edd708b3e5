import { shallowRef } from 'vue'
import { $api } from '@/api'
import { useFresh } from '@/composables/useFresh'
import { usePagedList } from '@/composables/usePagedList'
import { API_GOODS } from '@/config/settings'
import type { GoodsTab } from '@/types/goods'
import type { QuoteGoods, QuotePage } from '@/types/quote'
import { listOf } from '@/utils/data'
import { $toast } from '@/utils/toast'

const COUNT = 20

/** The tab of quotes that wait for the head office. */
export const QUOTE_WAITING = 11

interface Question {
  filter: NonNullable<GoodsTab['filter']>
  /** Of one store; empty: of all. */
  accountId: string | number
}

/**
 * Stores' quotes, the later pages above the earlier ones, and the head office's answers to them. `onReview` has the list
 * read again.
 */
export function useQuotes(question: () => Question, onReview: () => unknown) {
  const tabs = shallowRef<GoodsTab[]>([])
  let asked = question()
  const paged = usePagedList<{ rows: QuoteGoods[]; isLast: boolean }>(
    async (page) => {
      if (page === 1) asked = question()
      const query = { page, count: COUNT, ...asked }
      const { data } = await $api.call<QuotePage>(`${API_GOODS}/quote/list/`, query)
      tabs.value = listOf(data?.num)
      const rows = listOf(data?.data)
      return { rows, isLast: rows.length < COUNT }
    },
    { isFree: true, join: (known, added) => [...added, ...known] },
  )
  // What is read anew goes at once: the store or the tab may be another one since.
  const list = { ...paged, reload: paged.restart }
  useFresh(list.renew)

  /** Passes quotes or refuses them. */
  async function review(isPassed: boolean, goodsId: QuoteGoods['id'][]) {
    const check = isPassed ? 1 : 2
    await $api.call(`${API_GOODS}/quote/check/`, { goodsId, check })
    $toast('操作成功')
    for (const goods of list.rows.value) if (goodsId.includes(goods.id)) goods.is_check = check
    await onReview()
  }

  return { tabs, list, review }
}
