/** Distance in pixels from the end of its content at which a list loads more. */
const NEAR = 200

/** The nearest parent that scrolls. */
export function scrollBoxOf(element: HTMLElement): HTMLElement {
  for (let box = element.parentElement; box; box = box.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(box).overflowY)) return box
  }
  return document.documentElement
}

/**
 * Calls `run` each time the user scrolls on near the end of the content, even if the content is too short to scroll.
 */
export function watchEnd(box: HTMLElement, content: HTMLElement, run: () => void, signal?: AbortSignal) {
  const isPage = box === document.documentElement
  const target: EventTarget = isPage ? document : box
  let offset = 0
  let finger = 0

  const check = () => {
    if (!content.isConnected) return
    const end = isPage ? window.innerHeight : box.getBoundingClientRect().bottom
    if (content.getBoundingClientRect().bottom - end <= NEAR) run()
  }
  const watched = {
    scroll() {
      // When a list gets shorter it scrolls back by itself, which doesn't mean that the user wants more.
      const isOnward = box.scrollTop > offset
      offset = box.scrollTop
      if (isOnward) check()
    },
    touchstart: ({ touches }: TouchEvent) => void (finger = touches[0].clientY),
    touchmove: ({ touches }: TouchEvent) => void (touches[0].clientY < finger && check()),
    wheel: ({ deltaY }: WheelEvent) => void (deltaY > 0 && check()),
  }
  for (const [name, listener] of Object.entries(watched)) {
    target.addEventListener(name, listener as EventListener, { passive: true, signal })
  }
}
