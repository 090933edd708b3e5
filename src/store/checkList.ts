/*
 * Holds the ticked rows in a map and puts a new map in its place at each change, because a shallow
 * ref doesn't notice changes inside it.
 */
import { computed, shallowRef } from 'vue'

type Id = number | string

/** Goods that the user ticks, in the order of ticking; several pages share them. */
export function createCheckList<Row>(keyOf: (row: Row) => Id) {
  const checked = shallowRef(new Map<string, Row>())
  const checkIds = computed(() => [...checked.value.values()].map(keyOf))
  // As text, the ids 7 and '7' name the same row.
  const nameOf = (row: Row) => String(keyOf(row))
  const isChecked = (row: Row) => checked.value.has(nameOf(row))

  function checkItem(row: Row) {
    const next = new Map(checked.value)
    // `delete` returns false if the row wasn't ticked.
    if (!next.delete(nameOf(row))) next.set(nameOf(row), row)
    checked.value = next
  }
  const checkRows = (rows: Row[]) => void (checked.value = new Map(rows.map((row) => [nameOf(row), row])))
  const resetCheckIds = () => checkRows([])

  return { checked, checkIds, isChecked, checkItem, checkRows, resetCheckIds }
}
