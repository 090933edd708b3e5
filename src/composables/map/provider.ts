import { markRaw } from 'vue'
import type {
  MapMarker,
  MapPlace,
  MapPoint,
  MapPosition,
  MapRoute,
  MapSearchResult,
  MapTools,
  MapView,
  MarkerOptions,
  NearbyOptions,
  RouteOptions,
} from '@/types/map'
import { wait } from '@/utils/timing'

export interface Margins {
  top: number
  right: number
  bottom: number
  left: number
}

/** A marker object of the provider's library. */
interface Pin {
  show(): void
  hide(): void
}

type PinOptions = MapPoint & { zIndex: number } & Pick<MarkerOptions, 'icon' | 'content' | 'extData'>

interface Fit<P> {
  pins?: P[]
  points?: MapPoint[]
  margins: Margins
  maxZoom: number
  zoomFactor: number
}

interface Asked {
  keyword?: string
  city?: string
  province?: string
}

interface Query extends Asked {
  keyword: string
  /** The city, or else the province, or else the whole country ("全国"). */
  region: string
}

interface Drawn {
  distance: string
  time: string
  route: MapRoute
}

/**
 * The operations that differ between map providers. `toolsOf` checks their arguments and turns coordinates
 * into numbers. A look-up that fails may reject, or never answer at all.
 */
export interface Provider<View extends MapView, P extends Pin> {
  defPoint?: { longitude: number; latitude: number }
  margins?: Margins
  createMap(id: string): View
  onDragEnd(map: View, run: () => void): void
  zoomTo(map: View, point: MapPoint, zoom: number): void
  showCity(map: View, city: string, zoom: number): unknown
  moveTo(map: View, point: MapPoint): void
  fit(map: View, held: Fit<P>): void
  clear(map: View): void
  /** Without `map` the marker is created, but not put on a map. */
  createPin(options: PinOptions, map?: View): P
  raise(pin: P, zIndex: number): void
  onTap(pin: P, run: () => void): void
  addLabel(map: View, text: string, at: { pin?: P; point: () => MapPoint }): void
  locate(): Promise<Partial<MapPosition>>
  autocomplete(query: Query, map?: View): Promise<MapSearchResult>
  searchNearby(point: MapPoint, options: NearbyOptions, map?: View): Promise<MapSearchResult>
  /** The position of the best match for a keyword. Without `find`, `autocomplete` searches for keywords. */
  find?(query: Query): Promise<MapPoint | undefined>
  draw?(by: 'Walking' | 'Riding', map: View, from: MapPoint, to: MapPoint): Promise<Drawn>
}

/**
 * Where the map opens if the phone's position is unknown: one place in two coordinate systems, GCJ-02 and that of the
 * platform "baidu".
 */
export const gcj02Point = { longitude: 116.608683, latitude: 40.114381 }
export const baiduPoint = { longitude: 116.615159, latitude: 40.120991 }

/** Throws "参数错误" if a required argument is missing. */
export function need(...values: unknown[]) {
  if (values.some((value) => value === undefined || value === null || value === ''))
    throw new Error('参数错误')
}

function pointOf({ lat, lng }: { lat?: number | string; lng?: number | string }): MapPoint {
  need(lat, lng)
  return { lng: Number(lng), lat: Number(lat) }
}

/** Milliseconds to wait for a reply: some providers never answer if the user doesn't allow the position. */
const PATIENCE = 8000

/** The reply of a look-up, or an empty record if it fails or takes too long. */
export async function answered<T extends object>(asked: Promise<T | undefined>): Promise<Partial<T>> {
  try {
    return (await Promise.race([asked, wait(PATIENCE)])) ?? {}
  } catch {
    return {}
  }
}

/** Makes a promise of a library's callback. It rejects if the callback gets no reply. */
export const replied = <Reply>(ask: (done: (reply?: Reply | null) => void) => void) =>
  new Promise<Reply>((found, failed) =>
    ask((reply) => (reply ? found(reply) : failed(new Error('The map provider found nothing')))),
  )

/** The first value that is a text and not empty: for a missing text, providers send an empty list. */
export const textOf = (...values: unknown[]) =>
  (values.find((value) => value && typeof value === 'string') ?? '') as string

/** Some cities, such as 上海市, are also provinces. If `city` is missing, the province is the city. */
export const regionOf = ({ province, city }: { province?: unknown; city?: unknown } = {}) => ({
  province: textOf(province),
  city: textOf(city, province),
})

/** Turns a provider's record of a place into the form that the client uses. */
export const placeOf = (
  { name = '', address, ...record }: { name?: string; address?: unknown },
  { lng = 0, lat = 0 }: Partial<MapPoint> = {},
): MapPlace => ({
  ...record,
  name,
  address: typeof address === 'string' ? address : name,
  longitude: lng,
  latitude: lat,
})

/**
 * Centres content of any size above its point. The library places the content's upper left corner so that the
 * point is `right` pixels to the right of it and `below` pixels below it.
 */
export function standOn(content: HTMLElement, right: number, below: number) {
  content.style.width = 'max-content'
  content.style.transform = `translate(calc(${right}px - 50%), calc(${below}px - 100%))`
}

