/*
 * Checks which places are offered around the map's marker when drags, searches, city changes and
 * late answers overlap. `openMap` mounts `useNearby` in an empty component with fake map tools,
 * and each look-up waits in `asked` until the test answers it. The index in `asked` is the order
 * of asking, so a test can answer a later look-up before an earlier one. Fake timers make the
 * waits immediate.
 */
import { createApp, nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import type { MapPlace, MapSearchResult, MapTools } from '@/types/map'
import type { StartPlace } from './useMapAddress'
import { useNearby } from './useNearby'

const loadMapJs = vi.fn()
// Vitest moves this call above the imports. That works because `loadMapJs` is read only when
// `useMap` is called, after the constant has been set.
vi.mock('@/composables/map/useMap', () => ({ useMap: () => ({ loadMapJs }) }))

const place = (name: string, longitude = 120, latitude = 30): MapPlace => ({
  name,
  address: `${name}路1号`,
  longitude,
  latitude,
})
const hangzhou = { province: '浙江省', city: '杭州市' }
const settle = async () => void (await vi.advanceTimersByTimeAsync(0))

/** Opens a map. The test answers its look-ups through `asked`, in any order. */
async function openMap(start: StartPlace = { longitude: 120, latitude: 30 }) {
  const asked: ((answer: object) => Promise<void>)[] = []
  // One function serves the current position, the nearby search and the keyword search, so all
  // three share one numbering.
  const ask = () =>
    new Promise<MapSearchResult>((resolve) => {
      asked.push((answer) => {
        resolve(answer)
        return settle()
      })
    })
  let drag = () => {}
  const shown = vi.fn()
  const tools = {
    initMap: async () => ({ getCenter: () => ({ lng: 121, lat: 31 }), destroy() {} }),
    // Keeps the handler, so that calling `drag` later acts as the end of a drag.
    listenDragend: (run: () => void) => (drag = run),
    setZoomAndCenter: shown,
    setCity: async () => {},
    getCurrentPosition: ask as MapTools['getCurrentPosition'] & typeof ask,
    searchNearby: ask,
    searchByKeyword: ask,
  }
  loadMapJs.mockResolvedValue(tools)
  let near!: ReturnType<typeof useNearby>
  // `setup` hands `near` out to the test and returns a render function that draws nothing.
  const app = createApp({ setup: () => ((near = useNearby('map', start)), () => null) })
  app.mount(document.createElement('div'))
  await settle()
  const names = () => near.nearPois.value.map(({ name }) => name)
  const dragTo = async () => {
    drag()
    await vi.advanceTimersByTimeAsync(500)
  }
  return { near, asked, shown, names, dragTo, app }
}

beforeEach(() => void vi.useFakeTimers())

test('a later drag is not undone by what was asked before', async () => {
  // With latitude 0 as the start, the first look-up is answered further down with a position
  // instead of a list of places.
  const { near, asked, shown, names, dragTo } = await openMap({ longitude: 120, latitude: 0 })
  await dragTo()
  await asked[1]!({ pois: [place('湖滨')], ...hangzhou })
  expect([near.state.value, names()]).toEqual(['shown', ['湖滨']])
  await asked[0]!({ longitude: 116, latitude: 40, city: '北京市' })
  // The late position must not move the map, change the city or start a third look-up.
  expect([shown.mock.calls, near.innerCity.value, asked.length]).toEqual([[], '杭州市', 2])

  await dragTo()
  expect(near.state.value, 'the list is not that of the marker any more').toBe('asked')
  await dragTo()
  // The newest look-up is answered first; the older answer that follows must not replace its list.
  await asked[3]!({ pois: [place('城站')], ...hangzhou })
  await asked[2]!({ pois: [place('武林')], ...hangzhou })
  expect(names()).toEqual(['城站'])
})

// At this latitude 0.001 degrees of longitude are about 100 m and count as the same place, while
// 0.01 degrees, about 1 km, are another branch. The searched place then stands before it as a row
// of its own.
test.each([
  ['stands first already', [place('星光', 120.001), place('湖滨')], ['星光', '湖滨']],
  ['has another branch nearby', [place('星光', 120.01), place('湖滨')], ['星光', '星光', '湖滨']],
  ['is listed further down', [place('湖滨'), place('星光')], ['星光', '湖滨']],
  ['is all there is', undefined, ['星光']],
])('a place that was searched is the current one (it %s)', async (_how, pois, list) => {
  const { near, asked, names } = await openMap()
  await asked[0]!({ pois: [], ...hangzhou })
  // Not awaited, because the look-up that it starts is answered only by the next line.
  void near.moveTo(place('星光'))
  await asked[1]!({ pois })
  expect(names()).toEqual(list)
  const [{ longitude, ...current }] = near.nearPois.value as [MapPlace]
  // Neither the searched place nor the second answer names a city, so province and city must come
  // from the first answer.
  expect(current).toMatchObject({ name: '星光', ...hangzhou })
  expect(Math.abs(longitude - 120)).toBeLessThan(0.002)
})

test('a place without coordinates is shown where one of its name is found', async () => {
  const { near, asked, shown, names } = await openMap()
  // Zero coordinates give the map nowhere to go, so the position comes from the result with the
  // same name.
  void near.moveTo(place('星光', 0, 0))
  await asked[1]!({ pois: [place('星光', 121, 31), place('湖滨')], ...hangzhou })
  expect(names()).toEqual(['星光', '湖滨'])
  expect(shown).toHaveBeenLastCalledWith({ longitude: 121, latitude: 31 })
})

test('of the former city no place can be chosen', async () => {
  const { near, asked, names, dragTo } = await openMap()
  await asked[0]!({ pois: [place('湖滨')], ...hangzhou })
  await dragTo()
  void near.moveToCity('成都市')
  // This look-up was started by the drag before the city changed. Its answer must bring back
  // neither its places nor the old city.
  await asked[1]!({ pois: [place('武林')], ...hangzhou })
  expect([names(), near.innerCity.value, near.state.value]).toEqual([[], '成都市', 'left'])
})

test('without a map, and after a failed look-up, there is a way on', async () => {
  const { near, asked, names } = await openMap()
  // An answer without a list of places counts as failed, and `retry` asks anew.
  await asked[0]!({})
  expect(near.state.value).toBe('failed')
  void near.retry()
  await asked[1]!({ pois: [place('湖滨')], ...hangzhou })
  expect([near.state.value, names()]).toEqual(['shown', ['湖滨']])

  loadMapJs.mockRejectedValueOnce(new Error('no line'))
  let other!: ReturnType<typeof useNearby>
  createApp({ setup: () => ((other = useNearby('map', {})), () => null) }).mount(
    document.createElement('div'),
  )
  await settle()
  expect(other.state.value).toBe('failed')
  // Can be awaited here: with no map loaded, there is no look-up for the test to answer. The
  // searched place alone makes up the list.
  await other.moveTo(place('星光'))
  await nextTick()
  expect(other.nearPois.value).toHaveLength(1)
})
