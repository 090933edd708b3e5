import { proxyRefs } from 'vue'
import { $api, showFailure } from '@/api'
import type { Query } from '@/api/HttpRequest'
import { isChanging, orderAsked, ordersAsked } from '@/components/order/changeOrder'
import { loadOrderDetail } from '@/components/order/detail/loadOrderDetail'
import { useBusEvent } from '@/composables/useBusEvent'
import { usePagedList } from '@/composables/usePagedList'
import { useSettingStore } from '@/store/modules/setting'
import type { Order } from '@/types/order'
import { listOf } from '@/utils/data'
import { debounce } from '@/utils/timing'
import { backEndsOf, orderBy, readOrder, type BackEnd } from './orderPages'

const PAGE_SIZE = 10

/**
 * Orders of any day that were searched for on both back ends, for `SteadyRows`. Each order is updated after a
 * change and keeps its place, even if the search would no longer find it.
 */
export function useFoundOrders(paths: Record<BackEnd, string>, question: () => Query) {
  const settings = useSettingStore()
  const inOrder = (orders: Order[]) => [...orders].sort(orderBy(Number(question().sort)))
  let asked: BackEnd[] = []
  /** To be called once the loaded orders are on the screen: then changed ones can be changed again (`ordersAsked`). */
  const untold: (() => void)[] = []
  let sight = { first: '', last: '' }
  /** Fields of the latest request. */
  let params: Query = {}

  async function getPage(page: number) {
    const { is_eleme } = await settings.getSetting()
    asked = backEndsOf('', is_eleme)
    const query = (params = { ...question(), count: PAGE_SIZE, page })
    const tell = page === 1 ? [ordersAsked(false), ordersAsked(true)] : []
    const came = await Promise.all(
      asked.map(async (backEnd) => {
        const { data } = await $api.call<Order[]>(paths[backEnd], query, 'get')
        return listOf(data).map((order) => readOrder(order))
      }),
    )
    untold.push(...tell)
    return {
      rows: came.length > 1 ? inOrder(came.flat()) : came[0]!,
      isLast: came.every((orders) => orders.length < PAGE_SIZE),
    }
  }

  /** Sorts only the orders above those in view, so that nothing moves under the finger. New orders come last. */
  function join(known: Order[], added: Order[]) {
    const passed =
      asked.length > 1
        ? Math.max(
            known.findIndex(({ id }) => id === sight.first),
            0,
          )
        : 0
    return [...inOrder(known.slice(0, passed)), ...known.slice(passed), ...added]
  }

  const list = usePagedList(getPage, { isFree: true, join })

  /** Orders are reloaded one request after the other, so that no older answer replaces a newer one. */
  let loading: Promise<unknown> = Promise.resolve()
  const load = (ask: () => Promise<unknown>) => (loading = Promise.all([loading, ask()]))

  async function renew(known: Order) {
    const tell = orderAsked(known.id)
    const order = readOrder({ ...known, ...(await loadOrderDetail({ orderId: known.id })) })
    list.rows.value = list.rows.value.map((each) => (each === known ? order : each))
    untold.push(tell)
  }

  const renewAll = (which: () => Order[]) =>
    (loading = loading.then(() => Promise.all(which().map(renew))).catch(showFailure))

  function inSight() {
    const ids = list.rows.value.map(({ id }) => id)
    return list.rows.value.slice(ids.indexOf(sight.first), ids.indexOf(sight.last) + 1)
  }

  const renewChanged = debounce(() => renewAll(() => list.rows.value.filter(({ id }) => isChanging(id))), 20)
  useBusEvent('resetOrder', renewChanged)
  // Without a status the event means that a change was refused, or that pushes may have been missed.
  useBusEvent('refreshOrder', (status) => status || renewAll(inSight))
  useBusEvent('appResume', () => renewAll(inSight))

  return proxyRefs({
    ...list,
    getParams: () => params,
    reload: () => load(list.reload),
    restart: () => load(list.restart),
    shown() {
      for (const tell of untold.splice(0)) tell()
    },
    look: (first: string, last: string) => (sight = { first, last }),
  })
}
