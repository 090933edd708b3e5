/** Elements of lists keep their places. */
function clearNulls(value: unknown) {
  if (typeof value !== 'object' || value === null) return
  for (const [name, each] of Object.entries(value)) {
    if (each === null && !Array.isArray(value)) (value as Record<string, unknown>)[name] = undefined
    else clearNulls(each)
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

/** Writes a record of the service as it came: what it had cleared is null again, instead of missing. */
export const writeJson = (value: unknown) =>
  JSON.stringify(value, (_name, each: unknown) => (each === undefined ? null : each))
