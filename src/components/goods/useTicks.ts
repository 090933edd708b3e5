import { computed, reactive, ref, toRaw, watch, type Ref } from 'vue'
import type { GoodsItem } from '@/types/goods'
import { $toast } from '@/utils/toast'

interface Row {
  id: GoodsItem['id']
}

export interface Ticks {
  isTicked(row: Row): boolean
  toggle(row: Row): void
}

interface Options {
  /** "选择全部" stays on when only some are unticked: further pages go on to arrive ticked. */
  isAllSticky?: boolean
}

/**
 * The rows of a list that the user has ticked, in the list's order. Rows that arrive take the state of "选择全部"; those of
 * a list that was loaded anew have lost their ticks.
 */
export function useTicks<T extends Row>(rows: Ref<T[]>, { isAllSticky = false }: Options = {}) {
  const keys = reactive(new Set<string>())
  const isAll = ref(false)
  const keyOf = ({ id }: Row) => String(id)
  const isTicked = (row: Row) => keys.has(keyOf(row))
  /** Read without following each of them: there can be thousands. */
  const all = () => toRaw(rows.value)
  const ticked = computed(() => {
    const known = keys.size ? toRaw(keys) : undefined
    return reactive(known ? all().filter((row) => known.has(keyOf(row))) : []) as T[]
  })
  const ids = computed(() => toRaw(ticked.value).map(({ id }) => id))

  function setAll(isOn: boolean) {
    isAll.value = isOn
    keys.clear()
    if (isOn) for (const row of all()) keys.add(keyOf(row))
  }

  function toggle(row: Row) {
    if (!keys.delete(keyOf(row))) keys.add(keyOf(row))
    const { length } = ticked.value
    if (length === rows.value.length) isAll.value = true
    else if (!length || !isAllSticky) isAll.value = false
  }

  function toggleAll() {
    if (rows.value.length) setAll(!isAll.value)
    else $toast('暂无可选商品')
  }

  /** For an action that needs some. */
  function needSome() {
    if (!ids.value.length) throw { message: '至少选择一个商品' }
    return ids.value
  }

  watch(
    rows,
    (_now, before) => {
      const known = new Set(toRaw(before))
      if (!known.size || !all().some((row) => known.has(row))) keys.clear()
      if (isAll.value) for (const row of all()) if (!known.has(row)) keys.add(keyOf(row))
    },
    { flush: 'sync' },
  )

  return { isTicked, toggle, toggleAll, setAll, isAll, ticked, ids, needSome }
}
