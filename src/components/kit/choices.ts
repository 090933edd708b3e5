import { ref, watch } from 'vue'
import { debounce } from '@/utils/timing'

/** Identifies an entry. The same key may come as a number or as text. */
export type Key = string | number

export interface Entry {
  key: Key
  label: string
}

/** In a list the index is the key. A record lists keys that are whole numbers first, in rising order. */
export function entriesOf(items: readonly string[] | Readonly<Record<Key, string>>): Entry[] {
  if (Array.isArray(items)) return items.map((label, key) => ({ key, label }))
  return Object.entries(items).map(([key, label]) => ({ key, label }))
}

/** An empty text means that nothing is selected, not the entry with the key 0. */
export const isSameKey = (a: Key, b: Key) => a !== '' && String(a) === String(b)

/** Whether a field contains the keyword; an empty keyword matches everything. */
export const matches = (field: unknown, keyword: string) => !keyword || String(field ?? '').includes(keyword)

/** `keyword` is the typed text. `searched` follows when typing pauses, or at once when it is cleared. */
export function useKeyword() {
  const keyword = ref('')
  const searched = ref('')
  const search = () => void (searched.value = keyword.value)
  const searchLater = debounce(search)
  watch(keyword, (typed) => (typed ? searchLater() : search()))
  return { keyword, searched }
}
