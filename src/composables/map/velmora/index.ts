/*
 * Adapts the `vmfnMap` library to the `Provider` operations, which `toolsOf` wraps into the tools
 * that `createTools` returns. Points arrive as numbers and go to the library as pairs with the
 * longitude first, or as one text; places come back with their position as a text that has to be
 * split. Look-ups make promises of callbacks, and a rejection ends as an empty record in
 * `answered`. The view and the markers are passed in with each call, so nothing is remembered
 * here.
 */
import type { MapView } from '@/types/map'
import { createLabel, need, placeOf, regionOf, replied, textOf, toolsOf, type Provider } from '../provider'

type Pair = [number, number]

interface View extends MapView {
  on(event: string, run: () => void): void
  zoomIn(): void
  centerAndZoom(center: Pair, zoom: number): void
  setCity(city: string): void
  setCenter(center: Pair): void
  setFitView(overlays: object[], options: { padding: number[] }): void
  removeAllOverlay(): void
}

interface Marker {
  on(event: string, run: () => void): void
  setLabel(label: object): void
  setzIndex(zIndex: number): void
  show(): void
  hide(): void
}

interface Poi {
  name?: string
  address?: unknown
  /** Longitude, a comma and latitude, as one text. */
  location?: string
}

interface Area {
  aois?: Poi[]
  pois?: Poi[]
  province?: string
  city?: string
  formatted_address?: string
}

interface Reply {
  tips?: Poi[]
  geocodes?: Poi[]
  regeocode?: Area[]
}

/** The last argument is the reply. In some calls a status comes before it. */
type Done = (...answer: unknown[]) => void

interface Geocoder {
  getLocation(query: object, done: Done): void
  getAddress(query: object, done: Done): void
}

declare const vmfnMap: {
  ANCHOR_BOTTOM_RIGHT: unknown
  Map: new (options: object) => View
  Marker: new (options: object) => Marker
  Icon: new (options: object) => object
  Autocomplete: new (options: object) => { search(keyword: string, done: Done): void }
  Geocoder: new () => Geocoder
  GeoLocateControl: new (options: object) => {
    getCurrentPosition(
      found: (event: { position: { lng: number; lat: number } }) => void,
      failed: () => void,
    ): void
  }
}

/**
 * The reply is read from the end, so (status, reply) and (reply) give the same result. A callback
 * without arguments makes the promise reject.
 */
const ask = (run: (done: Done) => void) =>
  replied<Reply>((done) => run((...answer) => done(answer.at(-1) as Reply)))

/**
 * "116.6,40.1" becomes lng 116.6 and lat 40.1. A missing or unreadable part becomes 0, which
 * `setZoomAndCenter` and `searchByKeyword` take for an unknown position.
 */
function pointOf({ location = '' }: Poi) {
  const [lng, lat] = location.split(',').map(Number)
  return { lng: lng || 0, lat: lat || 0 }
}

const toPlace = (poi: Poi) => placeOf(poi, pointOf(poi))

const provider: Provider<View, Marker> = {
  margins: { top: 60, right: 50, bottom: 50, left: 50 },
  createMap(id) {
    const map = new vmfnMap.Map({ container: `#${id}`, lazyRender: false, zoom: 10 })
    map.on('dblclick', () => map.zoomIn())
    return map
  },
  onDragEnd: (map, run) => map.on('dragend', run),
  zoomTo: (map, { lng, lat }, zoom) => map.centerAndZoom([lng, lat], zoom),
  showCity: (map, city) => map.setCity(city),
  moveTo: (map, { lng, lat }) => map.setCenter([lng, lat]),
  fit(map, { pins, margins: { top, right, bottom, left } }) {
    // The view is fitted to markers alone, so a call with only `points` throws "参数错误". An empty
    // list passes.
    need(pins)
    map.setFitView(pins!, { padding: [top, right, bottom, left] })
  },
  clear: (map) => map.removeAllOverlay(),
  // Without `map` the marker gets the offset -40 instead of -15, and the `map` key is left out
  // altogether rather than passed as undefined.
  createPin({ lng, lat, icon: image, content, zIndex, extData = null }, map) {
    const size = [38, 43]
    return new vmfnMap.Marker({
      position: [lng, lat],
      offset: map ? [0, -15] : [0, -40],
      icon: image && new vmfnMap.Icon({ image, size, imageSize: size }),
      content,
      zIndex,
      extData,
      ...(map && { map }),
    })
  },
  raise: (marker, zIndex) => marker.setzIndex(zIndex),
  onTap: (marker, run) => marker.on('click', run),
  // The label hangs on a marker, so `pin` is required and `point` isn't used. The element is
  // handed over as HTML text; as `createLabel` sets `textContent`, a "<" in the text arrives as
  // "&lt;".
  addLabel(_map, text, { pin }) {
    need(pin)
    pin!.setLabel({ offset: [0, -1], content: createLabel(text).outerHTML, direction: 'top' })
  },
  // Success and failure have separate callbacks here, so `replied` doesn't fit. After a failure
  // `getCurrentPosition` falls back to the default point.
  async locate() {
    const control = new vmfnMap.GeoLocateControl({ position: vmfnMap.ANCHOR_BOTTOM_RIGHT, timeout: 3000 })
    const { lng, lat } = await new Promise<{ lng: number; lat: number }>((found, failed) =>
      control.getCurrentPosition(({ position }) => found(position), failed),
    )
    return { longitude: lng, latitude: lat, province: '', city: '' }
  },
  async autocomplete({ keyword, region, ...query }) {
    const { tips } = await ask((done) => new vmfnMap.Autocomplete({ city: region }).search(keyword, done))
    // Tips without a location are dropped, as `pointOf` would put them at 0, 0. The region is the
    // one that was asked for, not one read from the tips.
    return tips ? { pois: tips.filter(({ location }) => location).map(toPlace), ...regionOf(query) } : {}
  },
  async searchNearby({ lng, lat }) {
    const query = {
      limit: 20,
      radius: 200,
      location: `${lng},${lat}`,
      show_fields: 'base|poi|admin|aoi|businessarea|landmark|streetnumber',
    }
    const { regeocode } = await ask((done) => new vmfnMap.Geocoder().getAddress(query, done))
    if (!regeocode) return {}
    // The default covers an empty list: the result then has no places and empty texts, instead of
    // an error.
    const [area = {}] = regeocode
    const { aois = [], pois = [] } = area
    return {
      pois: [...aois, ...pois].map(toPlace),
      ...regionOf(area),
      address: textOf(area.formatted_address),
    }
  },
  async find({ keyword, city = '' }) {
    const query = { city, address: keyword }
    const { geocodes } = await ask((done) => new vmfnMap.Geocoder().getLocation(query, done))
    // With no match this is undefined, and `searchByKeyword` then returns an empty record.
    return geocodes?.[0] && pointOf(geocodes[0])
  },
}

/**
 * Each call makes tools that remember their own view, while `provider` is shared by all of them.
 */
export const createTools = () => toolsOf(provider)
