import { wait } from '@/utils/timing'
import { webPageRights } from '@/utils/webPage'
import { runtime } from './runtime'
import { steps } from './steps'
import { isWebAddress } from './system'
import type { SubPage, SubView } from './views'

/** Missing in many browsers that are still in use. */
const visits = globalThis.navigation as Navigation | undefined
/** Milliseconds that a step back may take. */
const STEP = 300

/** Stands in the history where the page has taken its second step, and above. */
interface Mark {
  url: string
  /** Key of the first step. */
  first?: string
}

/**
 * What is visited inside a frame joins the client's own history, and stays there when the frame is gone.
 * So the page first takes a second step on the spot: going back to the first takes all the visits away.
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
    // Without our origin: the text's scripts can't reach the client.
    frame.sandbox.value = 'allow-scripts allow-forms allow-popups'
    frame.srcdoc = html
  } else if (isWebAddress(url)) {
    frame.sandbox.value = webPageRights
    frame.src = url
  }
  /** Only pages of our own origin tell their address and title. */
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
    // After visits inside the frame iPhones go on naming the state that was left.
    if (history.state?.subView && !event.state?.subView) history.replaceState(event.state, '')
    if (location.href !== place || findMark()) return
    // The client's own page hasn't changed: nothing for the router.
    event.stopImmediatePropagation()
    if (!frame.isConnected) isDown()
    // So early that nobody listens yet: the step is taken further.
    else if (!runtime.pressBack()) history.back()
  }
  steps.hear = stepped

  async function stepDown({ first }: Mark) {
    const down = new Promise<void>((resolve) => (isDown = resolve))
    const canJump = visits?.entries().some(({ key }) => key === first)
    if (canJump) visits!.traverseTo(first!)
    // Older browsers go step by step, and say nothing of those that were taken inside.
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
