const ownId = (row: object) => (row as { id?: unknown }).id

/**
 * A key for each row: its `id`, or the result of `idOf`. So what a row remembers, such as an open part or a
 * switch, stays with its record. If a record comes twice, because the list has changed between two pages, the
 * second row's position is the key.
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
