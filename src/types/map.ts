/** Keys for the script of a map provider. */
export interface MapKeys {
  js_key?: string
  /** Only for gaode. */
  js_secret?: string
}

export interface MapPoint {
  lng: number
  lat: number
}

/** A place found by a look-up, together with all other fields that the provider sends. */
export interface MapPlace {
  name: string
  address: string
  longitude: number
  latitude: number
  province?: string
  city?: string
  [field: string]: unknown
}

/** Empty if the look-up has failed. */
export interface MapSearchResult {
  pois?: MapPlace[]
  province?: string
  city?: string
  /** Address of the point that was looked up. */
  address?: string
}

export interface MapPosition {
  longitude: number
  latitude: number
  province?: string
  city?: string
  /**
   * True: the phone's position is unknown. This is then the map's usual starting point, and must not
   * be reported as a position.
   */
  isDefault?: boolean
}

/** A map on screen. */
export interface MapView {
  getCenter(): MapPoint
  destroy(): void
}

export interface MapMarker<Data = unknown> {
  /** The `extData` that was given when the marker was created. */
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
  /** Address of a picture, 38 × 43 px. Its lower tip stands on the point. */
  icon?: string
  /** Shown instead of the picture. */
  content?: HTMLElement
  extData?: Data
  zIndex?: number
}

export interface ViewportOptions {
  map: MapView
  /** The markers that must be in view. Give their `points` too: some platforms read only one of the two lists. */
  overlays?: MapMarker[]
  points?: MapPoint[]
  marginTop?: number
  marginLeft?: number
  marginRight?: number
  marginBottom?: number
  maxZoom?: number
  /** Only for baidu: how many levels to zoom in further than necessary. */
  zoomFactor?: number
}

/** Only baidu uses these options. Without a keyword it lists the nearest places. */
export interface NearbyOptions {
  keyword?: string
  /** Radius of the search in metres. */
  radius?: number
  pageSize?: number
}

export interface RouteOptions {
  map: MapView
  origin: MapPoint
  destination: MapPoint
}

/** A route drawn on the map. `walkingClear` and `ridingClear` remove it. */
export interface MapRoute {
  clear(): void
}

/**
 * The operations of every map platform. Those for the map take `lat` and `lng`, look-ups take `longitude` and
 * `latitude`. Most throw "参数错误" if an argument is missing. A look-up that fails gives an empty record.
 */
export interface MapTools {
  /** Draws a map in the element with this id. */
  initMap(options?: { id?: string }): Promise<MapView>
  setZoomAndCenter(options: Partial<Coordinates> & { zoom?: number }): void
  setCity(options: { city?: string; zoom?: number }): Promise<void>
  setCenter(options: Place & { map: MapView }): void
  /** Calls `run` each time the user has dragged the map. */
  listenDragend(run: () => void): void
  getPoint(place: Place): MapPoint
  createMarker<Data>(options: MarkerOptions<Data>): MapMarker<Data>
  addMarker<Data>(options: MarkerOptions<Data> & { map: MapView }): MapMarker<Data>
  /** Shows a framed text above the marker, or without a marker above the point. */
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
  /** Missing on platforms that don't draw routes. */
  drawWalkingPath?(options: RouteOptions): Promise<{ distance: string; route: MapRoute }>
  drawRidingPath?(options: RouteOptions): Promise<{ distance: string; time: string; route: MapRoute }>
  walkingClear?(options: { walking?: MapRoute }): void
  ridingClear?(options: { riding?: MapRoute }): void
}
