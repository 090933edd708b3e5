import { runtime } from './runtime'
import { isWebAddress } from './system'
import type { SubPage, SubView } from './views'

/** Missing in older browsers: there, each page visited inside costs the user a step back later on. */
const steps = globalThis.navigation as Navigation | undefined

/** Of the listeners on the window the first to be added runs first: this one must come before the router's. */
let onStep: ((event: PopStateEvent) => void) | undefined
window.addEventListener('popstate', (event) => onStep?.(event))

/**
 * What is visited inside a frame joins the client's own history, and stays there when the frame is gone.
 * So the page first takes a second step on the spot: one jump back to the first takes all the visits away.
 * Answers with the key of that first step, while the page still stands above it.
 */
function firstStep() {
  const { subView } = (history.state ?? {}) as { subView?: string }
  return steps?.entries().find(({ key, url }) => key === subView && url === location.href)?.key
}

export function openSubView(host: HTMLElement, page: SubPage): SubView {
  const { url, html, marker } = page
  if (!firstStep()) history.pushState({ ...history.state, subView: steps?.currentEntry?.key }, '')
  const first = firstStep()
  const isInside = () => first !== undefined && firstStep() === first
  let address = url

  const frame = document.createElement('iframe')
  frame.style.cssText = 'display: block; width: 100%; height: 100%; border: 0'
  if (html) {
    // Without our origin: the text's scripts can't reach the client.
    frame.sandbox.add('allow-scripts', 'allow-forms', 'allow-popups')
    frame.srcdoc = html
  } else if (isWebAddress(url)) {
    frame.src = url
  }
  /** Only pages of our own origin tell their address and title. */
  frame.onload = () => {
    const shown = frame.contentDocument
    if (!shown) return
    address = shown.location.href
    if (marker && address.includes(marker)) page.onMarker?.(address)
    else if (shown.title) page.onTitle?.(shown.title)
  }
  host.append(frame)

  let closed = () => {}
  function stepped(event: PopStateEvent) {
    if (!first || steps?.currentEntry?.key !== first) return
    // The client's own page hasn't changed: nothing for the router.
    event.stopImmediatePropagation()
    if (frame.isConnected) runtime.pressBack()
    else closed()
  }
  onStep = stepped

  return {
    url: () => address,
    canGoBack: isInside,
    back: () => history.back(),

    async close() {
      frame.remove()
      if (isInside()) {
        const stepTaken = new Promise<void>((resolve) => (closed = resolve))
        steps?.traverseTo(first!)
        await stepTaken
      }
      if (onStep === stepped) onStep = undefined
    },
  }
}
