import { wait } from '@/utils/timing'
import { webPageRights } from '@/utils/webPage'
import { runtime } from './runtime'
import { steps } from './steps'
import { isWebAddress } from './system'
import type { SubPage, SubView } from './views'

/** The Navigation API is missing in many browsers that are still in use. */
const visits = globalThis.navigation as Navigation | undefined
/** Milliseconds that a step back may take. */
const STEP = 300

/** Stored in the state of the history entry that `openSubView` adds, and of all later entries. */
interface Mark {
  url: string
  /** Key of the browser page's first history entry, in the Navigation API. */
  first?: string
}

/**
 * Pages visited inside a frame are added to the client's own history, and stay there when the frame is gone. So the
 * browser page (`/webview`) first adds a second entry with its own address: going back to the first entry removes all
 * the visits.
 */
function findMark() {
  const { subView: mark } = (history.state ?? {}) as { subView?: Mark }
  return mark?.url === location.href ? mark : undefined
}

export function openSubView(host: HTMLElement, page: SubPage): SubView {
  const { url, html, marker } = page
  const place = location.href
  if (!findMark()) {
    const mark: Mark = { url: place, first: visits?.currentEntry?.key }
    history.pushState({ ...history.state, subView: mark }, '')
  }
  let address = url

  const frame = document.createElement('iframe')
  frame.style.cssText = 'display: block; width: 100%; height: 100%; border: 0'
  if (html) {
    // The frame gets no origin, so scripts in the text can't reach the client.
    frame.sandbox.value = 'allow-scripts allow-forms allow-popups'
    frame.srcdoc = html
  } else if (isWebAddress(url)) {
    frame.sandbox.value = webPageRights
    frame.src = url
  }
  /** Only pages of the client's own origin reveal their address and title. */
  frame.onload = () => {
    page.onLoad?.()
    const shown = frame.contentDocument
    if (!shown) return
    address = shown.location.href
    if (marker && address.includes(marker)) page.onMarker?.(address)
    else if (shown.title) page.onTitle?.(shown.title)
  }
  host.append(frame)

  let isDown = () => {}
  function stepped(event: PopStateEvent) {
    // After visits inside the frame, iPhones keep the old `history.state`: correct it.
    if (history.state?.subView && !event.state?.subView) history.replaceState(event.state, '')
    if (location.href !== place || findMark()) return
    // The client's own page hasn't changed, so the router must not hear of this step.
    event.stopImmediatePropagation()
    if (!frame.isConnected) isDown()
    // The browser page (`/webview`) has just opened and nobody listens for the back key yet: go back one step more.
    else if (!runtime.pressBack()) history.back()
  }
  steps.hear = stepped

  async function stepDown({ first }: Mark) {
    const down = new Promise<void>((resolve) => (isDown = resolve))
    const canJump = visits?.entries().some(({ key }) => key === first)
    if (canJump) visits!.traverseTo(first!)
    // Older browsers must go back step by step, and don't report the steps inside the frame.
    while (!canJump && findMark()) {
      history.back()
      await Promise.race([down, wait(STEP)])
    }
    await down
  }

  return {
    url: () => address,
    canGoBack: () => !!findMark(),
    back: () => history.back(),

    async close() {
      frame.remove()
      const mark = findMark()
      if (mark) await stepDown(mark)
      if (steps.hear === stepped) steps.hear = undefined
    },
  }
}
