import { shallowReactive, shallowRef } from 'vue'

/** Something that lies over a page: a popup, a question, a menu, a guide. */
export interface Layer {
  /** The layer with the higher number is on top, and of equal ones the later one. */
  zIndex?: number
  /** Closes the layer without an answer, because another page has opened. */
  leave(): void
  /**
   * What the phone's back key does to the layer; by default it calls `leave`. For a layer that must be
   * answered it does nothing.
   */
  back?: () => void
  /** The layer belongs to no page, but to the root view (`src/shell`), and stays when another page opens. */
  stays?: boolean
  /** What was begun in it ends with it (`onThisView`). Menus and questions close with the tap that goes on. */
  isPopup?: boolean
  /** For a layer inside a page, which closes with the page: false while that page is behind another. */
  isOnShow?: () => boolean
}

interface Page {
  key: string
  /** True for `/webview`, which covers everything that was open before: layers below it stay. */
  isBrowser: boolean
}

/** Whether an element is on show. A page that moves out is still in the document, but no longer counts. */
export const isStanding = (element?: Element | null) =>
  !!element?.isConnected && !element.closest('[class*="-leave-active"]')

const page = shallowRef<Page>({ key: '', isBrowser: false })
/** The open layers in the order in which they opened, each with the key of the page below it. */
const layers = shallowReactive(new Map<Layer, string>())

/** Adds a layer on top. The function that it returns removes the layer. */
export function addLayer(layer: Layer) {
  layers.set(layer, page.value.key)
  return () => void layers.delete(layer)
}

export const hasLayers = () => layers.size > 0

/** Whether a layer belongs to the page that is on show. */
export const isAbove = (layer: Layer) => layers.get(layer) === page.value.key

/** Whether a layer is hidden by the browser page (`/webview`), and shows again when that is left. */
export const isBeneath = (layer: Layer) => page.value.isBrowser && layers.has(layer) && !isAbove(layer)

/** Returns a function that tells whether the present page is still on show. */
export function onThisPage() {
  const { key } = page.value
  return () => page.value.key === key
}

/**
 * Like `onThisPage`, and false too once the popup has closed that lies on top of the page. A popup that closes at once,
 * with the tap that runs now, isn't meant.
 */
export function onThisView() {
  const isSamePage = onThisPage()
  const open = [...layers.keys()].filter((each) => each.isPopup && isAbove(each))
  let popup: Layer | undefined
  queueMicrotask(() => (popup = open.findLast((each) => layers.has(each))))
  return () => isSamePage() && (!popup || layers.has(popup))
}

/**
 * Waits for the service's reply before something opens. If the user has left the page or popup meanwhile, it rejects
 * like a question that was left.
 */
export async function whileHere<T>(answer: Promise<T>) {
  const isHere = onThisView()
  const given = await answer
  if (!isHere()) throw 'close'
  return given
}

/** Whether the user sees a layer, unless another one covers it. */
export const isOnShow = (layer: Layer) => !isBeneath(layer) && (layer.isOnShow?.() ?? true)

/** Whether the phone's back key would close something that lies over the page. */
export const hasOpenLayer = () => [...layers.keys()].some(isOnShow)

/** Handles the phone's back key: closes the top layer. Answers whether there was one; if so, the page stays. */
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

/**
 * Called when another page opens. Closes the layers of the former page, unless they wait below the browser page
 * (`/webview`).
 */
export function changePage(next: Page) {
  const isFirst = !page.value.key
  page.value = next
  for (const [layer, key] of layers) {
    if (isFirst || layer.stays) layers.set(layer, next.isBrowser && !isFirst ? key : next.key)
    else if (!next.isBrowser && key !== next.key && !layer.isOnShow) layer.leave()
  }
}
