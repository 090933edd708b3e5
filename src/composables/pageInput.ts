import { getCurrentInstance, inject, onActivated, shallowRef, watch } from 'vue'
import { matchedRouteKey, useRoute, type LocationQueryRaw, type RouteLocationRaw } from 'vue-router'
import { uuid } from '@/utils/device'

type Values = Record<string, unknown>

/** What pages were given, by the key that stands in their history entry. Gone after a reload. */
const given = new Map<string, Values>()
/** No browser keeps so many steps: what was used longest ago can't be returned to. */
const limit = 100

function keep(key: string, values: Values) {
  given.delete(key)
  given.set(key, values)
  if (given.size > limit) given.delete(given.keys().next().value!)
}

/**
 * The place of a page (its name, or a path) with what it is given. Texts and numbers also stand in the
 * address and survive a reload; records and lists stay in memory, as do all values when `hidden` is set.
 */
export function pageInput(page: string, values: Values = {}, { hidden = false } = {}): RouteLocationRaw {
  const present = Object.entries(values).filter(([, value]) => value !== undefined && value !== null)
  const query: LocationQueryRaw = {}
  if (!hidden) {
    for (const [name, value] of present) if (typeof value !== 'object') query[name] = String(value)
  }
  const key = uuid()
  keep(key, Object.fromEntries(present))
  const place = page.startsWith('/') ? { path: page } : { name: page }
  return { ...place, query, state: { pageInput: key } }
}

/**
 * What the page on screen was given: the values themselves, or after a reload their texts from the
 * address. So read numbers and flags from text too.
 */
export function usePageInput<T extends object>() {
  const route = useRoute()
  const record = inject(matchedRouteKey, undefined)
  function read() {
    const key = history.state?.pageInput
    const values = given.get(key)
    if (values) keep(key, values)
    return { ...route.query, ...values } as Partial<T>
  }
  const input = shallowRef(read())
  const refresh = () => {
    // A page left behind, or kept alive, must not take over the next page's input.
    if (!record?.value || route.matched.includes(record.value)) input.value = read()
  }
  watch(() => route.fullPath, refresh)
  if (getCurrentInstance()) onActivated(refresh)
  return input
}

/** Whether a flag given to a page is on: after a reload it is a text. */
export const isOn = (flag: unknown) => flag === true || Number(flag) > 0 || flag === 'true'
