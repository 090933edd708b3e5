/*
 * Translates the common map operations into calls of Baidu's library. `provider` holds the
 * operations and `toolsOf` makes the tools from them. Points go in through `toPoint`, and places
 * come out through `toPlace` in the form shared with the other providers. The library answers
 * through callbacks, which `replied` turns into promises, so that lookups can be awaited.
 */
import type { MapPoint } from '@/types/map'
import { escapeText } from '@/utils/markup'
import { minutesText } from '../distance'
import {
  answered,
  baiduPoint,
  labelStyle,
  need,
  placeOf,
  replied,
  textOf,
  toolsOf,
  type Provider,
} from '../provider'
import { ComplexCustomOverlay } from './ComplexCustomOverlay'
import type {
  Library,
  LocalResult,
  LocalSearch,
  LocalSearchOptions,
  Marker,
  Plan,
  Poi,
  Polyline,
  Position,
  Surroundings,
  View,
} from './library'

declare const BMap: Library
declare const BMAP_STATUS_SUCCESS: number

const toPoint = ({ lng, lat }: MapPoint) => new BMap.Point(lng, lat)

const toPlace = (poi: Poi) => placeOf({ ...poi, name: poi.title }, poi.point)

const placesIn = (result: LocalResult) =>
  Array.from({ length: result.getCurrentNumPois() }, (_, index) => toPlace(result.getPoi(index)))

type Options = Omit<LocalSearchOptions, 'onSearchComplete'>

/**
 * The callback is an option of the constructor and not an argument of the search, so each request
 * needs a `LocalSearch` of its own. `Options` leaves that field out, as it is set here.
 */
const search = (over: View | string, options: Options, run: (local: LocalSearch) => void) =>
  replied<LocalResult>((done) => run(new BMap.LocalSearch(over, { ...options, onSearchComplete: done })))

/** Some cities, such as 上海市, are also provinces. Baidu gives their name in both fields. */
const regionOf = ({ province, city }: { province?: string; city?: string } = {}) => ({
  province: textOf(province),
  city: textOf(city),
})

const provider: Provider<View, Marker> = {
  defPoint: baiduPoint,
  createMap(id) {
    const map = new BMap.Map(id)
    // A map can't be used before it has a centre.
    map.centerAndZoom(new BMap.Point(baiduPoint.longitude, baiduPoint.latitude), 10)
    // The listener below does the zooming for a double click instead.
    map.disableDoubleClickZoom(true)
    map.enableScrollWheelZoom(true)
    map.addEventListener('dblclick', () => map.zoomIn())
    return map
  },
  onDragEnd: (map, run) => map.addEventListener('dragend', run),
  zoomTo: (map, point, zoom) => map.centerAndZoom(toPoint(point), zoom),
  showCity: (map, city, zoom) => map.centerAndZoom(city, zoom),
  moveTo: (map, point) => map.setCenter(toPoint(point)),
  fit(map, { points, margins: { top, right, bottom, left }, zoomFactor }) {
    // Missing points fail here, before the library is called.
    need(points)
    map.setViewport(points!.map(toPoint), { margins: [top, right, bottom, left], zoomFactor })
  },
  clear: (map) => map.clearOverlays(),
  createPin({ icon, content, zIndex, ...place }, map) {
    need(content ?? icon)
    const point = toPoint(place)
    const size = new BMap.Size(38, 43)
    // HTML content wins over an icon if both are given.
    const marker = content
      ? new ComplexCustomOverlay(point, content)
      : new BMap.Marker(point, { icon: new BMap.Icon(icon!, size, { imageSize: size }) })
    marker.setZIndex(zIndex)
    map?.addOverlay(marker)
    return marker
  },
  raise: (marker, zIndex) => marker.setZIndex(zIndex),
  onTap: (marker, run) => marker.addEventListener('click', run),
  addLabel(map, text, { point }) {
    const label = new BMap.Label(escapeText(text), {
      position: toPoint(point()),
      offset: new BMap.Size(-72, -60),
    })
    label.setStyle(labelStyle)
    map.addOverlay(label)
  },
  async locate() {
    const geolocation = new BMap.Geolocation()
    geolocation.enableSDKLocation()
    const { longitude, latitude, address } = await replied<Position>((done) =>
      geolocation.getCurrentPosition(done, { SDKLocation: true }),
    )
    return { longitude, latitude, ...regionOf(address) }
  },
  async autocomplete({ keyword, region }, map) {
    const options = { pageCapacity: 20, forceLocal: true }
    // The region is used only when there is no map to search over.
    return { pois: placesIn(await search(map ?? region, options, (local) => local.search(keyword))) }
  },
  async searchNearby(place, { keyword, radius = 1000, pageSize = 20 }, map) {
    const point = toPoint(place)
    // A keyword needs a local search, whose result has no address. Without one, the geocoder lists
    // what is around the point, and the first place lends its address, or '' if there is none.
    if (keyword) {
      const found = await search(map ?? '全国', { pageCapacity: pageSize }, (local) =>
        local.searchNearby(keyword, point, radius),
      )
      return { pois: placesIn(found), ...regionOf(found) }
    }
    const { surroundingPois = [], addressComponents } = await replied<Surroundings>((done) =>
      new BMap.Geocoder().getLocation(point, done, { poiRadius: radius, numPois: pageSize }),
    )
    const pois = surroundingPois.map(toPlace)
    return { pois, ...regionOf(addressComponents), address: pois[0]?.address ?? '' }
  },
  async draw(by, map, from, to) {
    // Set by a callback during the search and read later by `clear`, which does nothing if no line
    // was drawn.
    let line: Polyline | undefined
    const plan = await answered(
      replied<Plan>((done) => {
        const route = new BMap[`${by}Route`](map, {
          renderOptions: { map, autoViewport: false },
          onPolylinesSet([first]) {
            line = first?.getPolyline()
            line?.setStrokeColor('#00C3FF')
          },
          onMarkersSet(places) {
            // The library draws the ends of the route itself; the first and the last marker are
            // taken off again.
            for (const end of [places[0], places.at(-1)]) if (end) map.removeOverlay(end.marker)
          },
          // `route` can be used here because the callback runs after the constructor has returned.
          // A search without success passes on undefined.
          onSearchComplete: (found) =>
            done(route.getStatus() === BMAP_STATUS_SUCCESS ? found.getPlan(0) : undefined),
        })
        route.search(toPoint(from), toPoint(to))
      }),
    )
    return {
      distance: plan.getDistance?.() ?? '',
      time: minutesText(plan.getDuration?.(false)),
      route: { clear: () => line && map.removeOverlay(line) },
    }
  },
}

export const createTools = () => toolsOf(provider)
