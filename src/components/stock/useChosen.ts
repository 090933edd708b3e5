import { computed, shallowRef } from 'vue'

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
