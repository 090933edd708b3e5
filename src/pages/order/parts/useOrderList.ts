import { computed, ref, shallowRef, watch } from 'vue'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import { useSettingStore } from '@/store/modules/setting'
import type { OrderTab } from '@/types/setting'
import { askTwice, debounce } from '@/utils/timing'
import { askBackEnds } from '@/components/order/list/askBackEnds'
import {
  backEndsOf,
  isStale,
  sumCounters,
  type BackEnd,
  type CounterReply,
  type OrderCounters,
} from '@/components/order/list/orderPages'
import { askFirstPage, createOrderTab, type OrderTabList } from './orderTab'
import { loadFilter, type OrderQuery } from '@/components/order/list/useOrderFilter'

const paths = { main: '/notify/index/', eleme: `${API_ELEME}/notify/index/` }

const startTab = (records: OrderTab[], status?: string) =>
  records.find(({ value }) => value === status) ?? records[0]

/** Requests the first orders before the page that shows them is ready. */
export async function prepareOrders(status?: string) {
  const tab = startTab(await useSettingStore().getOrderTabs(), status)
  if (tab) await askFirstPage(tab.value, loadFilter())
}

/** The tabs of the order list with their counters, from both order back ends. */
export function useOrderList(filters: OrderQuery) {
  const settings = useSettingStore()
  const tabs = shallowRef<OrderTabList[]>([])
  const currentStatus = ref('')
  const current = computed(() => tabs.value.find(({ status }) => status === currentStatus.value))
  const notifyOrder = shallowRef<Partial<OrderCounters>>({})

  let asked = 0
  /** Replies to requests before this one belong to a former filter. */
  let oldest = 0
  /** The latest counters of each back end, with the number of the request that they answered. */
  let counted: Partial<Record<BackEnd, { request: number; reply: CounterReply }>> = {}

  async function getOrderNotify() {
    if (!tabs.value.length) return
    const request = ++asked
    const query = { source: filters.source, shop_id: filters.shop_id || '0', city: filters.city }
    const backEnds = backEndsOf(filters.source, settings.getSettingConfig.is_eleme)
    await askBackEnds(
      backEnds,
      async (backEnd) => {
        const ask = () => $api.call<CounterReply>(paths[backEnd], query, 'get')
        return (await askTwice(ask)).data ?? {}
      },
      ({ came }) => {
        if (request < oldest) return
        for (const backEnd of backEnds) {
          const reply = came[backEnd] ?? {}
          const isNews = request >= (counted[backEnd]?.request ?? 0)
          if (isNews && Object.keys(reply).length) counted[backEnd] = { request, reply }
        }
        const replies = backEnds.flatMap((backEnd) => counted[backEnd]?.reply ?? [])
        if (replies.length) notifyOrder.value = sumCounters(replies)
      },
    )
  }

  /** An action on many orders causes one push for each of them. */
  const countSoon = debounce(getOrderNotify, 50)

  /** A tab that isn't up to date is loaded when it is opened, and the counters with it. */
  async function open(tab?: OrderTabList) {
    const loading = tab?.open()
    if (loading) void getOrderNotify()
    await loading
  }
  watch(currentStatus, () => open(current.value))

  async function initTabs(records: OrderTab[], status?: string) {
    tabs.value = records.map((record) => createOrderTab(record, filters))
    currentStatus.value = startTab(records, status)?.value ?? ''
    await open(current.value)
  }

  /** Settings were changed on another phone: tabs that remain keep their orders, which may look different now. */
  function followTabs(records: OrderTab[]) {
    const former = tabs.value
    tabs.value = records.map((record) => {
      const known = former.find(({ status }) => status === record.value)
      return known ? Object.assign(known, { title: record.title }) : createOrderTab(record, filters)
    })
    currentStatus.value = startTab(records, currentStatus.value)?.value ?? ''
    refresh()
  }

  const expireAll = () => tabs.value.forEach((tab) => tab.expire())

  /** The user reloads: the open tab starts again at its first page, the others load when they are opened. */
  async function onPullingDown(isMasked?: boolean) {
    expireAll()
    void getOrderNotify()
    await current.value?.reload(isMasked)
  }

  /** The filter was changed: old orders and counters don't belong to the new one. */
  function restart() {
    oldest = asked + 1
    counted = {}
    for (const tab of tabs.value) tab.clear()
    return onPullingDown()
  }

  /** An order was changed here, or the app was in the background: any tab may be out of date. */
  function refresh() {
    expireAll()
    void getOrderNotify()
    void current.value?.renew()
  }

  // On a bad line the settings may load after the list, and only they tell that there is a second back end.
  watch(
    () => Number(settings.getSettingConfig.is_eleme) > 0,
    (isMore) => isMore && refresh(),
  )

  /** The card style was changed: the orders stay on show while they are reloaded. */
  function redraw() {
    for (const tab of tabs.value) tab.untick()
    refresh()
  }

  /** An order was changed elsewhere. Merchants can choose that the open tab is only reloaded by hand. */
  function orderChanged(status?: string, former?: string) {
    const stale = tabs.value.filter((tab) => isStale(tab.status, status, former))
    for (const tab of stale) tab.expire()
    countSoon()
    const isAutomatic = Number(settings.getSettingConfig.auto_refresh ?? 1) > 0
    if (isAutomatic && stale.includes(current.value!)) void current.value!.renew()
  }

  return {
    tabs,
    currentStatus,
    current,
    notifyOrder,
    initTabs,
    followTabs,
    getOrderNotify,
    onPullingDown,
    restart,
    redraw,
    refresh,
    orderChanged,
  }
}
