type Entry = Record<string, unknown>

/**
 * Finds the label of a value in records that have both. The value may come as a number or as text; if several
 * records have it, the label of the last one counts.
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
