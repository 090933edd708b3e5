import type { MapPoint } from '@/types/map'

const radians = (degrees: number) => (degrees * Math.PI) / 180

/** Metres between two points, as the crow flies. */
export function metresBetween(from: MapPoint, to: MapPoint) {
  const north = radians(to.lat - from.lat)
  const east = radians(to.lng - from.lng) * Math.cos(radians((from.lat + to.lat) / 2))
  return Math.hypot(north, east) * 6_371_000
}

/** The length of a route, in kilometres taken up to the next tenth. */
export function distanceText(metres?: number) {
  if (!metres) return ''
  return metres < 1000 ? `${Math.round(metres)}米` : `${Math.ceil(metres / 100) / 10} 公里`
}

/** The length of a ride, in whole minutes. */
export const minutesText = (seconds?: number) => (seconds ? String(Math.round(seconds / 60)) : '')
