/** Elements of lists keep their places. Large replies pass here: no lists are made on the way. */
function clearNulls(value: unknown) {
  if (typeof value !== 'object') return
  if (Array.isArray(value)) return value.forEach(clearNulls)
  const record = value as Record<string, unknown>
  for (const name in record) {
    if (record[name] === null) record[name] = undefined
    else clearNulls(record[name])
  }
}

/**
 * Reads what the service has sent, as JSON text or already as a record. A field that is null isn't there, so that
 * defaults hold for it. Its key stays: it can mean something by itself, and clears what a record had there before.
 */
export function readJson<T = unknown>(sent: unknown) {
  const value: unknown = typeof sent === 'string' ? JSON.parse(sent) : sent
  clearNulls(value)
  return value as T
}
