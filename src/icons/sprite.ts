import { shallowReactive } from 'vue'

/** The icons that the service has drawn itself: its drawing wins over ours. */
export const serviceIcons = shallowReactive(new Set<string>())

/** Where an icon is drawn. Some tables write the names as "icon-<name>". */
export function iconHref(name: string) {
  const plain = name.replace(/^icon-/, '')
  return serviceIcons.has(plain) ? `#icon-${plain}` : `#qvr-${plain}`
}

/** A part of the page that only holds symbols. */
export function addSymbolHolder() {
  const holder = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  holder.style.display = 'none'
  document.body.append(holder)
  return holder
}

let loading: Promise<void> | undefined

/** Brings the client's icons and logos to the page, once; icons that stand there already appear. */
export function loadSprite() {
  loading ??= draw().catch((error) => {
    loading = undefined
    throw error
  })
  return loading
}

async function draw() {
  const { default: symbols } = await import('virtual:icons')
  addSymbolHolder().innerHTML = symbols
}
