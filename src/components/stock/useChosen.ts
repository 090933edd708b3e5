import { computed, shallowRef } from 'vue'
import type { StockOrderLine } from '@/types/stock'

interface Row {
  id: string | number
}

/** Rows that were ticked in a list, in that order. They stay so whatever the list shows next. */
export function useChosen<T extends Row>() {
  const chosen = shallowRef<T[]>([])
  const ids = computed(() => new Set(chosen.value.map(({ id }) => String(id))))
  const isChosen = ({ id }: Row) => ids.value.has(String(id))

  function toggle(row: T) {
    chosen.value = isChosen(row)
      ? chosen.value.filter(({ id }) => String(id) !== String(row.id))
      : [...chosen.value, row]
  }

  return { chosen, isChosen, toggle }
}

/** Lines that were chosen once more, with what was entered for the same items before. */
export function withEntered<T extends Row>(lines: T[], before: StockOrderLine[] | '') {
  const entered = new Map((before || []).map((line) => [line.id, line.entered]))
  return lines.map((line) => ({ ...line, entered: entered.get(line.id) }))
}
