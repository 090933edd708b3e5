import { computed, reactive, ref, shallowRef, toRaw, watch, type Ref } from 'vue'
import type { GoodsItem } from '@/types/goods'
import { $toast, needTicked } from '@/utils/toast'

interface Row {
  id: GoodsItem['id']
}

export interface Ticks {
  isTicked(row: Row): boolean
  toggle(row: Row): void
}

interface Options {
  /** The page offers "选择全部". Without it, only goods that the user has tapped are ticked. */
  hasAll?: boolean
  /** "选择全部" stays on when the user unticks some goods, so that goods which load later still arrive ticked. */
  isAllSticky?: boolean
  /** The ticks stay when the list is reloaded. They are lost only when it is emptied. */
  isKept?: boolean
  /** What a tick stands for, by default the goods' id. A row whose key changes loses its tick. */
  keyOf?: (row: Row) => string
}

/**
 * The ticked rows of a list, in the list's order. While "选择全部" is on, new rows arrive ticked. A reload
 * removes the ticks, unless `isKept` is set; an emptied list always loses them.
 */
export function useTicks<T extends Row>(
  rows: Ref<T[]>,
  { hasAll = true, isAllSticky = false, isKept = false, keyOf = ({ id }) => String(id) }: Options = {},
) {
  /** The whole set is replaced, and the rows are read raw: tracking thousands of them makes taps slow. */
  const keys = shallowRef<ReadonlySet<string>>(new Set())
  const isAll = ref(false)
  const isTicked = (row: Row) => keys.value.has(keyOf(row))
  const all = () => toRaw(rows.value)
  const ticked = computed(() => reactive(all().filter(isTicked)) as T[])
  /** Each id once: a row can be listed twice if the list has changed on the service while it was loading. */
  const ids = computed(() => [...new Set(toRaw(ticked.value).map(({ id }) => id))])

  function setAll(isOn: boolean) {
    isAll.value = isOn
    keys.value = new Set(isOn ? all().map(keyOf) : [])
  }

  function toggle(row: Row) {
    const next = new Set(keys.value)
    if (!next.delete(keyOf(row))) next.add(keyOf(row))
    keys.value = next
    const { length } = ticked.value
    if (length === rows.value.length) isAll.value = hasAll
    else if (!length || !isAllSticky) isAll.value = false
  }

  function toggleAll() {
    if (rows.value.length) setAll(!isAll.value)
    else $toast('暂无可选商品')
  }

  /** The ticked ids, for an action that needs at least one. If there are none, the user is told so. */
  function needSome() {
    needTicked(ids.value, '至少选择一个商品')
    return ids.value
  }

  watch(
    rows,
    (_now, before) => {
      if (!all().length) return setAll(false)
      const known = new Set(toRaw(before))
      const isReadAgain = !all().some((row) => known.has(row))
      const kept = isReadAgain && !isKept ? [] : keys.value
      const added = isAll.value && !(isReadAgain && isKept) ? all().filter((row) => !known.has(row)) : []
      keys.value = new Set([...kept, ...added.map(keyOf)])
    },
    { flush: 'sync' },
  )

  return { isTicked, toggle, toggleAll, setAll, isAll, ticked, ids, needSome }
}
