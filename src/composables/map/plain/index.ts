/*
 * Implements the map operations without a map provider: the map is drawn by `plainMap`, places
 * come from the demo service through `lookUp`, and the position comes from the browser. Routes are
 * not searched for; they are straight lines with an estimated duration. `createTools` passes all
 * this to `toolsOf`, as the other provider does.
 */
import type { MapSearchResult } from '@/types/map'
import { distanceText, metresBetween, minutesText } from '../distance'
import { answered, gcj02Point, toolsOf, type Provider } from '../provider'
import {
  createPlainLine,
  createPlainMap,
  createPlainMarker,
  type PlainMap,
  type PlainMarker,
} from './plainMap'

/** Metres per second. */
const SPEED = { Walking: 1.2, Riding: 4 }

/**
 * The coordinates are those of the place or city asked for, apart from the list of places found.
 */
type Answer = MapSearchResult & { longitude?: number; latitude?: number }

async function lookUp(query: Record<string, string | number | undefined>): Promise<Answer> {
  // Empty fields are left out of the address, as `undefined` would otherwise be sent as the word
  // "undefined". A 0 is kept, since it is a valid coordinate.
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== '')
  const reply = await fetch(`/demo/places/?${new URLSearchParams(given as [string, string][])}`)
  // An error status counts as an empty answer, but a failed connection still rejects.
  return reply.ok ? reply.json() : {}
}

const createPin: Provider<PlainMap, PlainMarker>['createPin'] = (
  { icon, content, zIndex, ...point },
  map,
) => {
  // The marker is created even without a map; then it isn't drawn until it is added to one.
  const marker = createPlainMarker(point, { icon, content, zIndex })
  map?.add(marker)
  return marker
}

const provider: Provider<PlainMap, PlainMarker> = {
  createMap(id) {
    const area = document.getElementById(id)
    if (!area) throw new Error('参数错误')
    const center = { lng: gcj02Point.longitude, lat: gcj02Point.latitude }
    return createPlainMap(area, { center, zoom: 10 })
  },
  onDragEnd: (map, run) => map.onDragEnd(run),
  zoomTo: (map, center, zoom) => map.show({ center, zoom }),
  async showCity(map, city, zoom) {
    // Compared by identity below: dragging or zooming puts a new centre object into the view, even
    // if the coordinates are equal.
    const before = map.getCenter()
    const { longitude: lng, latitude: lat } = await answered(lookUp({ city }))
    // If the user has moved the map in the meantime, it stays there.
    if (lng && lat && map.getCenter() === before) map.show({ center: { lng, lat }, zoom })
  },
  moveTo: (map, center) => map.show({ center }),
  fit(map, { pins, points = [], margins, maxZoom }) {
    // Pins take precedence over points. If both are empty, the view stays as it is.
    map.fit(pins?.length ? pins.map(({ point }) => point) : points, margins, maxZoom)
  },
  clear: (map) => map.clear(),
  createPin,
  raise: (marker, zIndex) => marker.raise(zIndex),
  onTap: (marker, run) => marker.onTap(run),
  addLabel(map, text, { pin, point }) {
    // A label without a pin still needs a marker to hang on. The empty element keeps the default
    // picture from appearing, and `point()` is called only in this case.
    const target = pin ?? createPin({ ...point(), content: document.createElement('i'), zIndex: 100 }, map)
    target.setLabel(text)
  },
  async locate() {
    // Rejects if the user refuses or no position is found within five seconds; the demo service is
    // then not asked.
    const { longitude, latitude } = await new Promise<GeolocationCoordinates>((found, failed) =>
      navigator.geolocation.getCurrentPosition(({ coords }) => found(coords), failed, { timeout: 5000 }),
    )
    const { province, city } = await answered(lookUp({ longitude, latitude }))
    return { longitude, latitude, province, city }
  },
  autocomplete: ({ keyword, city, province }) => lookUp({ keyword, city, province }),
  searchNearby: ({ lng, lat }) => lookUp({ longitude: lng, latitude: lat }),
  async find({ keyword, city }) {
    // The default covers an answer without `pois`; with no place found, the result is `undefined`.
    const { pois: [first] = [] } = await lookUp({ keyword, city })
    return first && { lng: first.longitude, lat: first.latitude }
  },
  async draw(by, map, from, to) {
    // For 1200 metres, walking takes 1200 / 1.2 = 1000 seconds, shown as 17 minutes, and riding
    // 300 seconds, shown as 5.
    const metres = metresBetween(from, to)
    const route = createPlainLine(map, from, to)
    return { distance: distanceText(metres), time: minutesText(metres / SPEED[by]), route }
  },
}

/** A map that needs no provider. The demo service finds the places. */
export const createTools = () => toolsOf(provider)
