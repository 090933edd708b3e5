/*
 * Types the AMap library's classes, the overlays and the replies of its plugins, without any code
 * that runs. `Replies` is the centre: its keys are the plugin names, and `Done` and `RoutePlugin`
 * derive their types from it, so a callback is tied to the reply of its own plugin.
 */
import type { MapPoint, MapView } from '@/types/map'

/** Longitude and latitude. */
export type Pair = [number, number]

export interface View extends MapView {
  on(event: string, run: () => void): void
  zoomIn(): void
  /**
   * Takes the zoom before the centre, while `setCity` takes it last.
   */
  setZoomAndCenter(zoom: number, center: Pair): void
  setCity(city: string, zoom: number): void
  setCenter(center: Pair): void
  setFitView(overlays: object[], immediately: boolean, margins: number[], maxZoom: number): void
  add(overlay: object): void
  remove(overlay: object): void
  clearMap(): void
}

export interface Marker {
  on(event: string, run: () => void): void
  setLabel(label: object): void
  /**
   * The small `z` is the library's own spelling.
   */
  setzIndex(zIndex: number): void
  show(): void
  hide(): void
}

export interface Poi {
  name?: string
  /**
   * Not always a string, hence `unknown`: the value has to be checked before it is shown as text.
   * The same holds for `province` and `city`.
   */
  address?: unknown
  /**
   * An empty string stands for a place without a position, so test for a truthy value and not just
   * for `undefined`.
   */
  location?: MapPoint | ''
}

interface Region {
  province?: unknown
  city?: unknown
}

interface Step {
  path?: MapPoint[]
}

export interface Route {
  /** Length of the route in metres. */
  distance?: number
  /** Duration in seconds. */
  time?: number
  /**
   * A route carries its parts in `steps` or in `rides`; readers must handle both.
   */
  steps?: Step[]
  rides?: Step[]
}

/**
 * A new plugin needs an entry here first, since `Plugin` is made from these keys.
 */
export interface Replies {
  Autocomplete: { tips?: Poi[] }
  Geocoder: {
    geocodes?: { location?: MapPoint }[]
    regeocode?: { pois?: Poi[]; addressComponent?: Region; formattedAddress?: string }
  }
  Geolocation: { position?: MapPoint; addressComponent?: Region }
  Walking: { routes?: Route[] }
  Riding: { routes?: Route[] }
}

export type Plugin = keyof Replies

/**
 * `reply` can be used as the typed reply only after `status` has been checked.
 */
export type Done<Name extends Plugin> = (status: string, reply: Replies[Name] & { info?: string }) => void

type Class<Made, Arguments extends unknown[]> = new (...values: Arguments) => Made
type RoutePlugin<Name extends Plugin> = Class<{ search(from: Pair, to: Pair, done: Done<Name>): void }, []>

export interface Library {
  plugin(name: string, ready: () => void): void
  Map: Class<View, [id: string, options: object]>
  LngLat: Class<MapPoint, Pair>
  /**
   * Here and in `Size`, the pair holds pixels, not longitude and latitude.
   */
  Pixel: Class<object, Pair>
  Size: Class<object, Pair>
  Icon: Class<object, [options: object]>
  Marker: Class<Marker, [options: object]>
  Polyline: Class<object, [options: object]>
  Autocomplete: Class<{ search(keyword: string, done: Done<'Autocomplete'>): void }, [{ city: string }]>
  Geocoder: Class<
    {
      getLocation(keyword: string, done: Done<'Geocoder'>): void
      getAddress(point: Pair, done: Done<'Geocoder'>): void
    },
    [options: object]
  >
  Geolocation: Class<{ getCurrentPosition(done: Done<'Geolocation'>): void }, [options: object]>
  Walking: RoutePlugin<'Walking'>
  Riding: RoutePlugin<'Riding'>
}
