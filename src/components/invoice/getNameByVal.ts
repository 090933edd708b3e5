type Entry = Record<string, unknown>

/**
 * The label of a value among records that hold both, as a list or by key. The value may come as a number or as text; of
 * several records with it the last one names it.
 */
export function getNameByVal(
  nameKey: string,
  valueKey: string,
  value: unknown,
  entries: readonly object[] | Readonly<Record<string, object>> = [],
) {
  const found = (Object.values(entries) as Entry[]).filter(
    (entry) => nameKey in entry && valueKey in entry && String(entry[valueKey]) === String(value),
  )
  return String(found.at(-1)?.[nameKey] || '')
}
