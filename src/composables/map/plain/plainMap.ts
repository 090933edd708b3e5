/*
 * Draws a map from HTML elements: a repeated background picture with markers and lines placed over
 * it. The current `view` is the only record of centre and zoom; gestures, `show` and `fit` replace
 * it and then call `draw`, which shifts the background and has each overlay place itself through
 * `at`. Overlays compute their own position, so the map needs to know nothing about their kind.
 */
import ground from '@/assets/images/map_ground.svg'
import pin from '@/assets/images/map_receiver.svg'
import type { MapPoint, MapRoute, MapView } from '@/types/map'
import { createLabel, type Margins } from '../provider'
import { watchGestures } from './gestures'
import { fit, move, place, project, type Spot, type View } from './projection'
import './plain.css'

/**
 * Width of one background tile, in pixels, at a whole zoom level.
 */
const GROUND_PX = 256

/** Something on the map that moves along with it. */
export interface Overlay {
  element: HTMLElement
  /** `at` returns where a point lies within the visible map. */
  draw: (at: (point: MapPoint) => Spot) => void
}

export interface PlainMap extends MapView {
  show(view: Partial<View>): void
  fit(points: MapPoint[], margins: Margins, maxZoom: number): void
  add(overlay: Overlay): void
  remove(overlay: Overlay): void
  clear(): void
  onDragEnd(run: () => void): void
}

function box(className: string, ...children: Node[]) {
  const element = document.createElement('div')
  element.className = className
  element.append(...children)
  return element
}

function picture(src: string) {
  const image = new Image()
  image.src = src
  image.alt = ''
  return image
}

/** A map made of HTML elements over a drawn background. */
export function createPlainMap(area: HTMLElement, start: View): PlainMap {
  // The map's own element inside `area`, so that `destroy` can remove everything without touching
  // what else `area` holds.
  const root = box('plain-map')
  root.style.backgroundImage = `url("${ground}")`
  area.append(root)

  let view = start
  const overlays = new Set<Overlay>()
  const dragEnds: (() => void)[] = []
  // Ends the gesture listeners. Some of them are on `window` and would outlive the removed
  // element.
  const life = new AbortController()
  // Measured each time, because the size of `area` can change.
  const size = () => ({ width: root.clientWidth, height: root.clientHeight })

  // Reads `view` and the size at the time of the call, so overlays can use it after any move.
  const at = (point: MapPoint) => place(point, view, size())

  function draw() {
    const { width, height } = size()
    const middle = project(view.center, view.zoom)
    // The tile grows from 256 pixels towards 512 between two whole levels, then starts again at
    // 256. At zoom 12.5 it is about 362 pixels wide.
    const tile = GROUND_PX * 2 ** (view.zoom % 1)
    root.style.backgroundSize = `${tile}px`
    // The remainder is enough because the picture repeats: with the world's middle at x = 1000, a
    // width of 390 and a tile of 256, the left edge is at 805, and the background shifts by -37
    // pixels.
    root.style.backgroundPosition = `${-((middle.x - width / 2) % tile)}px ${-((middle.y - height / 2) % tile)}px`
    for (const overlay of overlays) overlay.draw(at)
  }

  watchGestures(
    root,
    {
      move(from, to, zoomBy) {
        // Calls the imported `move`, not this method, which is only a property of the object.
        view = move(view, size(), from, to, zoomBy)
        draw()
      },
      end: () => dragEnds.forEach((run) => run()),
    },
    life.signal,
  )
  // Observing also reports the initial size, which brings the first drawing; no separate call to
  // `draw` is needed.
  const observer = new ResizeObserver(draw)
  observer.observe(root)

  const map: PlainMap = {
    getCenter: () => view.center,
    show(next) {
      // Fields left out of `next` keep their value. Leave a field out rather than pass
      // `undefined`, which would overwrite it.
      view = { ...view, ...next }
      draw()
    },
    fit(points, margins, maxZoom) {
      // Without points there are no bounds to compute, so the view is kept.
      if (points.length) map.show(fit(points, size(), margins, maxZoom))
    },
    add(overlay) {
      overlays.add(overlay)
      root.append(overlay.element)
      // Draws the new overlay at once, since the others are already in place.
      overlay.draw(at)
    },
    remove(overlay) {
      overlays.delete(overlay)
      overlay.element.remove()
    },
    clear() {
      // Removing the current entry while looping over a `Set` is allowed and skips none of the
      // others.
      for (const overlay of overlays) map.remove(overlay)
    },
    onDragEnd: (run) => void dragEnds.push(run),
    destroy() {
      life.abort()
      observer.disconnect()
      root.remove()
    },
  }
  return map
}

export interface PlainMarker extends Overlay {
  point: MapPoint
  setLabel(text: string): void
  onTap(run: () => void): void
  raise(zIndex: number): void
  show(): void
  hide(): void
}

const movedTo = ({ x, y }: Spot) => `translate(${x}px, ${y}px)`

export function createPlainMarker(
  point: MapPoint,
  { icon, content, zIndex }: { icon?: string; content?: HTMLElement; zIndex: number },
): PlainMarker {
  // Own content wins over an icon, and an icon over the default pin.
  const body = box('', content ?? picture(icon ?? pin))
  const mark = box('plain-map-mark', body)
  const element = box('', mark)
  element.style.cssText = `position: absolute; z-index: ${zIndex}`

  return {
    element,
    point,
    draw: (at) => void (element.style.transform = movedTo(at(point))),
    // Listens on the body alone, so a click on the label doesn't count. After a drag, the gestures
    // stop the click before it gets here.
    onTap: (run) => body.addEventListener('click', run),
    setLabel(text) {
      // Replaces an earlier label, but puts the same body back, so its listeners stay.
      mark.replaceChildren(createLabel(text), body)
    },
    raise: (value) => void (element.style.zIndex = String(value)),
    show: () => void (element.hidden = false),
    hide: () => void (element.hidden = true),
  }
}

/** Draws a straight line between two points. */
export function createPlainLine(map: PlainMap, from: MapPoint, to: MapPoint): MapRoute {
  const element = box('plain-map-line')
  const line: Overlay = {
    element,
    draw(at) {
      const [start, end] = [at(from), at(to)]
      // The element is as long as the line and is turned at its start. From (100, 100) to (130,
      // 140) it is 50 pixels wide and turned by about 0.93 radians.
      element.style.width = `${Math.hypot(end.x - start.x, end.y - start.y)}px`
      element.style.transform = `${movedTo(start)} rotate(${Math.atan2(end.y - start.y, end.x - start.x)}rad)`
    },
  }
  map.add(line)
  return { clear: () => map.remove(line) }
}
