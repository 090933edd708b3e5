import { readJson } from './json'

/** The web view's own storage; none when the browser blocks it. */
function store() {
  try {
    return window.localStorage
  } catch {
    return undefined
  }
}

/**
 * Reads the text under a key; with a value, writes it. Records are written as JSON text;
 * null and the empty text remove the key.
 */
export function localStorage(key: string): string | null
export function localStorage(key: string, value: unknown): void
export function localStorage(key: string, value?: unknown) {
  if (value === undefined) return store()?.getItem(key) ?? null
  if (value === null || value === '') store()?.removeItem(key)
  else store()?.setItem(key, typeof value === 'object' ? JSON.stringify(value) : String(value))
}

/**
 * The record or list under a key. What the service had sent is read as from its reply; what is missing or can't be read
 * is an empty record.
 */
export function getAppLocalStorage<T extends object = Record<string, unknown>>(key: string): Partial<T> {
  try {
    const value = readJson(localStorage(key) ?? '')
    if (value && typeof value === 'object') return value as Partial<T>
  } catch {
    // Not JSON: nothing of ours.
  }
  return {}
}
