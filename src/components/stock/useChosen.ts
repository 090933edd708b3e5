import { computed, shallowRef } from 'vue'
import type { StockOrderLine } from '@/types/stock'

interface Row {
  id: string | number
}

/** The rows that the user has ticked, in the order of the taps. They stay when the list changes. */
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

/** Adds to chosen lines what the user had entered for the same items before. */
export function withEntered<T extends Row>(lines: T[], before: StockOrderLine[] | '') {
  const entered = new Map((before || []).map((line) => [line.id, line.entered]))
  return lines.map((line) => ({ ...line, entered: entered.get(line.id) }))
}
