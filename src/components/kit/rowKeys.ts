/**
 * A key for each row: its `id`, so that what a row remembers, such as an open part or a switch, stays with its
 * record. A record that came twice because the list moved on between two pages is told by its place.
 */
export function rowKeys(rows: readonly object[]) {
  const seen = new Set<string>()
  return rows.map((row, place) => {
    const id = String((row as { id?: unknown }).id ?? '')
    if (!id || seen.has(id)) return `at ${place}`
    seen.add(id)
    return id
  })
}
