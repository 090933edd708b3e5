import type { Spot } from './projection'

interface Handlers {
  /** The point of the map that was under `from` is now under `to`. `zoomBy`: zoom levels, positive to zoom in. */
  move: (from: Spot, to: Spot, zoomBy: number) => void
  /** The last finger has been lifted after a drag. */
  end: () => void
}

/** A finger that moves less than this, in pixels, taps and doesn't drag. */
const TAP_PX = 6

/** Handles fingers, mouse and wheel on a map. A tap reaches the element below it; a drag doesn't end with a click. */
export function watchGestures(area: HTMLElement, { move, end }: Handlers, signal: AbortSignal) {
  const fingers = new Map<number, Spot>()
  let start: Spot | undefined
  let isDrag = false

  const spotOf = ({ clientX, clientY }: MouseEvent): Spot => {
    const { left, top } = area.getBoundingClientRect()
    return { x: clientX - left, y: clientY - top }
  }

  function hold() {
    const [a, b = a] = [...fingers.values()] as [Spot, Spot?]
    return { at: { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }, spread: Math.hypot(a.x - b.x, a.y - b.y) }
  }

  area.addEventListener(
    'pointerdown',
    (event) => {
      if (!fingers.size) {
        start = spotOf(event)
        isDrag = false
      }
      fingers.set(event.pointerId, spotOf(event))
    },
    { signal },
  )

  window.addEventListener(
    'pointermove',
    (event) => {
      if (!fingers.has(event.pointerId)) return
      const spot = spotOf(event)
      isDrag ||= fingers.size > 1 || Math.hypot(spot.x - start!.x, spot.y - start!.y) > TAP_PX
      if (!isDrag) return
      const before = hold()
      fingers.set(event.pointerId, spot)
      const after = hold()
      move(before.at, after.at, before.spread && after.spread ? Math.log2(after.spread / before.spread) : 0)
    },
    { signal },
  )

  const lift = ({ pointerId }: PointerEvent) => {
    if (fingers.delete(pointerId) && !fingers.size && isDrag) end()
  }
  window.addEventListener('pointerup', lift, { signal })
  window.addEventListener('pointercancel', lift, { signal })

  const swallow = (event: Event) => isDrag && event.stopPropagation()
  area.addEventListener('click', swallow, { capture: true, signal })

  const zoomAt = (event: MouseEvent, zoomBy: number) => move(spotOf(event), spotOf(event), zoomBy)
  area.addEventListener('dblclick', (event) => zoomAt(event, 1), { signal })
  area.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault()
      zoomAt(event, -event.deltaY / 300)
    },
    { passive: false, signal },
  )
}
