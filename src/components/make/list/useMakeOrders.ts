import { proxyRefs, toRaw } from 'vue'
import { ordersAsked } from '@/components/order/changeOrder'
import { usePagedList, type Page } from '@/composables/usePagedList'
import type { MakeRow } from '../orders'

const PAGE_SIZE = 10

/** Production orders that come page by page, for `MakeOrderRows`. */
export function useMakeOrders(ask: (paging: { page: number; page_size: number }) => Promise<Page<MakeRow>>) {
  /** Tell that orders have come, once the user sees them. */
  const untold: (() => void)[] = []

  async function getPage(page: number) {
    const tell = page === 1 ? [ordersAsked(false), ordersAsked(true)] : []
    const answer = await ask({ page, page_size: PAGE_SIZE })
    untold.push(...tell)
    return answer
  }

  const list = usePagedList(getPage, { isFree: true })

  /** What others begin meanwhile leaves the list, and the rest moves up a page: none of it may be passed over. */
  async function next() {
    const known = toRaw(list.rows.value)
    const last = known.at(-1)
    if (!last || !(await list.next())) return
    const { rows } = await ask({ page: Math.ceil(known.length / PAGE_SIZE), page_size: PAGE_SIZE })
    // It says nothing about rows that have come since, or about another question.
    const isOvertaken = !toRaw(list.rows.value).includes(last)
    if (!isOvertaken && rows.at(-1)?.id !== last.id) await list.renew()
  }

  return proxyRefs({
    ...list,
    next,
    shown() {
      for (const tell of untold.splice(0)) tell()
    },
  })
}

export type MakeOrders = ReturnType<typeof useMakeOrders>
