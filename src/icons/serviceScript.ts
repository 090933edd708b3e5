import { isOwnHost } from '@/utils/link'
import { addSymbolHolder, serviceIcons } from './sprite'

const shapes = new Set('g path circle ellipse rect line polyline polygon'.split(' '))
const attributes = new Set(
  (
    'd cx cy r rx ry x y x1 y1 x2 y2 width height points transform fill fill-rule fill-opacity clip-rule opacity ' +
    'stroke stroke-width stroke-linecap stroke-linejoin stroke-miterlimit stroke-dasharray stroke-opacity'
  ).split(' '),
)

/** Copies plain shapes only: no scripts, handlers, styles, links or references. */
function copyShapes(from: Element, to: Element) {
  for (const child of from.children) {
    if (!shapes.has(child.localName)) continue
    const shape = document.createElementNS('http://www.w3.org/2000/svg', child.localName)
    for (const { name, value } of child.attributes) {
      if (attributes.has(name) && !/url|[^\w\s.,#%()+-]/i.test(value)) shape.setAttribute(name, value)
    }
    copyShapes(child, shape)
    to.append(shape)
  }
}

/**
 * The icons in the service's icon script, by name. The script itself never runs: its `<symbol>` elements are
 * read from its text and copied.
 */
export function readIconScript(text: string) {
  const plain = text.replace(/\\(.)/gs, (_, escaped) => (/["'/]/.test(escaped) ? escaped : ' '))
  const symbols = plain.match(/<symbol\b.*?<\/symbol>/gis) ?? []
  const page = new DOMParser().parseFromString(`<svg>${symbols.join('')}</svg>`, 'text/html')
  const icons = new Map<string, Element>()
  for (const symbol of page.querySelectorAll('symbol[id^="icon-"]')) {
    const icon = document.createElementNS('http://www.w3.org/2000/svg', 'symbol')
    icon.id = symbol.id
    icon.setAttribute('viewBox', symbol.getAttribute('viewBox') ?? '0 0 1024 1024')
    copyShapes(symbol, icon)
    // An icon without shapes would hide the client's own drawing.
    if (icon.childElementCount) icons.set(symbol.id.slice(5), icon)
  }
  return icons
}

/** Adds the service's icons to the page, and removes older ones of the same names. */
export function insertSymbols(icons: Map<string, Element>) {
  for (const symbol of icons.values()) document.getElementById(symbol.id)?.remove()
  addSymbolHolder().append(...icons.values())
  for (const name of icons.keys()) serviceIcons.add(name)
}

let loadedFrom = ''

/**
 * Loads the service's icon script. Its address changes with its version, so the browser's copy is always up to date.
 */
export async function loadIconScript(src: string) {
  const { href, protocol, origin } = new URL(src, location.href)
  if (href === loadedFrom || !isOwnHost(href)) return
  if (protocol !== 'https:' && origin !== location.origin) return
  const response = await fetch(href, { cache: 'force-cache' })
  if (!response.ok) throw new Error(`The icon script answered ${response.status}`)
  insertSymbols(readIconScript(await response.text()))
  loadedFrom = href
}
