/*
 * Loads a stock report in pages for one warehouse and one period, and keeps the totals that come
 * with them. The warehouses load first, because the first of them is the report's initial filter;
 * only then does the list start. Later changes of warehouse or period set the filter and then
 * restart the list. Every request for a page goes through `load`, so that `total` is updated along
 * with the rows.
 */
import { computed, shallowRef } from 'vue'
import dayjs from 'dayjs'
import type { DateRange } from '@/components/kit/calendar'
import type { PeriodTab } from '@/components/kit/PeriodTabs.vue'
import { useLoad } from '@/composables/useLoad'
import { usePagedList } from '@/composables/usePagedList'
import type { StockReport } from '@/lib/const/stock'
import { useStockStore } from '@/store/modules/stock'
import type { Choice } from '@/types/app'
import type { StockReportPage } from '@/types/stock'
import { listOf } from '@/utils/data'

/**
 * A page with fewer rows counts as the last. This number isn't passed to `reportList`, so it has
 * to match the size of the service's pages. With exactly 40 rows, a third, empty page is what ends
 * the list.
 */
const PAGE_SIZE = 20

/**
 * Returns a function, so that "today" is worked out when the range is asked for. On the 10th,
 * `since(6)` gives the 4th to the 10th, which is seven days with both ends.
 */
const since = (days: number) => (): DateRange => ({
  start_time: dayjs().subtract(days, 'day').format('YYYY-MM-DD'),
  end_time: dayjs().format('YYYY-MM-DD'),
})

/** All periods end today, except the one that the user chooses. */
export const periods: [PeriodTab & { range: () => DateRange }, ...PeriodTab[]] = [
  { name: '昨日', range: since(1) },
  { name: '近7天', range: since(6) },
  { name: '本月', range: since(30) },
  { name: '自定义' },
]

/** A report on one warehouse and period, page by page. */
export function useReport({ url }: StockReport) {
  const store = useStockStore()
  const warehouse = shallowRef<Choice>()
  const range = shallowRef(periods[0].range())
  const total = shallowRef<NonNullable<StockReportPage['total']>>({})

  const list = usePagedList(
    async (page) => {
      const warehouse_id = warehouse.value?.value
      const { data } = await store.reportList({ field: url, warehouse_id, ...range.value, page })
      const rows = listOf(data?.data)
      return { rows, isLast: rows.length < PAGE_SIZE, total: data?.total ?? {} }
    },
    { isFree: true },
  )
  async function load(ask: typeof list.reload) {
    const page = await ask()
    // Without a page the former totals stay.
    if (page) total.value = page.total
    return page
  }

  const warehouses = useLoad(async () => {
    const named = listOf((await store.orderConfig()).warehouse).filter(({ value, name }) => value && name)
    // The default is the first warehouse in the service's order, taken before the sorting by
    // number below. If there is none, the report is requested without a warehouse.
    warehouse.value = named[0]
    void load(list.restart)
    return [...named].sort((one, other) => Number(one.value) - Number(other.value))
  })

  function chooseWarehouse(chosen: Choice) {
    warehouse.value = chosen
    void load(list.restart)
  }
  async function choosePeriod(chosen: DateRange, _period: PeriodTab, isNewDay: boolean) {
    range.value = chosen
    // For a new day `renew` is tried first, and a restart follows only if it brings no page. Any
    // other change of period restarts at once.
    if (!isNewDay || !(await load(list.renew))) void load(list.restart)
  }

  const rows = { ...list, reload: () => load(list.reload), next: () => load(list.next) }
  const count = computed(() => list.rows.value.length)
  return { warehouses, warehouse, rows, count, total, chooseWarehouse, choosePeriod }
}
