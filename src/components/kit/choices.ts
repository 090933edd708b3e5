import { ref, watch } from 'vue'
import { debounce } from '@/utils/timing'

/** What names an entry. The same key may come as a number or as text. */
export type Key = string | number

export interface Entry {
  key: Key
  label: string
}

/** A list is keyed by position; a record by its fields, whole numbers first and rising. */
export function entriesOf(items: readonly string[] | Readonly<Record<Key, string>>): Entry[] {
  if (Array.isArray(items)) return items.map((label, key) => ({ key, label }))
  return Object.entries(items).map(([key, label]) => ({ key, label }))
}

/** The empty text names no entry, not even the one at 0. */
export const isSameKey = (a: Key, b: Key) => a !== '' && String(a) === String(b)

/** Whether a field holds the keyword; without one everything matches. */
export const matches = (field: unknown, keyword: string) => !keyword || String(field ?? '').includes(keyword)

/** A keyword as typed, and `searched`: the one to search with once typing has paused or all is cleared. */
export function useKeyword() {
  const keyword = ref('')
  const searched = ref('')
  const search = () => void (searched.value = keyword.value)
  const searchLater = debounce(search)
  watch(keyword, (typed) => (typed ? searchLater() : search()))
  return { keyword, searched }
}
