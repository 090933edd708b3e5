import { readJson } from './json'

/** The web view's storage; undefined if the browser blocks it. */
function store() {
  try {
    return window.localStorage
  } catch {
    return undefined
  }
}

/**
 * Reads the text stored under a key, or with a value, writes it. Records are stored as JSON text; null and
 * the empty text delete the key.
 */
export function localStorage(key: string): string | null
export function localStorage(key: string, value: unknown): void
export function localStorage(key: string, value?: unknown) {
  if (value === undefined) return store()?.getItem(key) ?? null
  if (value === null || value === '') store()?.removeItem(key)
  else store()?.setItem(key, typeof value === 'object' ? JSON.stringify(value) : String(value))
}

/**
 * Reads the record or list stored under a key, with null fields as `readJson` treats them. Gives an empty
 * record if there is none or it can't be read.
 */
export function getAppLocalStorage<T extends object = Record<string, unknown>>(key: string): Partial<T> {
  try {
    const value = readJson(localStorage(key) ?? '')
    if (value && typeof value === 'object') return value as Partial<T>
  } catch {
    // The text isn't JSON, so the client hasn't stored it.
  }
  return {}
}
