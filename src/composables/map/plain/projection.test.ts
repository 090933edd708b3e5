/*
 * Checks the map arithmetic without a browser: projecting there and back, dragging with zoom, and
 * fitting points into an area. Results are mostly read through `place`, as pixels in the 390 by
 * 320 area.
 */
import { describe, expect, test } from 'vitest'
import { fit, move, place, project, unproject, type View } from './projection'

const hangzhou = { lng: 120.1551, lat: 30.2741 }
const shop = { lng: 120.1352, lat: 30.2768 }
const customer = { lng: 120.1622, lat: 30.2719 }
const area = { width: 390, height: 320 }
const none = { top: 0, right: 0, bottom: 0, left: 0 }

test('a point is found again on the flat world', () => {
  // At zoom 3 the world is 256 * 8 = 2048 pixels wide, so its middle is at 1024.
  expect(project({ lng: 0, lat: 0 }, 3)).toEqual({ x: 1024, y: 1024 })
  const back = unproject(project(hangzhou, 17), 17)
  expect(back.lng).toBeCloseTo(hangzhou.lng, 9)
  expect(back.lat).toBeCloseTo(hangzhou.lat, 9)
})

test('the map moves with the finger, and zooms around it', () => {
  const view: View = { center: hangzhou, zoom: 12 }
  const held = { x: 100, y: 80 }
  // The point under the finger: (100, 80) lies 95 left of and 80 above the area's middle (195,
  // 160).
  const point = unproject({ ...project(hangzhou, 12), ...sum(project(hangzhou, 12), { x: -95, y: -80 }) }, 12)
  const target = { x: 140, y: 60 }
  const moved = move(view, area, held, target, 1)
  expect(moved.zoom).toBe(13)
  expect(place(point, moved, area).x).toBeCloseTo(target.x)
  expect(place(point, moved, area).y).toBeCloseTo(target.y)
  // 12 + 20 is cut to the highest zoom, 19.
  expect(move(view, area, held, held, 20).zoom).toBe(19)
})

const sum = (a: { x: number; y: number }, b: { x: number; y: number }) => ({ x: a.x + b.x, y: a.y + b.y })

describe('the view that holds some points', () => {
  test.each([
    ['without margins', none, [0, 390]],
    ['within margins', { top: 70, right: 100, bottom: 20, left: 40 }, [40, 290]],
    ['with margins wider than the area', { top: 70, right: 300, bottom: 20, left: 100 }, [0, 390]],
  ])('%s', (_name, margins, [left, right]) => {
    // The points lie further apart in width than in height, so the width decides and they touch
    // both side limits.
    const view = fit([shop, customer], area, margins, 19)
    expect(place(shop, view, area).x).toBeCloseTo(left!)
    expect(place(customer, view, area).x).toBeCloseTo(right!)
  })

  test('comes no closer than asked for', () => {
    // A single point has no extent and would allow endless zoom; `maxZoom` sets the limit.
    const view = fit([shop], area, none, 16)
    expect(view.zoom).toBe(16)
    expect(place(shop, view, area).x).toBeCloseTo(195)
  })
})
