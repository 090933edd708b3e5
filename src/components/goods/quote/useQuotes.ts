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

/** Code of the tab with the quotes (new prices that stores ask for) that wait for the head office. */
export const QUOTE_WAITING = 11

/**
 * Tells quotes apart by every price on their cards. If a store changes its price, that is another quote: a tick or tap
 * that was meant for the former one doesn't count for it.
 */
export const quoteKey = ({ id, skus, rangeSale, rangeActive }: Partial<QuoteGoods>) =>
  [
    id,
    listOf(skus).map((sku) => [sku.id, sku.price]),
    [...listOf(rangeSale), ...listOf(rangeActive)].map(({ price }) => price),
  ].join()

interface Question {
  filter: NonNullable<GoodsTab['filter']>
  /** Id of one store; empty for all stores. */
  accountId: string | number
}

/**
 * The new prices that a chain's stores ask for, and the head office's answers. When the user loads more, the
 * new rows are added above the others. `onReview` is called after each answer, before the list is loaded again.
 */
export function useQuotes(question: () => Question, onReview = () => {}) {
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
  let latest: Promise<unknown> | undefined
  /** Resolves with nothing only if loading has failed: if a later call overtakes this one, its answer counts for both. */
  function renew() {
    const own: Promise<unknown> = paged.renew().then((page) => page ?? (own === latest ? undefined : latest))
    return (latest = own)
  }
  // Reloading empties the list at once, because the user may have chosen another store or tab.
  const list = { ...paged, reload: paged.restart, renew }
  useFresh(list.renew)

  /**
   * The service accepts whatever price a store asks for by then. So the list is loaded again, and unless these quotes
   * still wait in it, nothing is accepted.
   */
  async function needUnchanged(quotes: QuoteGoods[]) {
    // The failure has been toasted.
    if (!(await list.renew())) throw {}
    const waiting = new Set(list.rows.value.filter((row) => !Number(row.is_check)).map(quoteKey))
    if (!quotes.every((quote) => waiting.has(quoteKey(quote))))
      throw { message: '报价有变动，请核对后再审核' }
  }

  /** Accepts or refuses quotes, given as the user sees them. */
  async function review(isPassed: boolean, quotes: QuoteGoods[]) {
    if (isPassed) await needUnchanged(quotes)
    const goodsId = [...new Set(quotes.map(({ id }) => id))]
    const check = isPassed ? 1 : 2
    await $api.call(`${API_GOODS}/quote/check/`, { goodsId, check })
    $toast('操作成功')
    for (const goods of list.rows.value) if (goodsId.includes(goods.id)) goods.is_check = check
    onReview()
    // Not emptied meanwhile: other cards may be waiting for the list to be loaded again.
    await list.renew()
  }

  return { tabs, list, review }
}
