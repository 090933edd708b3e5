import { nextTick, onScopeDispose, reactive, ref, shallowRef, useId, watch } from 'vue'
import { $api, showFailure } from '@/api'
import { orderNames, ordersAsked } from '@/components/order/changeOrder'
import { useBusEvent } from '@/composables/useBusEvent'
import { useLoad } from '@/composables/useLoad'
import { API_ELEME } from '@/config/settings'
import { useSettingStore } from '@/store/modules/setting'
import { useShopStore } from '@/store/modules/shop'
import type { MapOrder } from '@/types/group'
import type { ShopDetail } from '@/types/shop'
import { listOf } from '@/utils/data'
import { currentDay } from '@/utils/currentDay'
import { service } from '@/utils/service'
import { debounce } from '@/utils/timing'
import { useGroupMap } from './useGroupMap'
import { useMerge } from './useMerge'

export interface GroupFilter {
  /** Name of the time by which orders are filtered, such as "order_time". */
  filter_time: string
  /** In hours; 0: no limit. */
  filter_interval: number
}

/** Shows a shop's orders on a map, where staff pick some of them to be merged. */
export function useOrderGroup() {
  const settings = useSettingStore()
  const shops = useLoad(() => useShopStore().getAccessShops())
  const shop = shallowRef<ShopDetail>()
  const filter = reactive<GroupFilter>({
    filter_time: 'order_time',
    filter_interval: 0,
    ...service.getGroupFilter(),
  })
  let isEleme = false
  const isRefreshing = ref(false)
  const isMapFailed = ref(false)
  /** Shown if there are no orders on the map. */
  const note = ref('')

  const mapId = useId()
  const map = useGroupMap(mapId, tapOrder)
  const merge = useMerge({
    place: () => ({ shopId: shop.value?.id ?? 0, baseUrl: isEleme ? API_ELEME : '' }),
    onSent: map.hide,
    onLost: refreshData,
  })
  watch(() => merge.selectedIds, map.select)

  function tapOrder(order: MapOrder) {
    if (merge.toggle(order)) map.lower(order)
  }

  let newest = 0
  onScopeDispose(() => newest++)

  async function getOrders(root: string) {
    const shown = ordersAsked(root === API_ELEME)
    const fields = { ...filter, shop_id: shop.value!.id }
    const { data } = await $api.call<MapOrder[]>(`${root}/group/data/`, fields, 'get')
    return { orders: listOf(data), shown }
  }

  async function initData() {
    const request = ++newest
    isEleme = Number(settings.getSettingConfig.is_eleme) > 0
    const stop = () => setTimeout(() => request === newest && (isRefreshing.value = false), 500)
    try {
      const replies = [await getOrders('').finally(stop)]
      if (isEleme) replies.push(await getOrders(API_ELEME))
      if (request !== newest) return
      loadOrderMarker(replies.flatMap(({ orders }) => orders))
      for (const { shown } of replies) shown()
    } catch (error) {
      if (request !== newest) return
      note.value = '订单加载失败，请刷新'
      showFailure(error)
    }
  }

  /** Ids of the orders on the map; emptied when the filter changes. */
  let listed: string[] = []

  /** Deselects orders that went out elsewhere: merges with them fail, and they have no mark left to tap. */
  function dropGone(ids: string[]) {
    const isRefused = !merge.groups.orders?.length
    const isGone = (id: string) => !ids.includes(id) && (listed.includes(id) || isRefused)
    const gone = merge.container.filter(({ id }) => isGone(String(id)))
    if (gone.length || isRefused) merge.removeItem(...gone)
    listed = ids
  }

  function loadOrderMarker(orders: MapOrder[]) {
    dropGone(orders.map(({ id }) => String(id)))
    for (const { id, sn } of orders) {
      if (!orderNames.has(String(id))) orderNames.set(String(id), `#${sn ?? ''}`)
    }
    if (!orders.length) note.value = '暂无可拼单的订单'
    map.draw(orders)
    map.select(merge.selectedIds)
  }

  async function loadMap() {
    const request = ++newest
    isMapFailed.value = false
    isRefreshing.value = true
    note.value = ''
    await nextTick()
    try {
      await map.show(shop.value!)
    } catch {
      isMapFailed.value = true
      return
    }
    if (request === newest) await initData()
  }

  function refreshData() {
    if (shop.value) void loadMap()
  }

  function changeShop(chosen: ShopDetail) {
    shop.value = chosen
    merge.resetContainer()
    keyword.value = ''
    void loadMap()
  }
  watch(
    () => shops.data,
    (list) => list?.[0] && changeShop(list[0]),
    { flush: 'post' },
  )

  function selectFilter(choice: Partial<GroupFilter>) {
    Object.assign(filter, choice)
    listed = []
    service.setGroupFilter({ ...filter })
    refreshData()
  }

  /** An order was changed, and can't be changed again until a list shows its new state. */
  useBusEvent('resetOrder', (order) => order && refreshData())
  watch(currentDay, () => {
    // Orders that another filter would list now haven't gone out.
    listed = []
    refreshData()
  })

  const keyword = ref('')
  /** Whether text was added: nobody searches while deleting. The search waits a moment, as "1" may become "15". */
  let isTyped = false
  const searchTyped = debounce(() => isTyped && search(), 500)
  watch(keyword, (text, former) => {
    isTyped = text.length > former.length
    searchTyped()
  })
  onScopeDispose(() => (isTyped = false))

  function search() {
    isTyped = false
    const order = map.find(keyword.value.trim())
    if (!order) return
    if (merge.selectedIds.includes(String(order.id))) map.center(order)
    else tapOrder(order)
  }

  return reactive({
    shops,
    shop,
    filter,
    isRefreshing,
    isMapFailed,
    note,
    mapId,
    merge,
    keyword,
    search,
    changeShop,
    refreshData,
    selectFilter,
  })
}
