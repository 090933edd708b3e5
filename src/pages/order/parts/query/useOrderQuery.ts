import { computed, reactive, ref, watch } from 'vue'
import { $api, showFailure } from '@/api'
import { API_ELEME } from '@/config/settings'
import { useFoundOrders } from '@/components/order/list/useFoundOrders'
import { useStoredFilter, withoutGone } from '@/components/order/list/storedFilter'
import { nameShops, type ShopChoice } from '@/components/order/list/useOrderFilter'
import { pickDays } from '@/composables/pickers'
import { useLoad } from '@/composables/useLoad'
import { useAppStore } from '@/store/modules/app'
import { level } from '@/styles/tokens'
import type { FilterMap, OrderAnalysis, QueryFilters } from '@/types/orderQuery'
import { currentDay } from '@/utils/currentDay'
import { filterByKey, hasFields, withLists } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { Popup } from '@/utils/popup'
import { service } from '@/utils/service'
import { underMask } from '@/utils/toast'

const DAYS_CHOSEN = 9999
const MAX_DAYS = 30

const dataTime = [
  { name: '今日', value: '0' },
  { name: '昨日', value: '1' },
  { name: '本周', value: '7' },
  { name: '本月', value: '30' },
  { name: '上月', value: '60' },
  { name: '指定日期', value: DAYS_CHOSEN },
]
/** Periods in which reservations are due. */
const dataSubscribeTime = [
  { name: '60分钟内', value: '60' },
  { name: '今日', value: '0' },
  { name: '明日', value: '1' },
  { name: '2天后', value: '2' },
  { name: '3天后', value: '3' },
  { name: '4天后', value: '4' },
  { name: '5天后', value: '5' },
  { name: '6天后', value: '6' },
]

/** The chosen shops, the only filter stored on the phone. Without any, the title must not show a number of shops. */
function loadShops() {
  const { shop_id, shop_num } = withoutGone(service.getOrderQueryFilterConfig())
  const ids = Number.parseInt(String(shop_id)) > 0 ? String(shop_id) : ''
  return { shop_id: ids, shop_num: ids ? (shop_num ?? ids.split(',').length) : 0 }
}

/** The order query's filters, and the orders that they find. */
export function useOrderQuery() {
  const app = useAppStore()
  const filters = reactive<QueryFilters>({
    filter_type: 'all',
    filter_label: 'all',
    filter_channel: 'all',
    filter_time: '0',
    date_type: 'order_date',
    filter_logistic: 'all',
    city: '',
    sort: 1,
    filter_stime: 0,
    start_date: '',
    end_date: '',
    ...loadShops(),
  })
  const filterMap = ref<FilterMap>({})

  const orders = useFoundOrders({ main: '/query/list/', eleme: `${API_ELEME}/query/index/` }, () => ({
    filter_type: filters.filter_type,
    filter_label: filters.filter_label,
    filter_channel: filters.filter_channel,
    filter_time: filters.filter_time,
    date_type: filters.date_type,
    filter_logistic: filters.filter_type === 'history' ? filters.filter_logistic : '',
    city: filters.city,
    shop_id: filters.shop_id,
    sort: filters.sort,
    filter_stime: filters.filter_stime,
    start_date: filters.start_date,
    end_date: filters.end_date,
  }))

  const times = computed(() => (filters.filter_type === 'subscribe' ? dataSubscribeTime : dataTime))

  /** An account with a single shop has no choice, so the title names no shop. */
  const shopTitle = computed(() => (app.getAccessShops.length > 1 ? nameShops(filters, 'title') : ''))

  async function getFilters() {
    const { data } = await $api.call<{ filters?: FilterMap }>('/query/config/')
    const groups = filterByKey(data?.filters || {}, (group) => hasFields(group))
    for (const group of Object.values(groups)) withLists(group, 'items')
    return groups
  }

  const config = useLoad(async () => {
    const groups = await getFilters()
    for (const [key, group] of Object.entries(groups)) group.isShow = key !== 'filter_logistic'
    filterMap.value = groups
  })
  // Filters that failed to load are requested again with the next orders.
  watch(
    () => orders.rows,
    () => config.isFailed && config.load(),
  )

  /** Loads the filter by courier companies again. It is only shown for the order type "history". */
  async function renewLogistic() {
    const { filter_logistic = { label: '', items: [] } } = await getFilters()
    filterMap.value.filter_logistic = { ...filter_logistic, isShow: filters.filter_type === 'history' }
  }

  async function chooseTime(type: string | number) {
    if (type === DAYS_CHOSEN) {
      const value = [filters.start_date, filters.end_date].filter(Boolean)
      // If the user closes the calendar, this rejects and the former choice stays.
      const [start_date, end_date] = await pickDays({ maxDays: MAX_DAYS, value })
      Object.assign(filters, { start_date, end_date })
    }
    filters.filter_time = type
    void orders.restart()
  }

  function store() {
    service.setOrderQueryFilterConfig({ shop_id: filters.shop_id, shop_num: filters.shop_num })
    void orders.restart()
  }
  // As with `PeriodTabs`: no orders of yesterday stay under "今日".
  watch(currentDay, async () => {
    if (filters.filter_time !== DAYS_CHOSEN && !(await orders.renew())) void orders.restart()
  })
  const { recheck } = useStoredFilter(filters, store)
  watch(
    () => orders.isEmpty,
    (isEmpty) => isEmpty && recheck(),
  )

  /** Called after the filter bar has written the choice into `filters`. */
  function selectFilter(key: string, value: string | number) {
    if (key === 'filter_type') filters.filter_time = value === 'subscribe' ? 1 : filters.filter_time || 0
    store()
    if (value === 'history') renewLogistic().catch(showFailure)
  }

  function selectShops({ city, shop_ids, shop_num }: ShopChoice) {
    Object.assign(filters, { city, shop_id: shop_ids.join(','), shop_num })
    selectFilter('shop_id', filters.shop_id)
    if (filters.filter_type === 'history') renewLogistic().catch(showFailure)
  }

  /** The sums over all orders that the filters find. */
  const getAnalysis = () =>
    $api.call<{ analysis?: OrderAnalysis }>('/query/analysis/', orders.getParams(), 'get')

  async function openAnalysis() {
    const { data } = await whileHere(underMask(getAnalysis))
    Popup.new({
      component: () => import('./AnalysisData.vue'),
      options: {
        analysisData: data?.analysis ?? {},
        params: orders.getParams(),
        filterType: filters.filter_type,
      },
      position: 'right',
      title: '数据总览',
      showHeader: true,
      showClose: true,
      closeOnClickOverlay: true,
      zIndex: level.sheet + 1,
    }).show()
  }

  app.appIndex({ _q: ['access_shops'] }).catch(showFailure)
  void orders.reload()

  return {
    filters,
    filterMap,
    times,
    shopTitle,
    orders,
    chooseTime,
    selectFilter,
    selectShops,
    openAnalysis: () => openAnalysis().catch(showFailure),
  }
}
