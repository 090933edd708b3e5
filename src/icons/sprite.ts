import { shallowReactive, shallowRef } from 'vue'

/** The icons that the service has drawn itself: its drawing wins over ours. */
export const serviceIcons = shallowReactive(new Set<string>())

/** Some tables write the names as "icon-<name>". */
export const plainName = (name: string) => name.replace(/^icon-/, '')

/** A part of the page that only holds symbols. */
export function addSymbolHolder() {
  const holder = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  holder.style.display = 'none'
  document.body.append(holder)
  return holder
}

const drawings = shallowRef(new Map<string, string>())

/** The shapes of one of the client's own icons; none until they are there, or for an unknown name. */
export const drawingOf = (name: string) => drawings.value.get(plainName(name)) ?? ''

let loading: Promise<void> | undefined

/** Brings the client's icons and logos, once; icons that stand on the page already appear. */
export function loadDrawings() {
  loading ??= import('virtual:icons').then(
    (icons) => void (drawings.value = new Map(Object.entries(icons.default))),
  )
  loading.catch(() => (loading = undefined))
  return loading
}
