/*
 * Implements the map operations on the AMap library and hands them to `toolsOf`. Map and marker
 * operations call the library directly, while searches, routes and geolocation go through `ask`,
 * which first loads the plugin and then turns its callback into a promise. Replies are reduced to
 * plain places, regions and texts before they are returned.
 */
import { distanceText, minutesText } from '../distance'
import {
  answered,
  createLabel,
  need,
  placeOf,
  regionOf,
  replied,
  standOn,
  textOf,
  toolsOf,
  type Provider,
} from '../provider'
import type { Done, Library, Marker, Plugin, Replies, Route, View } from './library'
import './gaode.css'

/**
 * A global that the library's script defines. It is read only inside functions, so this module can
 * be imported before the script has run.
 */
declare const AMap: Library

/** Loads a plugin of the library and waits for its reply. */
async function ask<Name extends Plugin>(name: Name, run: (done: Done<Name>) => void, info?: string) {
  // The plugin's class may not exist until `ready` is called, so `run` must create its object
  // inside the callback and not before `ask`.
  await new Promise<void>((ready) => AMap.plugin(`AMap.${name}`, ready))
  return replied<Replies[Name]>((done) =>
    run((status, reply) => done(status === 'complete' && (!info || reply.info === info) ? reply : undefined)),
  )
}

/**
 * A function and not a shared object, because the class comes with a plugin that `ask` loads
 * first.
 */
const createGeocoder = () => new AMap.Geocoder({ extensions: 'all' })

/**
 * Some routes list their parts as `steps`, others as `rides`. The paths of the parts are joined in
 * order; a route with neither gives an empty path.
 */
const pathOf = ({ steps, rides }: Route) => (steps ?? rides ?? []).flatMap(({ path = [] }) => path)

const createPolyline = (path: object[]) =>
  new AMap.Polyline({
    path,
    isOutline: true,
    outlineColor: '#FEE',
    borderWeight: 2,
    strokeWeight: 5,
    strokeColor: '#00C3FF',
    lineJoin: 'round',
  })

const provider: Provider<View, Marker> = {
  createMap(id) {
    // The built-in double-click zoom is off because the listener below zooms in itself; with both,
    // one double click would zoom twice.
    const map = new AMap.Map(id, { resizeEnable: true, touchZoomCenter: 1, doubleClickZoom: false })
    map.on('dblclick', () => map.zoomIn())
    return map
  },
  onDragEnd: (map, run) => map.on('dragend', run),
  zoomTo: (map, { lng, lat }, zoom) => map.setZoomAndCenter(zoom, [lng, lat]),
  showCity: (map, city, zoom) => map.setCity(city, zoom),
  moveTo: (map, { lng, lat }) => map.setCenter([lng, lat]),
  fit(map, { pins, margins: { top, bottom, left, right }, maxZoom }) {
    need(pins)
    // The margins go in the order top, bottom, left, right, which differs from the order in CSS.
    map.setFitView(pins!, true, [top, bottom, left, right], maxZoom)
  },
  clear: (map) => map.clearMap(),
  createPin({ lng, lat, icon: image, content, extData = null, zIndex }, map) {
    const size = new AMap.Size(38, 43)
    if (content) standOn(content, 20, 40)
    // The offset shifts the pin 20 pixels left and 40 up from its point. `standOn` gets the same
    // two numbers for custom content, so change them together.
    const marker = new AMap.Marker({
      position: new AMap.LngLat(lng, lat),
      offset: new AMap.Pixel(-20, -40),
      content,
      icon: image && new AMap.Icon({ image, size, imageSize: size }),
      zIndex,
      extData,
    })
    // Without a map the marker is created but not added to one.
    map?.add(marker)
    return marker
  },
  raise: (marker, zIndex) => marker.setzIndex(zIndex),
  onTap: (marker, run) => marker.on('click', run),
  addLabel(_map, text, { pin }) {
    need(pin)
    // The label is passed as markup, so listeners attached to the element would be lost.
    pin!.setLabel({ offset: new AMap.Pixel(0, -1), content: createLabel(text).outerHTML, direction: 'top' })
  },
  async locate() {
    const geolocation = () => new AMap.Geolocation({ timeout: 5000, zoomToAccuracy: true })
    const reply = await ask('Geolocation', (done) => geolocation().getCurrentPosition(done), 'SUCCESS')
    const { lng, lat } = reply.position ?? {}
    return { longitude: lng, latitude: lat, ...regionOf(reply.addressComponent) }
  },
  // `query` keeps whatever is left besides keyword and region; the region returned is read from
  // it, not from the reply.
  async autocomplete({ keyword, region, ...query }) {
    const search = (done: Done<'Autocomplete'>) =>
      new AMap.Autocomplete({ city: region }).search(keyword, done)
    const { tips = [] } = await ask('Autocomplete', search, 'OK')
    // Tips without a position, where `location` is missing or an empty string, are dropped.
    const pois = tips.flatMap((tip) => (tip.location ? [placeOf(tip, tip.location)] : []))
    return { pois, ...regionOf(query) }
  },
  // Unlike `autocomplete`, this keeps places without a position and gives them `undefined` instead
  // of an empty string.
  async searchNearby({ lng, lat }) {
    const { regeocode = {} } = await ask(
      'Geocoder',
      (done) => createGeocoder().getAddress([lng, lat], done),
      'OK',
    )
    const { pois = [], addressComponent, formattedAddress } = regeocode
    return {
      pois: pois.map((poi) => placeOf(poi, poi.location || undefined)),
      ...regionOf(addressComponent),
      address: textOf(formattedAddress),
    }
  },
  async find({ keyword }) {
    const { geocodes } = await ask('Geocoder', (done) => createGeocoder().getLocation(keyword, done), 'OK')
    // Takes the first match; without any, the result is `undefined`.
    return geocodes?.[0]?.location
  },
  async draw(by, map, from, to) {
    // `by` is both the plugin's name and the name of its class, so one method serves walking and
    // riding.
    const { routes = [] } = await answered(
      ask(by, (done) => new AMap[by]().search([from.lng, from.lat], [to.lng, to.lat], done)),
    )
    // Without a route, the line has an empty path and both texts are empty, but the caller still
    // gets a `route` it can clear.
    const route = routes[0] ?? {}
    const line = createPolyline(pathOf(route))
    map.add(line)
    return {
      distance: distanceText(route.distance),
      time: minutesText(route.time),
      route: { clear: () => map.remove(line) },
    }
  },
}

export const createTools = () => toolsOf(provider)
