import { computed, ref } from 'vue'
import type { CatalogGoods, CatalogSku, GoodsLine } from '@/types/orderForm'
import { deepClone, isObjectValueEqual, listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { chosenLines, lineKey, newLine, numbersByKey, putLine, skuKey, totalOf } from './selection'

/** The record that the chosen goods are written into: the order, or a temporary one for a single choice. */
export interface GoodsOwner {
  goods: GoodsLine[]
}

export type Selection = ReturnType<typeof useSelection>

/**
 * The goods being chosen for an order, shared by picker, search and editor. The order itself changes only on
 * `confirm`. With `radio` only one kind of goods can be chosen, in any number of its SKUs.
 */
export function useSelection(order: GoodsOwner, radio = false) {
  // The service may send numbers as text.
  let before = order.goods.map((line) => ({ ...line, number: Number(line.number) || 0 }))
  const lines = ref<GoodsLine[]>(deepClone(before))
  const numbers = computed(() => numbersByKey(lines.value))
  const total = computed(() => totalOf(lines.value))
  const held = computed(() => [...numbers.value].filter(([, number]) => number > 0).map(([key]) => key))

  const indexOf = (key: string) => lines.value.findIndex((line) => lineKey(line) === key)
  const numberOf = (goods: CatalogGoods, sku: CatalogSku) => numbers.value.get(skuKey(goods, sku)) ?? 0

  /** With `radio`: whether another kind of goods is chosen already. */
  function isLocked(goods: CatalogGoods) {
    if (!radio || !held.value.length) return false
    const own = listOf(goods.skus).map((sku) => skuKey(goods, sku))
    return !held.value.some((key) => own.includes(key))
  }

  /** Sets how many pieces of a SKU are chosen. A new SKU is added at the end. */
  function setNumber(goods: CatalogGoods, sku: CatalogSku, number: number, added = newLine(goods, sku)) {
    const line = lines.value[indexOf(skuKey(goods, sku))]
    if (line) line.number = number
    else if (number > 0) lines.value.push({ ...added, number })
  }

  /** For the "-" button: a SKU that reaches 0 is removed. */
  function lower(goods: CatalogGoods, sku: CatalogSku, number: number) {
    if (number > 0) return setNumber(goods, sku, number)
    const at = indexOf(skuKey(goods, sku))
    if (at >= 0) lines.value.splice(at, 1)
  }

  /** Adds goods that were typed in. With `radio` they replace the former choice. */
  function add(line: GoodsLine) {
    if (radio) lines.value = [line]
    else putLine(lines.value, line)
  }

  const isChanged = () => !isObjectValueEqual(lines.value, before)
  const settle = () => void (before = deepClone(lines.value))

  function write() {
    order.goods = chosenLines(lines.value)
    settle()
  }

  /** Writes the choice into the order. If it is empty, the user is asked and can go on choosing (rejects). */
  async function confirm() {
    write()
    if (!order.goods.length) await $confirmNew({ title: '您暂无选择商品，确认返回吗？' })
    return order.goods
  }

  /** Asks whether changes may be lost. Rejects if not. */
  async function leave() {
    if (isChanged()) await $confirmNew({ title: '您已选择商品，确定返回吗？' })
    settle()
  }

  /**
   * Called when the picker has closed. If another page did that, such as one opened by a push, the user
   * wasn't asked whether to drop the choice, so it is kept.
   */
  const end = () => void (isChanged() && write())

  return { total, numberOf, isLocked, setNumber, lower, add, confirm, leave, end }
}
