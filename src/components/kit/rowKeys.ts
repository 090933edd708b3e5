const ownId = (row: object) => (row as { id?: unknown }).id

/**
 * A key for each row: its `id`, or what else tells it from the others, so that what a row remembers, such as an open
 * part or a switch, stays with its record. A record that came twice, as when the list moved on between two pages, is
 * told by its place.
 */
export function rowKeys<Row extends object>(rows: readonly Row[], idOf: (row: Row) => unknown = ownId) {
  const seen = new Set<string>()
  return rows.map((row, place) => {
    const id = String(idOf(row) ?? '')
    if (!id || seen.has(id)) return `at ${place}`
    seen.add(id)
    return id
  })
}
