/** What a provider's script asks for. */
export interface MapKeys {
  js_key?: string
  /** Of gaode alone. */
  js_secret?: string
}

export interface MapPoint {
  lng: number
  lat: number
}

/** A place that a look-up found. What else the provider tells of it passes through. */
export interface MapPlace {
  name: string
  address: string
  longitude: number
  latitude: number
  province?: string
  city?: string
  [field: string]: unknown
}

/** An empty record when the look-up failed. */
export interface MapSearchResult {
  pois?: MapPlace[]
  province?: string
  city?: string
  /** Of the point that was asked about. */
  address?: string
}

export interface MapPosition {
  longitude: number
  latitude: number
  province?: string
  city?: string
  /** Nobody knows where the phone is: this is the common starting point, and no position to report. */
  isDefault?: boolean
}

/** A map on screen. */
export interface MapView {
  getCenter(): MapPoint
  destroy(): void
}

export interface MapMarker<Data = unknown> {
  /** What its maker gave as `extData`. */
  readonly data: Data
  onTap(run: () => void): void
  zIndex: number
  show(): void
  hide(): void
}

interface Coordinates {
  longitude: number | string
  latitude: number | string
}

interface Place {
  lng: number | string
  lat: number | string
}

export interface MarkerOptions<Data = unknown> extends Place {
  /** Address of a picture, 38 × 43 px, whose lower tip stands on the point. */
  icon?: string
  /** Drawn in place of the picture. */
  content?: HTMLElement
  extData?: Data
  zIndex?: number
}

export interface ViewportOptions {
  map: MapView
  /** The view holds these, or without any the points. */
  overlays?: MapMarker[]
  points?: MapPoint[]
  marginTop?: number
  marginLeft?: number
  marginRight?: number
  marginBottom?: number
  maxZoom?: number
  /** Of baidu alone: how much closer than needed. */
  zoomFactor?: number
}

/** Of baidu alone, which else lists what lies nearest. */
export interface NearbyOptions {
  keyword?: string
  /** In metres. */
  radius?: number
  pageSize?: number
}

export interface RouteOptions {
  map: MapView
  origin: MapPoint
  destination: MapPoint
}

/** A line on the map; the clearing operations take it away. */
export interface MapRoute {
  clear(): void
}

/**
 * What each map platform can do. Operations on a map take `lat` and `lng`, look-ups `longitude` and `latitude`; one
 * that lacks an argument throws "参数错误". Look-ups always answer.
 */
export interface MapTools {
  /** Draws a map in the element with this id. */
  initMap(options?: { id?: string }): Promise<MapView>
  setZoomAndCenter(options: Partial<Coordinates> & { zoom?: number }): void
  setCity(options: { city?: string; zoom?: number }): Promise<void>
  setCenter(options: Place & { map: MapView }): void
  /** Runs each time that the user has dragged the map. */
  listenDragend(run: () => void): void
  getPoint(place: Place): MapPoint
  createMarker<Data>(options: MarkerOptions<Data>): MapMarker<Data>
  addMarker<Data>(options: MarkerOptions<Data> & { map: MapView }): MapMarker<Data>
  /** A framed text above the marker, or above the point. */
  addLabel(options: Partial<Place> & { map: MapView; marker?: MapMarker; text: string }): void
  setViewport(options: ViewportOptions): void
  clearOverlays(options: { map: MapView }): void
  getCurrentPosition(): Promise<MapPosition>
  autocomplete(query: { keyword: string; city?: string; province?: string }): Promise<MapSearchResult>
  searchNearby(place: Coordinates & NearbyOptions): Promise<MapSearchResult>
  searchByKeyword(
    query: Partial<Coordinates> & { keyword?: string; city?: string; province?: string },
  ): Promise<MapSearchResult>
  geocoderByLocation(place: Place): Promise<MapSearchResult>
  /** Not every platform draws routes. */
  drawWalkingPath?(options: RouteOptions): Promise<{ distance: string; route: MapRoute }>
  drawRidingPath?(options: RouteOptions): Promise<{ distance: string; time: string; route: MapRoute }>
  walkingClear?(options: { walking?: MapRoute }): void
  ridingClear?(options: { riding?: MapRoute }): void
}
