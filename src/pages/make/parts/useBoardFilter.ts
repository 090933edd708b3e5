import { computed, reactive } from 'vue'
import { showFailure } from '@/api'
import { useStoredFilter, withoutGone } from '@/components/order/list/storedFilter'
import { withAll } from '@/components/order/list/useOrderFilter'
import { useAppStore } from '@/store/modules/app'
import { service } from '@/utils/service'

const defaultSort = { wait: '1', making: '1', complete: '1' }

/** The filters and sort orders of the production orders. The phone stores them for each merchant. */
export function useBoardFilter(onChange: () => void) {
  const app = useAppStore()
  app.appIndex({ _q: ['order_config'] }).catch(showFailure)

  const { sort, source = '' } = withoutGone(service.getMakeOrderFilterConfig())
  const filters = reactive({
    type: 0,
    types: [{ name: '默认样式', value: 0 }],
    sort: { ...defaultSort, ...(typeof sort === 'object' && sort) } as Record<string, string | number>,
    source,
    sources: computed(() => withAll('全部来源', app.orderConfig.source)),
  })

  function store() {
    const { type, sort, source } = filters
    service.setMakeOrderFilterConfig({ ...service.getMakeOrderFilterConfig(), type, sort, source })
    onChange()
  }

  /** Called after a choice in the filter panel, which writes a sort order into `filters` by itself. */
  function selectFilter(key: string, value: string | number) {
    if (key === 'source') filters.source = String(value)
    store()
  }

  return { filters, selectFilter, ...useStoredFilter(filters, store) }
}
