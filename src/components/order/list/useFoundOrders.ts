import { onActivated, onDeactivated, proxyRefs, watch } from 'vue'
import { $api, showFailure } from '@/api'
import type { Query } from '@/api/HttpRequest'
import { isChanging, orderAsked, ordersAsked } from '@/components/order/changeOrder'
import { loadOrderDetail } from '@/components/order/detail/loadOrderDetail'
import { useBusEvent } from '@/composables/useBusEvent'
import { usePagedList } from '@/composables/usePagedList'
import { useSettingStore } from '@/store/modules/setting'
import type { Order } from '@/types/order'
import { currentDay } from '@/utils/currentDay'
import { listOf } from '@/utils/data'
import { debounce } from '@/utils/timing'
import { backEndsOf, orderBy, readOrder, renewOrder, type BackEnd } from './orderPages'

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
  /**
   * Numbers of the newest request or news, of the request that loaded the list, and by order of the latest answered one
   * since: no older answer replaces a newer one.
   */
  let newest = 0
  let listed = 0
  const answered = new Map<string, number>()
  /** Numbers of the latest news, and by order of the latest request. */
  let heard = 0
  const requested = new Map<string, number>()
  /** Each order as the list sent it: what only cards show, an order's own page may not get. */
  const sent = new Map<string, Order>()
  const isOld = ({ id }: Order) => Math.max(listed, requested.get(id) ?? 0) < heard
  /** Fields of the latest request. */
  let params: Query = {}

  async function getPage(page: number) {
    const { is_eleme } = await settings.getSetting()
    asked = backEndsOf('', is_eleme)
    const turn = ++newest
    const query = (params = { ...question(), count: PAGE_SIZE, page })
    const tell = page === 1 ? [ordersAsked(false), ordersAsked(true)] : []
    const came = await Promise.all(
      asked.map(async (backEnd) => {
        const { data } = await $api.call<Order[]>(paths[backEnd], query, 'get')
        return listOf(data).map((order) => readOrder(order))
      }),
    )
    untold.push(...tell)
    for (const order of came.flat()) sent.set(order.id, { ...order })
    const rows = came.length > 1 ? inOrder(came.flat()) : came[0]!
    if (page === 1) listed = turn
    const known = new Set(list.rows.value.map(({ id }) => id))
    for (const { id } of rows) if (!known.has(id)) requested.set(id, turn)
    return {
      rows,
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

  let loading: Promise<unknown> = Promise.resolve()
  const load = (ask: () => Promise<unknown>) => (loading = Promise.all([loading, ask()]))

  async function renew({ id }: Order) {
    const turn = ++newest
    requested.set(id, turn)
    const tell = orderAsked(id)
    const order = readOrder<Order>({ ...sent.get(id), ...(await loadOrderDetail({ orderId: id })) })
    if (turn < Math.max(listed, answered.get(id) ?? 0)) return
    answered.set(id, turn)
    list.rows.value = list.rows.value.map((known) => (known.id === id ? renewOrder(order, known) : known))
    untold.push(tell)
  }

  async function renewAll(which: () => Order[], fail: (error: unknown) => void) {
    // The list on its way would replace the orders that are read now.
    await loading
    await Promise.all(which().map((order) => renew(order).catch(fail)))
  }

  function inSight() {
    const ids = list.rows.value.map(({ id }) => id)
    return list.rows.value.slice(ids.indexOf(sight.first), ids.indexOf(sight.last) + 1)
  }

  /** The page is behind another one. */
  let isAway = false
  let isFollowing = false
  /**
   * Reads the orders in view that weren't asked for since the latest news; failures stay silent. News meanwhile lead to
   * one more reading, not one each, and behind another page to none.
   */
  async function follow() {
    if (isFollowing) return
    isFollowing = true
    const old = () => (isAway ? [] : inSight().filter(isOld))
    while (old().length) await renewAll(old, () => {})
    isFollowing = false
  }
  function hear() {
    heard = ++newest
    void follow()
  }

  const changed = () => list.rows.value.filter(({ id }) => isChanging(id))
  useBusEvent(
    'resetOrder',
    debounce(() => renewAll(changed, showFailure), 20),
  )
  // This event doesn't name the order. "created" is always about another one.
  useBusEvent('refreshOrder', (status) => void (status !== 'created' && hear()))
  useBusEvent('appResume', hear)
  watch(currentDay, hear)
  onDeactivated(() => void (isAway = true))
  // News were heard behind the other page, too: the orders out of view are only old if there were some.
  onActivated(() => {
    isAway = false
    return renewAll(inSight, () => {})
  })

  return proxyRefs({
    ...list,
    getParams: () => params,
    reload: () => load(list.reload),
    restart: () => load(list.restart),
    shown() {
      for (const tell of untold.splice(0)) tell()
    },
    look(first: string, last: string) {
      sight = { first, last }
      void follow()
    },
  })
}
