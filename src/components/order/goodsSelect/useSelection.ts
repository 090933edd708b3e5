import { computed, ref } from 'vue'
import type { CatalogGoods, CatalogSku, GoodsLine } from '@/types/orderForm'
import { deepClone, isObjectValueEqual, listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { chosenLines, lineKey, newLine, numbersByKey, putLine, skuKey, totalOf } from './selection'

/** What an order's goods are written into: its record, or one made for a single choice. */
export interface GoodsOwner {
  goods: GoodsLine[]
}

export type Selection = ReturnType<typeof useSelection>

/**
 * The goods that are being chosen for an order. Picker, search and editor share it; the order itself changes on
 * `confirm`. With `radio` one goods is chosen, in as many SKUs as it has.
 */
export function useSelection(order: GoodsOwner, radio = false) {
  // The service may count in texts.
  let before = order.goods.map((line) => ({ ...line, number: Number(line.number) || 0 }))
  const lines = ref<GoodsLine[]>(deepClone(before))
  const numbers = computed(() => numbersByKey(lines.value))
  const total = computed(() => totalOf(lines.value))
  const held = computed(() => [...numbers.value].filter(([, number]) => number > 0).map(([key]) => key))

  const indexOf = (key: string) => lines.value.findIndex((line) => lineKey(line) === key)
  const numberOf = (goods: CatalogGoods, sku: CatalogSku) => numbers.value.get(skuKey(goods, sku)) ?? 0

  /** Another goods is the one chosen. */
  function isLocked(goods: CatalogGoods) {
    if (!radio || !held.value.length) return false
    const own = listOf(goods.skus).map((sku) => skuKey(goods, sku))
    return !held.value.some((key) => own.includes(key))
  }

  /** A SKU that is not there yet comes last. */
  function setNumber(goods: CatalogGoods, sku: CatalogSku, number: number, added = newLine(goods, sku)) {
    const line = lines.value[indexOf(skuKey(goods, sku))]
    if (line) line.number = number
    else if (number > 0) lines.value.push({ ...added, number })
  }

  /** With "-": a SKU that is put back at 0 gives up its place. */
  function lower(goods: CatalogGoods, sku: CatalogSku, number: number) {
    if (number > 0) return setNumber(goods, sku, number)
    const at = indexOf(skuKey(goods, sku))
    if (at >= 0) lines.value.splice(at, 1)
  }

  /** A goods that was typed in; as the single choice it replaces the former one. */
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

  /** Writes the choice into the order. Rejects when it is empty and the user wants to go on choosing. */
  async function confirm() {
    write()
    if (!order.goods.length) await $confirmNew({ title: '您暂无选择商品，确认返回吗？' })
    return order.goods
  }

  /** Asks whether changes may be lost; rejects when they may not. */
  async function leave() {
    if (isChanged()) await $confirmNew({ title: '您已选择商品，确定返回吗？' })
    settle()
  }

  /** It has ended. When another page, such as that of a push, took it away, nobody was asked: the choice stays. */
  const end = () => void (isChanged() && write())

  return { total, numberOf, isLocked, setNumber, lower, add, confirm, leave, end }
}
