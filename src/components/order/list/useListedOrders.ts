import { ordersAsked } from '@/components/order/changeOrder'
import { usePagedList, type Page } from '@/composables/usePagedList'

/** Orders of both back ends that come together, page by page, from one request; for `FoundOrderRows`. */
export function useListedOrders<Row>(ask: (page: number) => Promise<Page<Row>>) {
  /** To be called once the loaded orders are on the screen: then changed ones can be changed again (`ordersAsked`). */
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
