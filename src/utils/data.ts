type Fields = Record<string, unknown>

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** A deep copy, also of reactive records. Files are shared, not copied. */
export function deepClone<T>(value: T): T
export function deepClone(value: unknown): unknown {
  if (!isObject(value) || value instanceof Blob) return value
  if (value instanceof Date) return new Date(value)
  if (Array.isArray(value)) return Array.from(value, (item) => deepClone(item))
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, deepClone(item)]))
}

/** Whether two values have the same content, in any order of their fields. 1 and "1" differ. */
export function isObjectValueEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (!isObject(a) || !isObject(b)) return false
  const names = Object.keys(a)
  return (
    names.length === Object.keys(b).length &&
    Array.isArray(a) === Array.isArray(b) &&
    names.every(
      (name) => Object.hasOwn(b, name) && isObjectValueEqual((a as Fields)[name], (b as Fields)[name]),
    )
  )
}

const kindOf = (value: unknown) => Object.prototype.toString.call(value).slice(8, -1)

/** Like `isObjectValueEqual`, but dates, functions and regular expressions are equal if their texts are. */
export function deepCompare(x: unknown, y: unknown): boolean {
  if (x === y || Object.is(x, y)) return true
  const kind = kindOf(x)
  if (typeof x !== typeof y || kind !== kindOf(y)) return false
  if (/Function|Date|RegExp|String|Number/.test(kind)) return String(x) === String(y)
  if (!isObject(x) || !isObject(y)) return false
  const names = Object.keys(x)
  return (
    names.length === Object.keys(y).length &&
    names.every((name) => deepCompare((x as Fields)[name], (y as Fields)[name]))
  )
}

export const isObj = (value: unknown) => isObject(value) || typeof value === 'function'
export const isDef = (value: unknown) => value !== undefined && value !== null
/** False for a missing record too: for "nothing" the service sends an empty record or none. */
export const hasFields = (record?: object) => Object.keys(record ?? {}).length > 0
/** The rows of a reply. If there are none, the service may also send an empty text or record. */
export const listOf = <T>(data?: T[] | object | string): T[] =>
  Array.isArray(data) ? (data as T[]).filter(isDef) : []
/**
 * Makes sure that the named fields of a reply's record are lists: an empty one may have come as a text or
 * record. Missing fields stay missing.
 */
export function withLists<T extends object | undefined>(record: T, ...names: (keyof NonNullable<T>)[]) {
  const fields: Partial<NonNullable<T>> = record ?? {}
  for (const name of names) if (!Array.isArray(fields[name] ?? [])) Object.assign(fields, { [name]: [] })
  return record
}
/**
 * The service sends ids and names as a list or as a text with commas between them. A single id can be a
 * number, and 0 means none.
 */
export const partsOf = (value: unknown) =>
  (isObject(value) ? listOf<string | number>(value) : String(value ?? '').split(',')).filter(
    (part) => part && part !== '0',
  )
/** The chosen ids that still exist. While the list isn't completely loaded (`all` is undefined), all of them stay. */
export const stillIn = <T extends string | number>(all: (string | number)[] | undefined, chosen: T[]) =>
  all ? chosen.filter((id) => all.some((each) => String(each) === String(id))) : chosen

export const isEmptyArray = (value: unknown) => Array.isArray(value) && !value.length
export const isEmptyObject = (value: unknown) =>
  isObject(value) && !Array.isArray(value) && !Object.keys(value).length

/**
 * Converts a record to JSON text for the service. Fields that `readJson` changed from null to undefined are
 * null again, instead of missing.
 */
export const writeJson = (value: unknown) =>
  JSON.stringify(value, (_name, each: unknown) => (each === undefined ? null : each))

/** Deletes the fields that are not listed. */
export function filterKeys(record: Fields | null | undefined, names: string[]) {
  for (const name of Object.keys(record ?? {})) if (!names.includes(name)) delete record![name]
  return record ?? {}
}

export const filterByKey = <T>(record: Record<string, T>, test: (value: T) => boolean) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => test(value)))

export const findKey = <T>(record: Record<string, T>, value: T, isSame = (a: T, b: T) => a === b) =>
  Object.keys(record).find((name) => isSame(record[name]!, value))

/** Reads the value at a path such as "a.b.c"; '' if a part of the path is missing. */
export const getValue = (record: unknown, path: string) =>
  path
    .split('.')
    .reduce<unknown>((value, name) => (isObject(value) ? ((value as Fields)[name] ?? '') : ''), record)

export const inArray = <T>(value: T, list: T[]) => list.includes(value)
export const arrayUnique = <T>(list: T[]) => [...new Set(list)]
export const arrayIntersect = <T>(a: T[], b: T[]) => arrayUnique(b).filter((value) => a.includes(value))

export const arrayEqual = (a: unknown, b: unknown): boolean =>
  Array.isArray(a) &&
  Array.isArray(b) &&
  a.length === b.length &&
  a.every((value, at) => value === b[at] || arrayEqual(value, b[at]))

export const arrayColumn = (rows: unknown, field: string) =>
  Array.isArray(rows) && rows.map((row: Fields) => row[field]).filter(Boolean)

export const deWeightByKey = <T extends object>(list: T[], key = 'id') =>
  list.filter((row, at) => list.findIndex((other) => (other as Fields)[key] === (row as Fields)[key]) === at)

export function swapItem<T>(list: T[], i: number, j: number) {
  ;[list[i], list[j]] = [list[j]!, list[i]!]
  return list
}

/** Merges the source into the target. Without `replace`, empty texts are ignored, but not those in nested records. */
export function deepMerge<T extends object>(
  target: T,
  source: object,
  ignored: string[] = [],
  replace = true,
): T {
  const into = target as Fields
  for (const [name, value] of Object.entries(source)) {
    if (name === '__proto__' || ignored.includes(name) || (!replace && value === '')) continue
    const current = into[name]
    if (isObject(current) && isObject(value)) deepMerge(current, value, ignored)
    else into[name] = value
  }
  return target
}

const places = (value: number) => (String(value).split('.')[1] ?? '').length

/** Decimal arithmetic without rounding errors: 0.1 + 0.2 is 0.3. */
export const count = {
  add(a: number, b: number) {
    const scale = 10 ** Math.max(places(a), places(b))
    return (Math.round(a * scale) + Math.round(b * scale)) / scale
  },
  subtraction: (a: number, b: number) => count.add(a, -b),
  multiplication(a: number, b: number) {
    const [scaleA, scaleB] = [10 ** places(a), 10 ** places(b)]
    return (Math.round(a * scaleA) * Math.round(b * scaleB)) / (scaleA * scaleB)
  },
  division(a: number, b: number) {
    const scale = 10 ** Math.max(places(a), places(b))
    return Math.round(a * scale) / Math.round(b * scale)
  },
}
