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
  /** The page's name or path, and its address. */
  page: string
  query: LocationQueryRaw
  values: Record<string, unknown>
}

/** What pages were given, by the key that stands in their history entry. Gone after a reload. */
const given = new Map<string, Given>()
/** No browser keeps so many steps: what was used longest ago can't be returned to. */
const limit = 100

function keep(key: string, input: Given) {
  given.delete(key)
  given.set(key, input)
  if (given.size > limit) given.delete(given.keys().next().value!)
}

/**
 * The place of a page (its name, or a path) with what it is given. Texts and numbers also stand in the
 * address and survive a reload; records and lists stay in memory, as do all values when `hidden` is set.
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

/** The browser keeps the key when another page takes the place of the one that was given something. */
const isFor = ({ page, query }: Given, { name, path, query: present }: RouteLocationNormalizedLoaded) =>
  [name, path].includes(page) &&
  Object.keys(query).length === Object.keys(present).length &&
  Object.entries(query).every(([field, value]) => present[field] === value)

/**
 * What the page on screen was given: the values themselves, or after a reload their texts from the
 * address. So read numbers and flags from text too.
 */
export function usePageInput<T extends object>() {
  const route = useRoute()
  // What is injected is the record of the page on screen: only now is that this one.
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
    // A page left behind, or kept alive, must not take over the next page's input.
    if (!own || route.matched.includes(own)) input.value = read()
  }
  // Two pages can have the same address, and yet be given different records.
  watch(useRouter().currentRoute, refresh)
  if (getCurrentInstance()) onActivated(refresh)
  return input
}

/** Whether a flag given to a page is on: after a reload it is a text. */
export const isOn = (flag: unknown) => flag === true || Number(flag) > 0 || flag === 'true'
