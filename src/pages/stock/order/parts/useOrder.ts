import { computed, ref } from 'vue'
import { usePageInput } from '@/composables/pageInput'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import {
  isSettled,
  STOCK_ORDER_CATEGORY_BUY,
  STOCK_ORDER_CATEGORY_IN,
  type StockCategoryKey,
} from '@/lib/const/stock'
import { useStockStore } from '@/store/modules/stock'
import type { StockOrder, StockOrderLine } from '@/types/stock'
import { listOf, writeJson } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { toYuan } from '@/utils/money'
import { $toast, underMask } from '@/utils/toast'

interface OrderInput {
  id: string
  /** The Chinese name of the document's category, and its key. */
  order_type: string
  document_type: StockCategoryKey
  /** The document's status when the list was loaded. */
  order_status: string | number
  /** Set if the user wants to order the same again. */
  page_type: 'copy_order'
}

/** A document's line, with its amounts in yuan. */
export interface ShownLine extends StockOrderLine {
  amount: number
  unit_price: number
}

/** Rounds a price in yuan. Below 1 yuan three digits stay, or 200 bags at 0.045 would cost 8 yuan, not 9. */
const roundPrice = (price: number) => Number(price < 1 ? price.toPrecision(3) : price.toFixed(2))

function showLine(line: StockOrderLine): ShownLine {
  const amount = toYuan(line.amount || 0)
  const number = Number(line.number)
  return { ...line, amount, unit_price: number ? roundPrice(amount / number) : 0 }
}

/** The total of a line at its rounded price. */
export const lineTotal = ({ unit_price, number }: ShownLine) => (unit_price * Number(number || 0)).toFixed(2)

/** A stock document and the actions on it. */
export function useOrder() {
  const store = useStockStore()
  const input = usePageInput<OrderInput>().value
  const { id, order_type = '', document_type: category = STOCK_ORDER_CATEGORY_BUY, order_status } = input

  /** The document's items, without those that the user has removed. */
  const lines = ref<ShownLine[]>([])
  function show(stored: StockOrder) {
    const goods = listOf(stored.goods).map(showLine)
    lines.value = goods
    return { ...stored, goods }
  }
  const order = useLoad(async () => show(await store.orderDetail({ id })))
  /**
   * A colleague may have confirmed the document meanwhile: then it shows what was booked. Until then, the lines stay as
   * the user has edited them.
   */
  useFresh(async () => {
    const stored = await store.orderDetail({ id })
    if (order.data && isSettled(stored.status)) order.data = show(stored)
  })
  const isConfirmed = computed(() => isSettled(order.data?.status) || isSettled(order_status))
  const removeLine = (line: ShownLine) => void (lines.value = lines.value.filter((each) => each !== line))

  const back = useBack()
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)
  const head = () => ({ ...order.data!, goods: [] })

  /** Books the arrived goods into the stock. Items that the user has removed have not arrived. */
  function receive() {
    const goods = lines.value.map((line) => ({
      ...line,
      fee: line.unit_price,
      amount: Number(lineTotal(line)),
    }))
    const params = { ...head(), relate_id: order.data!.id, type: STOCK_ORDER_CATEGORY_IN }
    return store.orderSubmit({ params: writeJson(params), goods: writeJson(goods) })
  }

  const confirm = () =>
    submit(async () => {
      if (!lines.value.length) return $toast('物品数量不能为0')
      const isReceived = category === STOCK_ORDER_CATEGORY_IN
      await underMask(() => (isReceived ? receive() : store.orderStatus({ status: 2, id })))
      $toast(`${isReceived ? '确认' : ''}${order_type}成功`)
      back()
    })

  const copy = () =>
    submit(async () => {
      const fields = { params: writeJson(head()), goods: writeJson(order.data!.goods) }
      await sendOrWarn(() => underMask(() => store.buySubmit(fields)), '采购单')
      $toast('复制订单成功')
      back()
    })

  const deleteOrder = () =>
    submit(async () => {
      await $confirmNew({ title: '确认删除当前单据吗? 删除后不可恢复' })
      await underMask(() => store.orderDelete({ id }))
      back()
    })

  return { input, category, order, lines, isConfirmed, removeLine, isSending, confirm, copy, deleteOrder }
}