/** Style of the framed text above a marker. */
export const labelStyle = {
  padding: '5px 10px',
  border: '1px solid #ff7326',
  borderRadius: '5px',
  background: 'var(--qvr-surface)',
  fontSize: 'var(--qvr-fs-md)',
  lineHeight: '1.25',
  whiteSpace: 'nowrap',
}

export function createLabel(text: string) {
  const label = document.createElement('div')
  Object.assign(label.style, labelStyle)
  label.textContent = text
  return label
}

interface Marker<P> extends MapMarker {
  pin: P
}

/** Makes the map operations of a platform, for one screen. */
export function toolsOf<View extends MapView, P extends Pin>(provider: Provider<View, P>): MapTools {
  const { defPoint = gcj02Point, margins = { top: 20, right: 20, bottom: 20, left: 20 } } = provider
  let shown: View | undefined

  const pinOf = (marker: MapMarker) => (marker as Marker<P>).pin

  function createMarker<Data>(
    { icon, content, extData, zIndex = 100, ...place }: MarkerOptions<Data>,
    map?: MapView,
  ) {
    const pin = provider.createPin({ ...pointOf(place), icon, content, extData, zIndex }, map as View)
    const marker: Marker<P> = {
      pin,
      data: extData,
      onTap: (run) => provider.onTap(pin, run),
      get zIndex() {
        return zIndex
      },
      set zIndex(value) {
        zIndex = value
        provider.raise(pin, value)
      },
      show: () => pin.show(),
      hide: () => pin.hide(),
    }
    // Providers recognise their own objects, but not the proxies that Vue would make of them.
    return markRaw(marker) as unknown as MapMarker<Data>
  }

  function queryOf({ keyword = '', city, province }: Asked): Query {
    need(keyword)
    return { keyword, city, province, region: textOf(city, province, '全国') }
  }

  const autocomplete = async (query: Asked) => answered(provider.autocomplete(queryOf(query), shown))

  const searchNearby: MapTools['searchNearby'] = async ({ longitude, latitude, ...options }) =>
    answered(provider.searchNearby(pointOf({ lng: longitude, lat: latitude }), options, shown))

  async function draw(by: 'Walking' | 'Riding', { map, origin, destination }: RouteOptions) {
    need(map, origin, destination)
    return provider.draw!(by, map as View, pointOf(origin), pointOf(destination))
  }
  const routes: Partial<MapTools> = {
    drawWalkingPath: (options) => draw('Walking', options),
    drawRidingPath: (options) => draw('Riding', options),
    walkingClear: ({ walking }) => walking?.clear(),
    ridingClear: ({ riding }) => riding?.clear(),
  }

  return {
    async initMap({ id = 'allmap' } = {}) {
      shown = markRaw(provider.createMap(id))
      return shown
    },
    setZoomAndCenter({ longitude, latitude, zoom = 17 }) {
      const point = { lng: Number(longitude), lat: Number(latitude) }
      // A place whose position is unknown is stored with coordinates of 0.
      if (shown && point.lng && point.lat) provider.zoomTo(shown, point, zoom)
    },
    async setCity({ city, zoom = 17 }) {
      if (shown && city) await provider.showCity(shown, city, zoom)
    },
    setCenter({ map, ...place }) {
      need(map)
      provider.moveTo(map as View, pointOf(place))
    },
    listenDragend: (run) => shown && provider.onDragEnd(shown, () => run()),
    getPoint: pointOf,
    createMarker: (options) => createMarker(options),
    addMarker({ map, ...options }) {
      need(map)
      return createMarker(options, map)
    },
    addLabel({ map, marker, text, ...place }) {
      need(map, text)
      provider.addLabel(map as View, text, { pin: marker && pinOf(marker), point: () => pointOf(place) })
    },
    setViewport({ map, overlays, points, maxZoom = 16, zoomFactor = 0, ...wanted }) {
      need(map)
      const {
        marginTop: top = margins.top,
        marginRight: right = margins.right,
        marginBottom: bottom = margins.bottom,
        marginLeft: left = margins.left,
      } = wanted
      const held = { pins: overlays?.map(pinOf), points, margins: { top, right, bottom, left } }
      provider.fit(map as View, { ...held, maxZoom, zoomFactor })
    },
    clearOverlays({ map }) {
      need(map)
      provider.clear(map as View)
    },
    async getCurrentPosition() {
      const { longitude, latitude, ...region } = await answered(provider.locate())
      return longitude && latitude
        ? { longitude, latitude, ...region }
        : { ...defPoint, ...region, isDefault: true }
    },
    autocomplete,
    searchNearby,
    async searchByKeyword({ longitude, latitude, ...query }) {
      if (!provider.find) return autocomplete(query)
      if (longitude && latitude) return searchNearby({ longitude, latitude })
      const { lng, lat } = await answered(provider.find(queryOf(query)))
      return lng && lat ? searchNearby({ longitude: lng, latitude: lat }) : {}
    },
    geocoderByLocation: async ({ lat, lng }) => searchNearby({ longitude: lng, latitude: lat }),
    ...(provider.draw && routes),
  }
}
