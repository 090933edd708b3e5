import { ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { showFailure } from '@/api'
import { loadFilter, useOrderFilter } from '@/components/order/list/useOrderFilter'
import { useOrderList } from './useOrderList'
import { useBusEvent } from '@/composables/useBusEvent'
import { STYLE_BATCH } from '@/lib/const/orderFilter'
import { useAppStore } from '@/store/modules/app'
import { useSettingStore } from '@/store/modules/setting'
import { afterPaint, debounce, showsAfter } from '@/utils/timing'

/** What happens to the order list: its filter, news of orders, and what the cards ask for. */
export function useOrderPage() {
  const route = useRoute()
  const settings = useSettingStore()
  const { filters, shopTitle, selectFilter, onSelectShop, recheck } = useOrderFilter(
    () => list.restart(),
    () => list.redraw(),
  )
  const list = useOrderList(filters)
  watch(list.notifyOrder, (counters) => Object.values(counters).some(Boolean) || recheck())
  /** The tabs could not be had. */
  const isFailed = ref(false)

  async function loadTabs(reset = false) {
    isFailed.value = false
    try {
      await list.initTabs(await settings.getOrderTabs(reset), String(route.query.status))
    } catch (error) {
      // Those that are on show stay when they could not be renewed.
      isFailed.value = !list.tabs.value.length
      showFailure(error)
    }
  }

  /** Without tabs there is no list to renew: they may be had by now. */
  const hearOfOrders = (...news: Parameters<typeof list.orderChanged>) =>
    isFailed.value ? loadTabs() : list.orderChanged(...news)

  /** Changed on another phone. Those on show stay when they can't be had. */
  async function followSettings() {
    if (filters.type !== STYLE_BATCH) filters.type = loadFilter().type
    if (!list.tabs.value.length) return
    const tabs = await settings.getOrderTabs().catch(() => [])
    if (tabs.length) list.followTabs(tabs)
  }

  useBusEvent('refreshOrderTabs', () => loadTabs(true))
  useBusEvent('updateSetting', followSettings)
  useBusEvent('refreshOrder', hearOfOrders)
  // What is done with many orders at once is told for each.
  useBusEvent('resetOrder', debounce(list.refresh, 20))
  // What was pushed meanwhile may not have come.
  useBusEvent('appResume', () => hearOfOrders())

  /** Beneath an order that was opened from elsewhere the list may never be seen, and must not keep that waiting. */
  let isSeen = false
  watch(
    () => route.name === 'orderIndex',
    (isOnShow) => {
      if (!isOnShow || isSeen) return
      isSeen = true
      showsAfter(loadTabs())
    },
    { immediate: true },
  )

  /**
   * The start-up work begins when the user has the first orders before them. On later visits little is left of it, and
   * the rows that it puts above the orders must not push them away under a finger.
   */
  const isStarted = ref(Object.keys(useAppStore().getAppIndex).length > 0)
  void afterPaint().then(() => setTimeout(() => (isStarted.value = true), 1000))

  return {
    ...list,
    filters,
    shopTitle,
    selectFilter,
    onSelectShop,
    isFailed,
    isStarted,
    loadTabs,
  }
}
