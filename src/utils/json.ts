/**
 * Sets null fields to undefined. Elements of lists stay as they are. Goes through the fields without making a list of
 * them, which would take long in large replies.
 */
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
 * Reads data of the service, as JSON text or already as a record. Null fields become undefined, so that
 * default values apply. Their keys stay: a key can have a meaning by itself, and when the record is merged
 * into another it clears the old value.
 */
export function readJson<T = unknown>(sent: unknown) {
  const value: unknown = typeof sent === 'string' ? JSON.parse(sent) : sent
  clearNulls(value)
  return value as T
}
