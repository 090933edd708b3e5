import { ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { showFailure } from '@/api'
import { loadFilter, useOrderFilter } from '@/components/order/list/useOrderFilter'
import { useOrderList } from './useOrderList'
import { useBusEvent } from '@/composables/useBusEvent'
import { STYLE_BATCH } from '@/lib/const/orderFilter'
import { useAppStore } from '@/store/modules/app'
import { useSettingStore } from '@/store/modules/setting'
import { currentDay } from '@/utils/currentDay'
import { afterPaint, debounce, showsAfter } from '@/utils/timing'

/** The order list with its filter: reacts to news about orders and to changed settings. */
export function useOrderPage() {
  const route = useRoute()
  const settings = useSettingStore()
  const { filters, shopTitle, selectFilter, onSelectShop, recheck } = useOrderFilter(
    () => list.restart(),
    () => list.redraw(),
  )
  const list = useOrderList(filters)
  watch(list.notifyOrder, (counters) => Object.values(counters).some(Boolean) || recheck())
  /** The tabs failed to load. */
  const isFailed = ref(false)

  async function loadTabs(reset = false) {
    isFailed.value = false
    try {
      await list.initTabs(await settings.getOrderTabs(reset), String(route.query.status))
    } catch (error) {
      // Tabs that are on show stay if they can't be reloaded.
      isFailed.value = !list.tabs.value.length
      showFailure(error)
    }
  }

  /** If the tabs failed to load there is no list to reload, so the tabs are requested again. */
  const hearOfOrders = (...news: Parameters<typeof list.orderChanged>) =>
    isFailed.value ? loadTabs() : list.orderChanged(...news)

  /** Settings were changed on another phone. If the new tabs can't be loaded, the ones on show stay. */
  async function followSettings() {
    if (filters.type !== STYLE_BATCH) filters.type = loadFilter().type
    if (!list.tabs.value.length) return
    const tabs = await settings.getOrderTabs().catch(() => [])
    if (tabs.length) list.followTabs(tabs)
  }

  useBusEvent('refreshOrderTabs', () => loadTabs(true))
  useBusEvent('updateSetting', followSettings)
  useBusEvent('refreshOrder', hearOfOrders)
  // An action on many orders sends this event for each of them.
  useBusEvent('resetOrder', debounce(list.refresh, 20))
  // Pushes may have been missed while the app was in the background.
  useBusEvent('appResume', () => hearOfOrders())
  // Orders for "明天" are due today, also where the list is only reloaded by hand.
  watch(currentDay, list.refresh)

  /** If the app opens with a single order, as from a push, the list behind it is loaded only once it is seen. */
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
   * The start-up work begins after the user has seen the first orders. On later visits little of it is left,
   * and it begins at once: the rows that it adds above the orders must not push them away under a finger.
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
