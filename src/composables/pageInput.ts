import { getCurrentInstance, inject, onActivated, shallowRef, watch } from 'vue'
import {
  matchedRouteKey,
  useRoute,
  useRouter,
  type LocationQueryRaw,
  type RouteLocationNormalizedLoaded,
  type RouteLocationRaw,
} from 'vue-router'
import { uuid } from '@/utils/device'

interface Given {
  /** Name or path of the page; `query` is the query of its address. */
  page: string
  query: LocationQueryRaw
  values: Record<string, unknown>
}

/** The inputs of pages, by the key that is stored in a page's history entry. Lost after a reload. */
const given = new Map<string, Given>()
/** The most inputs kept: no browser keeps so many history entries, so older ones aren't needed. */
const limit = 100

function keep(key: string, input: Given) {
  given.delete(key)
  given.set(key, input)
  if (given.size > limit) given.delete(given.keys().next().value!)
}

/**
 * A route to a page (its name or path), with values for that page. Texts and numbers also become part of the address
 * and survive a reload. Records and lists stay in memory only; with `hidden`, so do all values, such as an address with
 * the login token.
 */
export function pageInput(
  page: string,
  values: Record<string, unknown> = {},
  { hidden = false } = {},
): RouteLocationRaw {
  const present = Object.entries(values).filter(([, value]) => value !== undefined && value !== null)
  const query: LocationQueryRaw = {}
  if (!hidden) {
    for (const [name, value] of present) if (typeof value !== 'object') query[name] = String(value)
  }
  const key = uuid()
  keep(key, { page, query, values: Object.fromEntries(present) })
  const place = page.startsWith('/') ? { path: page } : { name: page }
  return { ...place, query, state: { pageInput: key } }
}

/**
 * Whether an input belongs to this route. If another page replaces the one that got the input, the key stays in the
 * browser's history entry, where the new page finds it.
 */
const isFor = ({ page, query }: Given, { name, path, query: present }: RouteLocationNormalizedLoaded) =>
  [name, path].includes(page) &&
  Object.keys(query).length === Object.keys(present).length &&
  Object.entries(query).every(([field, value]) => present[field] === value)

/**
 * The values given to the current page, or after a reload the texts from its address. So numbers
 * and flags can also be texts.
 */
export function usePageInput<T extends object>() {
  const route = useRoute()
  // The injected value is always the record of the current page, which is this page only during `setup`.
  const own = inject(matchedRouteKey, undefined)?.value
  function read() {
    const key = history.state?.pageInput
    const input = given.get(key)
    if (!input || !isFor(input, route)) return { ...route.query } as Partial<T>
    keep(key, input)
    return { ...route.query, ...input.values } as Partial<T>
  }
  const input = shallowRef(read())
  const refresh = () => {
    // A page that was left, or is kept alive, must not take the next page's input.
    if (!own || route.matched.includes(own)) input.value = read()
  }
  // Two pages can have the same address but get different records: watch the whole route.
  watch(useRouter().currentRoute, refresh)
  if (getCurrentInstance()) onActivated(refresh)
  return input
}

/** Whether a flag from a page's input is set. After a reload it is a text. */
export const isOn = (flag: unknown) => flag === true || Number(flag) > 0 || flag === 'true'
