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

/** Asks for the first orders while their page is still to come. */
export async function prepareOrders(status?: string) {
  const tab = startTab(await useSettingStore().getOrderTabs(), status)
  if (tab) await askFirstPage(tab.value, loadFilter())
}

/** The order list's tabs with their counters, over both order back ends. */
export function useOrderList(filters: OrderQuery) {
  const settings = useSettingStore()
  const tabs = shallowRef<OrderTabList[]>([])
  const currentStatus = ref('')
  const current = computed(() => tabs.value.find(({ status }) => status === currentStatus.value))
  const notifyOrder = shallowRef<Partial<OrderCounters>>({})

  let asked = 0
  /** Counters that were asked for earlier belong to another filter. */
  let oldest = 0
  /** What each back end counted last, and the request that it answered. */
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

  /** What is done with many orders at once brings a push for each. */
  const countSoon = debounce(getOrderNotify, 50)

  /** A tab that isn't up to date is loaded when it comes on show. So are the counters. */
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

  /** Settings were changed elsewhere: the tabs that stay keep their orders, which may look different now. */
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

  /** The user asks for everything anew: the list on show from its first page, the others when they come on show. */
  async function onPullingDown(isMasked?: boolean) {
    expireAll()
    void getOrderNotify()
    await current.value?.reload(isMasked)
  }

  /** Another filter holds: old orders and counters are none of it. */
  function restart() {
    oldest = asked + 1
    counted = {}
    for (const tab of tabs.value) tab.clear()
    return onPullingDown()
  }

  /** Something was done here, or unseen while the app was away: any tab may have changed. */
  function refresh() {
    expireAll()
    void getOrderNotify()
    void current.value?.renew()
  }

  // At a bad start the settings, which alone tell of the second back end, come after the list.
  watch(
    () => Number(settings.getSettingConfig.is_eleme) > 0,
    (isMore) => isMore && refresh(),
  )

  /** The same orders on other cards: they stay while they are brought up to date. */
  function redraw() {
    for (const tab of tabs.value) tab.untick()
    refresh()
  }

  /** News of an order from elsewhere. The merchant may want to reload the list on show by hand only. */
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
