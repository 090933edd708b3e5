import { proxyRefs, toRaw } from 'vue'
import { useListedOrders } from '@/components/order/list/useListedOrders'
import { useBusEvent } from '@/composables/useBusEvent'
import { useFresh } from '@/composables/useFresh'
import type { Page } from '@/composables/usePagedList'
import { debounce } from '@/utils/timing'
import { underMask } from '@/utils/toast'
import type { MakeRow } from '../orders'

const PAGE_SIZE = 10

/** Production orders that come page by page, for `MakeOrderRows`. */
export function useMakeOrders(ask: (paging: { page: number; page_size: number }) => Promise<Page<MakeRow>>) {
  const list = useListedOrders((page) => ask({ page, page_size: PAGE_SIZE }))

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

  return proxyRefs({ ...list, next })
}

/** Has the orders on show follow what is done with them. Covered: until that shows, a second tap would do it again. */
export function useChangedOrders(renew: () => Promise<unknown>) {
  const onChanged = debounce(() => underMask(renew), 20)
  useFresh(onChanged)
  // A call for couriers is told here alone.
  useBusEvent('resetOrder', onChanged)
}

export type MakeOrders = ReturnType<typeof useMakeOrders>
