import { proxyRefs, toRaw, watch } from 'vue'
import { useListedOrders } from '@/components/order/list/useListedOrders'
import { useBusEvent } from '@/composables/useBusEvent'
import { useFresh } from '@/composables/useFresh'
import type { Page } from '@/composables/usePagedList'
import { currentDay } from '@/utils/currentDay'
import { debounce } from '@/utils/timing'
import { underMask } from '@/utils/toast'
import type { MakeRow } from '../orders'

const PAGE_SIZE = 10

/** Production orders that come page by page, for `MakeOrderRows`. */
export function useMakeOrders(ask: (paging: { page: number; page_size: number }) => Promise<Page<MakeRow>>) {
  const list = useListedOrders((page) => ask({ page, page_size: PAGE_SIZE }))

  /**
   * Loads the next page. If colleagues have started on listed orders meanwhile, the others have moved up and
   * some would be missing: then the list is reloaded.
   */
  async function next() {
    const known = toRaw(list.rows.value)
    const last = known.at(-1)
    if (!last || !(await list.next())) return
    const { rows } = await ask({ page: Math.ceil(known.length / PAGE_SIZE), page_size: PAGE_SIZE })
    // The rows were reloaded meanwhile, or belong to another request: this reply says nothing about them.
    const isOvertaken = !toRaw(list.rows.value).includes(last)
    if (!isOvertaken && rows.at(-1)?.id !== last.id) await list.renew()
  }

  return proxyRefs({ ...list, next })
}

/** Reloads the shown orders after changes. Masked, or a second tap could repeat an action meanwhile. */
export function useChangedOrders(renew: () => Promise<unknown>) {
  const onChanged = debounce(() => underMask(renew), 20)
  useFresh(onChanged)
  // When couriers are called for an order, only this event tells it.
  useBusEvent('resetOrder', onChanged)
  watch(currentDay, renew)
}

export type MakeOrders = ReturnType<typeof useMakeOrders>
