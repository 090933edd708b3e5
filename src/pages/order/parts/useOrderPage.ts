import { ref } from 'vue'
import { useRoute } from 'vue-router'
import { showFailure } from '@/api'
import { useOrderFilter } from '@/composables/order/useOrderFilter'
import { useOrderList } from '@/composables/order/useOrderList'
import { useBusEvent } from '@/composables/useBusEvent'
import { useSettingStore } from '@/store/modules/setting'
import type { Order } from '@/types/order'
import { debounce, showsAfter } from '@/utils/timing'

/** What happens to the order list: its filter, news of orders, and what the cards ask for. */
export function useOrderPage() {
  const route = useRoute()
  const settings = useSettingStore()
  const { filters, shopTitle, selectFilter, onSelectShop } = useOrderFilter(() => list.restart())
  const list = useOrderList(filters)
  /** The tabs could not be had. */
  const isFailed = ref(false)

  async function loadTabs(reset = false) {
    isFailed.value = false
    try {
      await list.initTabs(await settings.getOrderTabs(reset), String(route.query.status))
    } catch (error) {
      isFailed.value = true
      showFailure(error)
    }
  }

  /** A dispatch can report its end twice. */
  const refresh = debounce(list.refresh, 20)

  useBusEvent('refreshOrderTabs', () => loadTabs(true))
  useBusEvent('refreshOrder', list.orderChanged)
  useBusEvent('resetOrder', refresh)
  // What was pushed meanwhile may not have come.
  useBusEvent('appResume', () => list.orderChanged())
  showsAfter(loadTabs())

  const actions = () => import('./cardActions')

  async function addTip(order: Order) {
    const { addTip: open } = await actions()
    await open(order)
  }

  async function openCancel(request: Parameters<Awaited<ReturnType<typeof actions>>['openCancel']>[0]) {
    const { openCancel: open } = await actions()
    if (await open(request)) refresh()
  }

  async function checkOrderGoods(order: Order) {
    const { checkOrderGoods: open } = await actions()
    await open(order)
  }

  return {
    ...list,
    filters,
    shopTitle,
    selectFilter,
    onSelectShop,
    isFailed,
    loadTabs,
    refresh,
    addTip,
    openCancel,
    checkOrderGoods,
  }
}
