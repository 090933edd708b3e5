import { ordersAsked } from '@/components/order/changeOrder'
import { usePagedList, type Page } from '@/composables/usePagedList'

/** Orders of both back ends that come page by page from one place, for `FoundOrderRows`. */
export function useListedOrders<Row>(ask: (page: number) => Promise<Page<Row>>) {
  /** Tell that orders have come, once the user sees them. */
  const untold: (() => void)[] = []

  async function getPage(page: number) {
    const tell = page === 1 ? [ordersAsked(false), ordersAsked(true)] : []
    const answer = await ask(page)
    untold.push(...tell)
    return answer
  }

  return {
    ...usePagedList(getPage, { isFree: true }),
    shown() {
      for (const tell of untold.splice(0)) tell()
    },
  }
}
