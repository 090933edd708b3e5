import type { MapPosition, MapSearchResult, MapTools, RouteOptions } from '@/types/map'
import { distanceText, metresBetween, minutesText } from '../distance'
import {
  createPlainLine,
  createPlainMap,
  createPlainMarker,
  type PlainMap,
  type PlainMarker,
} from './plainMap'

const defPoint = { longitude: 116.608683, latitude: 40.114381 }
const RIDING_SPEED = 4

const missing = (value: unknown) => value === undefined || value === null || value === ''

/** Arguments that an operation can't do without. */
function need(...values: unknown[]) {
  if (values.some(missing)) throw new Error('参数错误')
}

function pointOf({ lat, lng }: { lat?: number | string; lng?: number | string }) {
  need(lat, lng)
  return { lng: Number(lng), lat: Number(lat) }
}

type Answer = MapSearchResult & { longitude?: number; latitude?: number }

async function lookUp(query: Record<string, string | number | undefined>): Promise<Answer> {
  const given = Object.entries(query).filter(([, value]) => !missing(value))
  try {
    const reply = await fetch(`/demo/places/?${new URLSearchParams(given as [string, string][])}`)
    return reply.ok ? await reply.json() : {}
  } catch {
    return {}
  }
}

const searchNearby: MapTools['searchNearby'] = async ({ longitude, latitude }) => {
  need(longitude, latitude)
  return lookUp({ longitude, latitude })
}

function locate() {
  return new Promise<GeolocationCoordinates>((found, failed) =>
    navigator.geolocation.getCurrentPosition(({ coords }) => found(coords), failed, { timeout: 5000 }),
  )
}

async function getCurrentPosition(): Promise<MapPosition> {
  try {
    const { longitude, latitude } = await locate()
    const { province, city } = await lookUp({ longitude, latitude })
    return { longitude, latitude, province, city }
  } catch {
    return { ...defPoint, isDefault: true }
  }
}

function drawPath({ map, origin, destination }: RouteOptions) {
  need(map, origin, destination)
  const metres = metresBetween(origin, destination)
  const route = createPlainLine(map as PlainMap, origin, destination)
  return { metres, distance: distanceText(metres), route }
}

/** The map that needs no provider: places come from the demo service. */
export function createTools(): MapTools {
  let shown: PlainMap | undefined

  const createMarker: MapTools['createMarker'] = ({ icon, content, extData, zIndex = 100, ...place }) =>
    createPlainMarker(pointOf(place), { icon, content, data: extData!, zIndex })

  const addMarker: MapTools['addMarker'] = ({ map, ...options }) => {
    need(map)
    const marker = createMarker(options)
    ;(map as PlainMap).add(marker as PlainMarker)
    return marker
  }

  return {
    async initMap({ id = 'allmap' } = {}) {
      const area = document.getElementById(id)
      need(area)
      const center = { lng: defPoint.longitude, lat: defPoint.latitude }
      shown = createPlainMap(area!, { center, zoom: 10 })
      return shown
    },
    setZoomAndCenter({ longitude, latitude, zoom = 17 }) {
      if (missing(longitude) || missing(latitude)) return
      shown?.show({ center: { lng: Number(longitude), lat: Number(latitude) }, zoom })
    },
    async setCity({ city, zoom = 17 }) {
      if (!city) return
      const { longitude: lng, latitude: lat } = await lookUp({ city })
      if (lng && lat) shown?.show({ center: { lng, lat }, zoom })
    },
    setCenter({ map, ...place }) {
      need(map)
      ;(map as PlainMap).show({ center: pointOf(place) })
    },
    listenDragend: (run) => shown?.onDragEnd(run),
    getPoint: pointOf,
    createMarker,
    addMarker,
    addLabel({ map, marker, text, ...place }) {
      need(map, text)
      const target =
        (marker as PlainMarker) ?? addMarker({ map, content: document.createElement('i'), ...pointOf(place) })
      target.setLabel(text)
    },
    setViewport({
      map,
      overlays = [],
      points = [],
      marginTop = 20,
      marginLeft = 20,
      marginRight = 20,
      marginBottom = 20,
      maxZoom = 16,
    }) {
      need(map)
      const held = overlays.length ? overlays.map((marker) => (marker as PlainMarker).point) : points
      const margins = { top: marginTop, left: marginLeft, right: marginRight, bottom: marginBottom }
      ;(map as PlainMap).fit(held, margins, maxZoom)
    },
    clearOverlays({ map }) {
      need(map)
      ;(map as PlainMap).clear()
    },
    getCurrentPosition,
    async autocomplete({ keyword, city, province }) {
      need(keyword)
      return lookUp({ keyword, city, province })
    },
    searchNearby,
    async searchByKeyword({ keyword, longitude, latitude, city }) {
      if (longitude && latitude) return searchNearby({ longitude, latitude })
      need(keyword)
      const { pois: [first] = [] } = await lookUp({ keyword, city })
      return first ? searchNearby(first) : {}
    },
    geocoderByLocation: async ({ lat, lng }) => searchNearby({ longitude: lng, latitude: lat }),
    async drawWalkingPath(options) {
      const { distance, route } = drawPath(options)
      return { distance, route }
    },
    async drawRidingPath(options) {
      const { metres, distance, route } = drawPath(options)
      return { distance, time: minutesText(metres / RIDING_SPEED), route }
    },
    walkingClear: ({ walking }) => walking?.clear(),
    ridingClear: ({ riding }) => riding?.clear(),
  }
}
