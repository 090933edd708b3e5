interface Pull {
  /** How far the finger has drawn the content down, in pixels. */
  move(distance: number): void
  release(distance: number): void
}

/**
 * Reports a finger that pulls a box down past the top of its content, until the signal: a finger goes on when
 * the view that it touched has gone.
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

  // A listener that may stop the browser's own scrolling also delays it: it is there only at the top.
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
      // A grip moves its row.
      const isOurs = touches.length === 1 && !(target as Element).closest('.drag-handle')
      start = box.scrollTop <= 0 && isOurs ? touches[0] : undefined
    },
    { passive: true, signal },
  )
  // A new box stands at its top; to read that would lay out the whole page at once.
  box.addEventListener('touchmove', onMove, { passive: false, signal })
}
