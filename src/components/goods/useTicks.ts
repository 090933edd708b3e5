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
  /** The page offers "选择全部". Without it only those are ticked that the user has tapped. */
  hasAll?: boolean
  /** "选择全部" stays on when only some are unticked: further pages go on to arrive ticked. */
  isAllSticky?: boolean
  /** Ticks outlast a list that is read again: only an emptied one has lost them. */
  isKept?: boolean
}

/**
 * The rows of a list that the user has ticked, in the list's order. Rows that arrive take the state of "选择全部"; those of
 * a list that was loaded anew have lost their ticks, and one that was emptied for another question begins without any.
 */
export function useTicks<T extends Row>(
  rows: Ref<T[]>,
  { hasAll = true, isAllSticky = false, isKept = false }: Options = {},
) {
  /** Replaced as a whole, like what is read of the rows: to follow each of thousands makes every tap slow. */
  const keys = shallowRef<ReadonlySet<string>>(new Set())
  const isAll = ref(false)
  const keyOf = ({ id }: Row) => String(id)
  const isTicked = (row: Row) => keys.value.has(keyOf(row))
  const all = () => toRaw(rows.value)
  const ticked = computed(() => reactive(all().filter(isTicked)) as T[])
  /** Each once, though the list may have moved on between two of its pages. */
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

  /** For an action that needs some. */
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
