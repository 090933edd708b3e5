import type { MapPoint } from '@/types/map'
import type { Margins } from '../provider'

/** A position in pixels, on the flat world map or on the screen. */
export interface Spot {
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

export interface View {
  center: MapPoint
  zoom: number
}

export const MIN_ZOOM = 3
export const MAX_ZOOM = 19
/** The flat world map is a square that ends at this latitude. */
const MAX_LAT = 85

const within = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max)
export const clampZoom = (zoom: number) => within(zoom, MIN_ZOOM, MAX_ZOOM)

const worldSize = (zoom: number) => 256 * 2 ** zoom

/** The position of a point on the flat world map (Web Mercator). */
export function project({ lng, lat }: MapPoint, zoom: number): Spot {
  const angle = (within(lat, -MAX_LAT, MAX_LAT) * Math.PI) / 180
  const size = worldSize(zoom)
  return {
    x: ((lng + 180) / 360) * size,
    y: ((1 - Math.asinh(Math.tan(angle)) / Math.PI) / 2) * size,
  }
}

export function unproject({ x, y }: Spot, zoom: number): MapPoint {
  const size = worldSize(zoom)
  const angle = Math.atan(Math.sinh(Math.PI * (1 - (2 * y) / size)))
  return { lng: (x / size) * 360 - 180, lat: within((angle * 180) / Math.PI, -MAX_LAT, MAX_LAT) }
}

/** The position of a point on the screen, in an area that shows this view. */
export function place(point: MapPoint, { center, zoom }: View, { width, height }: Size): Spot {
  const at = project(point, zoom)
  const middle = project(center, zoom)
  return { x: at.x - middle.x + width / 2, y: at.y - middle.y + height / 2 }
}

/** The view after the map was dragged from `from` to `to` and zoomed around that position. */
export function move(
  { center, zoom }: View,
  { width, height }: Size,
  from: Spot,
  to: Spot,
  zoomBy = 0,
): View {
  const middle = project(center, zoom)
  const held = unproject({ x: middle.x + from.x - width / 2, y: middle.y + from.y - height / 2 }, zoom)
  const next = clampZoom(zoom + zoomBy)
  const at = project(held, next)
  return { center: unproject({ x: at.x - to.x + width / 2, y: at.y - to.y + height / 2 }, next), zoom: next }
}

/** The closest view that shows all points within the margins. Margins wider than the area are ignored. */
export function fit(points: MapPoint[], { width, height }: Size, margins: Margins, maxZoom: number): View {
  const spots = points.map((point) => project(point, 0))
  const [xs, ys] = [spots.map(({ x }) => x), spots.map(({ y }) => y)]
  const [left, right, top, bottom] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)]

  const isRoom = margins.left + margins.right < width && margins.top + margins.bottom < height
  const free = isRoom ? margins : { top: 0, right: 0, bottom: 0, left: 0 }
  const scale = Math.min(
    (width - free.left - free.right) / (right - left),
    (height - free.top - free.bottom) / (bottom - top),
  )
  const zoom = clampZoom(Math.min(Math.log2(scale), maxZoom))
  const factor = 2 ** zoom
  return {
    center: unproject(
      {
        x: ((left + right) / 2) * factor + (free.right - free.left) / 2,
        y: ((top + bottom) / 2) * factor + (free.bottom - free.top) / 2,
      },
      zoom,
    ),
    zoom,
  }
}
