/*
 * Keeps the state of a search for production orders and loads its results page by page. A changed
 * keyword drops the filter and the rows of the last search. `search` then takes the first kind
 * that fits the keyword, unless one was selected, and restarts the list, whose loader reads
 * keyword and filter anew for each page.
 */
import { computed, ref, watch } from 'vue'
import { useChangedOrders, useMakeOrders } from '@/components/make/list/useMakeOrders'
import { readOrder } from '@/components/make/orders'
import { useMakeStore } from '@/store/modules/make'
import { listOf } from '@/utils/data'
import { $toast } from '@/utils/toast'

const serial = { name: '流水号', value: 'order_sn' }
const platformNumber = { name: '订单编号', value: 'order_source_id' }

/** What kinds of number a keyword can be. The values are the service's names for them. */
function kindsOf(keyword: string) {
  // Up to six digits can be either number: "123456" gives both kinds, the serial number first, but
  // "1234567" only the order number.
  if (/^\d+$/.test(keyword)) return keyword.length > 6 ? [platformNumber] : [serial, platformNumber]
  return keyword.startsWith('-') ? [serial] : []
}

/** Search for production orders by a keyword. */
export function useMakeSearch() {
  const make = useMakeStore()
  const keyword = ref('')
  const hasSearched = ref(false)
  const kinds = computed(() => kindsOf(keyword.value))
  const filter = ref<string>()

  const orders = useMakeOrders(async (paging) => {
    const query = { ...paging, keyword: keyword.value, filter: filter.value }
    const rows = listOf((await make.makeSearchList(query)).data).map(readOrder)
    return { rows, isLast: rows.length < paging.page_size }
  })

  useChangedOrders(async () => hasSearched.value && orders.renew())

  watch(keyword, () => {
    filter.value = undefined
    hasSearched.value = false
    orders.clear()
  })

  function search() {
    if (!keyword.value) return $toast('请输入搜索内容')
    // Keeps a kind that was selected. A keyword of no known kind, such as "abc", leaves the filter
    // undefined.
    filter.value ??= kinds.value[0]?.value
    hasSearched.value = true
    void orders.restart()
  }

  function select(kind: string) {
    filter.value = kind
    search()
  }

  return { keyword, hasSearched, kinds, filter, orders, search, select }
}
