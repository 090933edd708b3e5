import type { MapPoint } from '@/types/map'
import { standOn } from '../provider'
import type { Library, Marker, View } from './library'

declare const BMap: Library

/** If a finger moves further than this, in pixels, it drags the map and doesn't tap. */
const SLIP = 10

/** The provider's own markers are pictures. This one is made of HTML elements, such as an order's label in 拼单. */
export class ComplexCustomOverlay extends BMap.Overlay implements Marker {
  private map?: View

  constructor(
    private readonly point: MapPoint,
    private readonly element: HTMLElement,
  ) {
    super()
    element.style.position = 'absolute'
    standOn(element, 0, 30)
    this.hearTaps()
  }

  initialize(map: View) {
    this.map = map
    map.getPanes().labelPane.append(this.element)
    return this.element
  }

  draw() {
    const { x, y } = this.map!.pointToOverlayPixel(this.point)
    this.element.style.left = `${x}px`
    this.element.style.top = `${y - 30}px`
  }

  setZIndex(zIndex: number) {
    this.element.style.zIndex = String(zIndex)
  }

  addEventListener(event: 'click', run: () => void) {
    this.element.addEventListener(event, run)
  }

  /** The map lets touches through, but not the click of a finger: send a click when a touch ends. */
  private hearTaps() {
    let start: Touch | undefined
    this.element.addEventListener('touchstart', (event) => (start = event.changedTouches[0]), {
      passive: true,
    })
    this.element.addEventListener('touchend', (event) => {
      const { clientX, clientY, target } = event.changedTouches[0]!
      if (!start || Math.hypot(clientX - start.clientX, clientY - start.clientY) > SLIP) return
      // Otherwise there would be two clicks wherever the map does let the click through.
      event.preventDefault()
      const place = { clientX, clientY, pointerType: 'touch' }
      target.dispatchEvent(new PointerEvent('click', { ...place, bubbles: true, cancelable: true }))
    })
  }
}
