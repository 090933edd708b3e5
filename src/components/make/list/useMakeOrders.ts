import { proxyRefs } from 'vue'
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

  return proxyRefs({
    ...usePagedList(getPage, { isFree: true }),
    shown() {
      for (const tell of untold.splice(0)) tell()
    },
  })
}

export type MakeOrders = ReturnType<typeof useMakeOrders>
