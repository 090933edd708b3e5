import type { MapPoint } from '@/types/map'

const radians = (degrees: number) => (degrees * Math.PI) / 180

/** Distance between two points in metres, in a straight line. */
export function metresBetween(from: MapPoint, to: MapPoint) {
  const north = radians(to.lat - from.lat)
  const east = radians(to.lng - from.lng) * Math.cos(radians((from.lat + to.lat) / 2))
  return Math.hypot(north, east) * 6_371_000
}

/** The length of a route; kilometres are rounded up to one decimal place. */
export function distanceText(metres?: number) {
  if (!metres) return ''
  return metres < 1000 ? `${Math.round(metres)}米` : `${Math.ceil(metres / 100) / 10} 公里`
}

/** The duration of a route in whole minutes. */
export const minutesText = (seconds?: number) => (seconds ? String(Math.round(seconds / 60)) : '')
