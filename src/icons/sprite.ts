import { shallowReactive, shallowRef } from 'vue'

/** Names of the icons that the service sends. Its drawings replace the client's own. */
export const serviceIcons = shallowReactive(new Set<string>())

/** Some tables write icon names as "icon-<name>", and the service may send none. */
export const plainName = (name?: string | null) => String(name ?? '').replace(/^icon-/, '')

/** Adds an invisible element that holds icons as SVG symbols. */
export function addSymbolHolder() {
  const holder = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  holder.style.display = 'none'
  document.body.append(holder)
  return holder
}

const drawings = shallowRef(new Map<string, string>())

/** The shapes of one of the client's icons; empty for an unknown name, or while they are loading. */
export const drawingOf = (name: string) => drawings.value.get(plainName(name)) ?? ''

let loading: Promise<void> | undefined

/** Loads the client's icons and logos once. Icons that are already on the page then appear. */
export function loadDrawings() {
  loading ??= import('virtual:icons').then(
    (icons) => void (drawings.value = new Map(Object.entries(icons.default))),
  )
  loading.catch(() => (loading = undefined))
  return loading
}
