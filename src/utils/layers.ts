import { shallowReactive, shallowRef } from 'vue'

/** Something that lies over a page: a popup, a question, a menu, a guide. */
export interface Layer {
  /** The higher one is on top, among equals the later one. */
  zIndex?: number
  /** Ends it without an answer: its page has changed. */
  leave(): void
  /** What the phone's back key does to it; by default it is left. One that must be answered does nothing. */
  back?: () => void
  /** Belongs to the shell and stays when another page comes. */
  stays?: boolean
  /** Of one that stands inside a page and ends with it: false while that page lies behind another. */
  isOnShow?: () => boolean
}

interface Page {
  key: string
  /** The browser page lies over everything that was open before it. */
  isBrowser: boolean
}

/** A page that leaves is there until it has moved away, but no longer the one on show. */
export const isStanding = (element?: Element | null) =>
  !!element?.isConnected && !element.closest('[class*="-leave-active"]')

const page = shallowRef<Page>({ key: '', isBrowser: false })
/** In the order of their opening, with the page over which each lies. */
const layers = shallowReactive(new Map<Layer, string>())

/** Puts a layer on top; the function given back takes it away. */
export function addLayer(layer: Layer) {
  layers.set(layer, page.value.key)
  return () => void layers.delete(layer)
}

export const hasLayers = () => layers.size > 0

/** Whether a layer lies over the page that is on show. */
export const isAbove = (layer: Layer) => layers.get(layer) === page.value.key

/** Whether a layer waits, unseen, until the browser page above it is left. */
export const isBeneath = (layer: Layer) => page.value.isBrowser && layers.has(layer) && !isAbove(layer)

/** Tells later whether the page that is on show now still is. */
export function onThisPage() {
  const { key } = page.value
  return () => page.value.key === key
}

/**
 * For what is asked of the service before something opens. Whoever has gone elsewhere when the answer comes has left it:
 * then this rejects, as a question that is left.
 */
export async function whileHere<T>(answer: Promise<T>) {
  const isHere = onThisPage()
  const given = await answer
  if (!isHere()) throw 'close'
  return given
}

const isOnShow = (layer: Layer) => !isBeneath(layer) && (layer.isOnShow?.() ?? true)

/** The phone's back key. Answers whether anything was open: then the page stays. */
export function leaveTop() {
  const open = [...layers.keys()].filter(isOnShow)
  const top = open.reduce<Layer | undefined>(
    (highest, layer) => ((layer.zIndex ?? 0) >= (highest?.zIndex ?? 0) ? layer : highest),
    undefined,
  )
  if (top?.back) top.back()
  else top?.leave()
  return !!top
}

/** Another page is on show. What lay over the former one ends with it, unless it waits beneath the browser page. */
export function changePage(next: Page) {
  const isFirst = !page.value.key
  page.value = next
  for (const [layer, key] of layers) {
    if (isFirst || layer.stays) layers.set(layer, next.isBrowser && !isFirst ? key : next.key)
    else if (!next.isBrowser && key !== next.key && !layer.isOnShow) layer.leave()
  }
}
