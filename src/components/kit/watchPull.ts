interface Pull {
  /** Distance in pixels that the finger has pulled the content down. */
  move(distance: number): void
  release(distance: number): void
}

/**
 * Reports a finger that pulls a box down past the top of its content. Use `signal` to stop: touch events
 * continue even when the touched view has gone.
 */
export function watchPull(box: HTMLElement, { move, release }: Pull, signal: AbortSignal) {
  let start: Touch | undefined
  let distance = 0

  function onMove(event: TouchEvent) {
    if (!start) return
    const { clientX, clientY } = event.touches[0]
    const down = clientY - start.clientY
    const isOurs = distance > 0 || (down > Math.abs(clientX - start.clientX) && event.cancelable)
    if (!isOurs) {
      start = undefined
      return
    }
    event.preventDefault()
    distance = Math.max(down, 1)
    move(distance)
  }

  function onEnd() {
    if (start && distance) release(distance)
    start = undefined
  }

  // A listener that can prevent scrolling also slows it down, so it is only active at the top of the box.
  const watchTop = () => {
    if (box.scrollTop <= 0) box.addEventListener('touchmove', onMove, { passive: false, signal })
    else if (!start) box.removeEventListener('touchmove', onMove)
  }

  box.addEventListener('scroll', watchTop, { passive: true, signal })
  box.addEventListener('touchend', onEnd, { signal })
  box.addEventListener('touchcancel', onEnd, { signal })
  box.addEventListener(
    'touchstart',
    ({ touches, target }) => {
      distance = 0
      // A finger on a drag handle moves the row, and doesn't pull the box.
      const isOurs = touches.length === 1 && !(target as Element).closest('.drag-handle')
      start = box.scrollTop <= 0 && isOurs ? touches[0] : undefined
    },
    { passive: true, signal },
  )
  // A new box is at its top. Reading `scrollTop` to check this would lay out the whole page at once.
  box.addEventListener('touchmove', onMove, { passive: false, signal })
}
