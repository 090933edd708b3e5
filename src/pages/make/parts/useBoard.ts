/*
 * Keeps a paged list for each status and a counter for each tab, all asked for with the same shop
 * and source. Showing a tab renews its list, and each first page that arrives also brings new
 * counts. A change of shop or filter empties everything but reloads only the visible list; the
 * others are asked for once their tab is opened.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { materialsOf, readOrder } from '@/components/make/orders'
import { useChangedOrders, useMakeOrders } from '@/components/make/list/useMakeOrders'
import { useBusEvent } from '@/composables/useBusEvent'
import { MAKE_STATUSES } from '@/lib/const/make'
import { useMakeStore } from '@/store/modules/make'
import type { MakeStatus } from '@/types/make'
import { listOf } from '@/utils/data'
import { askTwice, debounce } from '@/utils/timing'
import { useBoardFilter } from './useBoardFilter'

/** The production orders of one shop or of all shops, in a list for each status. */
export function useBoard() {
  const make = useMakeStore()
  const status = ref<MakeStatus>('wait')
  const shop = shallowRef<{ id: number | string; title?: string }>({ id: 0, title: '全部门店' })
  // `askAnew` uses `lists`, which is defined further down, so it must not be called before the
  // setup has got there.
  const { filters, selectFilter, recheck } = useBoardFilter(askAnew)
  const question = () => ({ shop_id: Number(shop.value.id), source: filters.source })

  const counts = shallowRef<Partial<Record<MakeStatus, number | string>>>({})
  // Number of the newest request for counts. A reply to an older one is dropped, or it could show
  // the counts of a former shop.
  let newestCount = 0

  async function loadCounts() {
    const request = ++newestCount
    // If this fails, the tabs keep the counts they have, and no message is shown.
    const count = await askTwice(() => make.makeGetSummary(question())).catch(() => undefined)
    if (!count || request !== newestCount) return
    counts.value = { wait: count.wait_num, making: count.making_num, complete: count.complete_num }
    // With no orders in any tab, the filters are checked again. A missing count is taken like a
    // zero here.
    if (!Object.values(counts.value).some(Number)) recheck()
  }

  const listFor = (key: MakeStatus) =>
    useMakeOrders(async (paging) => {
      const order = Number(filters.sort[key]) || 0
      const { data } = await make.makeGetOrderList({ ...paging, ...question(), status: key, order })
      // Further pages leave the counts alone, and the rows don't wait for them.
      if (paging.page === 1) void loadCounts()
      const orders = listOf(data?.data)
      return {
        rows: orders.map((each) => ({ ...readOrder(each), material_text: materialsOf(each) })),
        isLast: !!data?.is_last || !orders.length,
      }
    })
  const lists = { wait: listFor('wait'), making: listFor('making'), complete: listFor('complete') }

  function askAnew() {
    // Makes any count that is still on its way outdated before the old ones are cleared.
    newestCount++
    counts.value = {}
    for (const list of Object.values(lists)) list.clear()
    void lists[status.value].reload()
  }

  function selectShop(chosen: typeof shop.value) {
    shop.value = chosen
    askAnew()
  }

  const renew = () => lists[status.value].renew()
  // Runs at once as well, which loads the first tab, so `lists` has to exist by now.
  watch(status, renew, { immediate: true })
  useBusEvent('appResume', debounce(renew))

  useChangedOrders(renew)

  const tabs = computed(() =>
    MAKE_STATUSES.map((tab) => {
      // Undefined means not known yet and is passed on as it is; only a real zero becomes "--".
      const count = counts.value[tab.key]
      return { ...tab, count: count !== undefined && Number(count) === 0 ? '--' : count }
    }),
  )

  return { status, tabs, counts, lists, shop, selectShop, filters, selectFilter }
}
