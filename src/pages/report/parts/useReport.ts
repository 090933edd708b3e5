import { computed, ref, shallowRef } from 'vue'
import { showFailure } from '@/api'
import type { DateRange } from '@/components/kit/calendar'
import { nameShops, type ShopChoice } from '@/components/order/list/useOrderFilter'
import { useFresh } from '@/composables/useFresh'
import { useBusEvent } from '@/composables/useBusEvent'
import { useAppStore } from '@/store/modules/app'
import type { ReportQuery } from './requests'

/** The period and the shops of the report. Each new `query` loads the blocks on show again. */
export function useReport() {
  const query = shallowRef<ReportQuery>({
    type: 'runtime',
    shop_id: '',
    city: '',
    filter_time: '0',
    // The service wants dates with every period, but only uses them for "自定义".
    start_time: '2018-09-01',
    end_time: '2018-12-01',
  })
  const selectShopNum = ref(0)
  const shopTitle = computed(() =>
    nameShops({ ...query.value, shop_num: selectShopNum.value }, 'title_simple'),
  )
  useAppStore()
    .appIndex({ _q: ['access_shops'] })
    .catch(showFailure)

  function ask(change: Partial<ReportQuery> = {}) {
    query.value = { ...query.value, ...change }
  }
  // The app may have slept past midnight, so that "today" is another day.
  useBusEvent('appResume', () => ask())
  useFresh(ask)

  const range = (): DateRange => query.value
  const periods = [
    { name: '今日', type: '0', range },
    { name: '昨日', type: '1', range },
    { name: '近7天', type: '7', range },
    { name: '本月', type: '30', range },
    { name: '自定义', type: 9999 },
  ]

  function choosePeriod({ start_time, end_time }: DateRange, { type }: { type: string | number }) {
    ask({ type: type === '0' ? 'runtime' : 'history', filter_time: type, start_time, end_time })
  }

  function onSelectShop({ city, shop_ids, shop_num }: ShopChoice) {
    selectShopNum.value = shop_num
    ask({ city, shop_id: shop_ids.join(',') })
  }

  return { query, periods, shopTitle, ask, choosePeriod, onSelectShop }
}
