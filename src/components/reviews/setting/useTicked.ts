/*
 * Keeps ticks by id, so they survive a reload that brings new row objects; `ticked` holds only
 * rows still on show.
 */
import { computed, reactive } from 'vue'

interface Row {
  id: number | string
}

/** The rows on show that the user has ticked. */
export function useTicked<T extends Row>(rows: () => T[]) {
  const ids = reactive(new Set<Row['id']>())
  const isTicked = ({ id }: Row) => ids.has(id)
  const ticked = computed(() => rows().filter(isTicked))
  const isAll = computed(() => ticked.value.length === rows().length)

  const toggle = ({ id }: Row) => void (ids.delete(id) || ids.add(id))
  function toggleAll() {
    // Decided before the loop, because each toggle can change `isAll`.
    const isOn = !isAll.value
    for (const row of rows()) if (isOn !== isTicked(row)) toggle(row)
  }

  return { ids, isTicked, ticked, isAll, toggle, toggleAll }
}
