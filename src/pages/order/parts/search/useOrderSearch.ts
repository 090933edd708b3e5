import { ref, watch } from 'vue'
import { API_ELEME } from '@/config/settings'
import { useFoundOrders } from '@/components/order/list/useFoundOrders'
import { $toast } from '@/utils/toast'

const ALL = '全部'

/** What a keyword can be, with the service's name for it. */
const kinds: Record<string, string> = {
  [ALL]: '',
  订单流水号: 'sn',
  手机尾号: 'phone',
  订单号: 'order',
  顾客手机号: 'phone',
  配送员手机号: 'courier',
  商品名称: 'goods',
  顾客地址: 'address',
}

/** Offered where a keyword could mean several things. */
export function kindsOf(keyword: string) {
  if (/^\d{1,4}$/.test(keyword)) return [ALL, '订单流水号', '手机尾号']
  if (/^\d{11}$/.test(keyword)) return [ALL, '订单号', '顾客手机号', '配送员手机号']
  return /^[\w-]*$/.test(keyword) ? [] : [ALL, '商品名称', '顾客地址']
}

/** Orders by one keyword. */
export function useOrderSearch() {
  const keyword = ref('')
  const hasSearched = ref(false)
  const itemList = ref<string[]>([])
  const currentItem = ref(ALL)
  /** What the orders on show were searched by. */
  let searched = ''

  const paths = { main: '/order/search/', eleme: `${API_ELEME}/order/search/` }
  const orders = useFoundOrders(paths, () => ({ keyword: searched, type: kinds[currentItem.value] }))

  function search() {
    const text = keyword.value.trim()
    if (!text) return $toast('请输入关键词')
    if (text !== searched) {
      searched = text
      itemList.value = kindsOf(text)
      currentItem.value = ALL
    }
    hasSearched.value = true
    void orders.restart()
  }

  function select(item: string) {
    currentItem.value = item
    void orders.restart()
  }

  // What was found for a text that is gone would come back with the next letter.
  watch(keyword, (text) => {
    if (!text) hasSearched.value = false
  })

  return { keyword, hasSearched, itemList, currentItem, orders, search, select }
}
