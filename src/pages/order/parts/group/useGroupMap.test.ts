/*
 * Runs `useGroupMap` against a fake map library, once for each platform in `platforms`. On Baidu
 * the fake draws the overlays into the document, so real elements are touched and measured.
 * Elsewhere the test reads the recorded calls and runs the tap handler itself. One pass goes from
 * showing the shop to unmounting, and its steps build on each other: `show` must finish before
 * `draw`, which uses the opened map.
 */
import { createApp } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeLibrary, platforms } from '@/composables/map/fakeLibrary'
import type { MapOrder } from '@/types/group'
import { useGroupMap } from './useGroupMap'

beforeEach(() => void setActivePinia(createPinia()))
afterEach(() => {
  document.body.replaceChildren()
  vi.unstubAllGlobals()
})

/**
 * Both pairs of fields hold the same numbers, so the expected positions don't depend on which pair
 * is read.
 */
const at = (lng: number) => ({ longitude: lng, latitude: 30, gcj02_longitude: lng, gcj02_latitude: 30 })
/**
 * The markup in `abbr` must come out as text, and the numeric `sn` must still be found by the
 * string "12".
 */
const orders = [
  { id: 'e1', sn: 12, is_subscribe: 1, order_tags: [{ abbr: '<i>急' }], ...at(120.1) },
  { id: '2', sn: 13, ...at(120.2) },
] as unknown as MapOrder[]

interface Overlay {
  initialize?(map: object): void
  draw?(): void
}

/**
 * A plain `Event` has no `changedTouches`, so they are added before it is dispatched.
 */
function touch(target: Element, type: string, clientX: number) {
  const event = new Event(type, { bubbles: true, cancelable: true })
  target.dispatchEvent(Object.assign(event, { changedTouches: [{ clientX, clientY: 0, target }] }))
}

function open(onTap: (order: MapOrder) => void) {
  let map!: ReturnType<typeof useGroupMap>
  const app = createApp({
    setup() {
      map = useGroupMap('map', onTap)
      return () => null
    },
  })
  app.mount(document.createElement('div'))
  return { map, app }
}

test.each(Object.keys(platforms) as (keyof typeof platforms)[])(
  'orders on a map of %s are tapped, lowered and taken away',
  async (platform) => {
    const isBaidu = platform === 'baidu'
    const taps: (() => void)[] = []
    const pane = {
      getPanes: () => ({ labelPane: document.body }),
      // Longitude 120.1 becomes x 1201, which makes the expected `left` easy to recognise.
      pointToOverlayPixel: ({ lng }: { lng: number }) => ({ x: lng * 10, y: 80 }),
    }
    const { calls } = fakeLibrary(platform, {
      'Marker.on': (_event: string, run: () => void) => taps.push(run),
      'Map.addOverlay': (overlay: Overlay) => {
        overlay.initialize?.(pane)
        overlay.draw?.()
      },
    })
    const onTap = vi.fn()
    const { map, app } = open(onTap)
    await map.show(at(120))
    map.draw(orders)

    const marks = [...document.querySelectorAll<HTMLElement>('.order-mark')]
    if (isBaidu) {
      const [label] = marks
      expect(label!.innerHTML).toBe('<span>#12<small>&lt;i&gt;急</small></span>')
      expect(marks.map(({ style }) => [style.left, style.top, style.zIndex])).toEqual([
        ['1201px', '50px', '100000000'],
        ['1202px', '50px', '99999999'],
      ])
      // Dragging the map with a finger is no tap.
      for (const end of [100, 2]) {
        touch(label!, 'touchstart', 0)
        touch(label!, 'touchend', end)
      }
    } else {
      expect(calls.join()).toContain('<span>#12<small>&lt;i&gt;急</small></span>')
      taps[0]!()
    }
    expect(onTap.mock.calls).toEqual([[orders[0]]])

    // With two marks the first drops from 100000000 to 99999998, just below the second at
    // 99999999.
    map.lower(orders[0]!)
    if (isBaidu) expect(marks[0]!.style.zIndex).toBe('99999998')
    else expect(calls).toContain('Marker.setzIndex 99999998')

    // Centring comes before hiding because the checks below read the last two recorded calls in
    // that order.
    map.center(orders[1]!)
    map.hide([orders[0]!])
    expect(map.find('12')).toBeUndefined()
    expect(calls.at(-1)).toMatch(isBaidu ? 'Overlay.hide' : 'Marker.hide')
    expect(calls.at(-2)).toMatch(/setCenter .*120.2/)
    app.unmount()
    await vi.waitFor(() => expect(calls).toContain('Map.destroy'))
  },
)
