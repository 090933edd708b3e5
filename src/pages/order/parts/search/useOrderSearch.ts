import { ref, watch } from 'vue'
import { API_ELEME } from '@/config/settings'
import { useFoundOrders } from '@/components/order/list/useFoundOrders'
import type { Choice } from '@/types/app'
import { $toast } from '@/utils/toast'

const all = { name: '全部', value: '' }
const serial = { name: '订单流水号', value: 'sn' }
const address = { name: '顾客地址', value: 'address' }

/** What a keyword can mean, if there are several possibilities; the values are the service's names. */
function kindsOf(keyword: string): Choice[] {
  if (/^\d{1,3}$/.test(keyword)) return [all, serial, address]
  if (/^\d{4}$/.test(keyword)) return [all, serial, { name: '手机尾号', value: 'phone' }]
  if (/^\d{11}$/.test(keyword)) {
    const phones = [
      { name: '顾客手机号', value: 'phone' },
      { name: '配送员手机号', value: 'courier' },
    ]
    return [all, { name: '订单号', value: 'order' }, ...phones]
  }
  return /^[\w-]*$/.test(keyword) ? [] : [all, { name: '商品名称', value: 'goods' }, address]
}

/** Searches orders by one keyword. */
export function useOrderSearch() {
  const keyword = ref('')
  const hasSearched = ref(false)
  const itemList = ref<Choice[]>([])
  /** Value of the chosen meaning of the keyword. */
  const currentItem = ref<Choice['value']>(all.value)
  /** The keyword that the orders on show were searched by. */
  let searched = ''

  const paths = { main: '/order/search/', eleme: `${API_ELEME}/order/search/` }
  const orders = useFoundOrders(paths, () => ({ keyword: searched, type: currentItem.value }))

  function search() {
    const text = keyword.value.trim()
    if (!text) return $toast('请输入关键词')
    if (text !== searched) {
      searched = text
      itemList.value = kindsOf(text)
      currentItem.value = all.value
    }
    hasSearched.value = true
    void orders.restart()
  }

  function select(item: Choice['value']) {
    currentItem.value = item
    void orders.restart()
  }

  // Otherwise the results for a deleted keyword would come back with the next letter.
  watch(keyword, (text) => {
    if (!text) hasSearched.value = false
  })

  return { keyword, hasSearched, itemList, currentItem, orders, search, select }
}
