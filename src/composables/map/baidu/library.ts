/*
 * Types the classes of Baidu's map library and the objects they make; nothing here exists at run
 * time. `Library` ties each class name to its constructor's arguments. Searches return nothing and
 * deliver later: local and route searches through callbacks in the constructor's options, the
 * geocoder and geolocation through a `done` argument of the call itself.
 */
import type { MapPoint, MapView } from '@/types/map'

/**
 * Describes the constructor rather than the instance, so that `new` checks the arguments and
 * yields a `Made`.
 */
type Class<Made, Arguments extends unknown[]> = new (...values: Arguments) => Made

export interface View extends MapView {
  addEventListener(event: string, run: () => void): void
  disableDoubleClickZoom(isOff: boolean): void
  enableScrollWheelZoom(isOn: boolean): void
  zoomIn(): void
  /**
   * A string names a place, such as a city, so no coordinates are needed first.
   */
  centerAndZoom(center: MapPoint | string, zoom: number): void
  setCenter(center: MapPoint): void
  setViewport(points: MapPoint[], options: object): void
  addOverlay(overlay: object): void
  removeOverlay(overlay: object): void
  clearOverlays(): void
  getPanes(): { labelPane: HTMLElement }
  pointToOverlayPixel(point: MapPoint): { x: number; y: number }
}

interface Overlay {
  show(): void
  hide(): void
}

export interface Marker extends Overlay {
  addEventListener(event: 'click', run: () => void): void
  setZIndex(zIndex: number): void
}

export interface Poi {
  title?: string
  address?: string
  point?: MapPoint
}

interface Region {
  province?: string
  city?: string
}

export interface LocalResult extends Region {
  /**
   * The upper limit for `getPoi`: with 3 results, the valid indexes are 0 to 2.
   */
  getCurrentNumPois(): number
  getPoi(index: number): Poi
}

/**
 * Neither method returns results; they arrive in the `onSearchComplete` that was given to the
 * constructor.
 */
export interface LocalSearch {
  search(keyword: string): void
  searchNearby(keyword: string, center: MapPoint, radius: number): void
}

/** Called without a reply if nothing was found. */
type Done<Reply> = (reply?: Reply | null) => void

export interface LocalSearchOptions {
  pageCapacity: number
  forceLocal?: boolean
  onSearchComplete: Done<LocalResult>
}

export interface Surroundings {
  surroundingPois?: Poi[]
  addressComponents?: Region
}

/**
 * Spells out `longitude` and `latitude`, unlike `MapPoint` with its `lng` and `lat`, so a position
 * must be converted before it can serve as a point.
 */
export interface Position {
  longitude?: number
  latitude?: number
  address?: Region
}

export interface Polyline {
  setStrokeColor(color: string): void
}

export interface Plan {
  getDistance(): string
  /** In seconds if `isText` is false. */
  getDuration(isText: boolean): number
}

/**
 * The lines, the markers and the plan arrive in three separate callbacks, so code that needs more
 * than one of them has to collect them.
 */
interface RouteOptions {
  renderOptions: { map: View; autoViewport: boolean }
  onPolylinesSet: (routes: { getPolyline(): Polyline }[]) => void
  onMarkersSet: (places: { marker: object }[]) => void
  onSearchComplete: (result: { getPlan(index: number): Plan }) => void
}

type RouteSearch = Class<
  { search(from: MapPoint, to: MapPoint): void; getStatus(): number },
  [map: View, options: RouteOptions]
>

export interface Library {
  Map: Class<View, [id: string]>
  Point: Class<MapPoint, [lng: number, lat: number]>
  Size: Class<object, [width: number, height: number]>
  Icon: Class<object, [image: string, size: object, options: object]>
  Marker: Class<Marker, [point: MapPoint, options: object]>
  Label: Class<{ setStyle(style: object): void }, [markup: string, options: object]>
  /** The base class of overlays that the client draws itself. */
  Overlay: Class<Overlay, []>
  /**
   * `over` is either a map or the name of a region to search in.
   */
  LocalSearch: Class<LocalSearch, [over: View | string, options: LocalSearchOptions]>
  Geocoder: Class<{ getLocation(point: MapPoint, done: Done<Surroundings>, options: object): void }, []>
  Geolocation: Class<
    { enableSDKLocation(): void; getCurrentPosition(done: Done<Position>, options: object): void },
    []
  >
  WalkingRoute: RouteSearch
  RidingRoute: RouteSearch
}
