/*
 * Runs the same calls on the tools of three map providers, and compares what reaches each library
 * and what comes back. `start` puts a fake library in place, loads the tools and creates a map;
 * its `taken` hands over the library calls recorded since it was last asked. A test therefore
 * acts, reads the record and acts again, and a skipped `taken()` would mix earlier calls into the
 * next comparison. The answers passed to `start` play the provider's replies, down to errors and
 * silence.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { isReactive, reactive } from 'vue'
import type { MapTools } from '@/types/map'
import { fakeLibrary, platforms, type Answers } from './fakeLibrary'
import { useMap } from './useMap'

type Platform = keyof typeof platforms
const names = Object.keys(platforms) as Platform[]
/**
 * One coordinate is text and one a number, since the tools accept both. `position` is the same
 * spot under the other field names.
 */
const place = { lng: '120.5', lat: 30 }
const position = { longitude: 120.5, latitude: 30 }

// A new store for each test, so that nothing a former test kept in one is found again.
beforeEach(() => void setActivePinia(createPinia()))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * `created` is read here, which empties the record: what a test takes later starts after the
 * creation of the map.
 */
async function start(platform: Platform, answers?: Answers) {
  const { taken } = fakeLibrary(platform, answers)
  const tools = await useMap().loadMapJs()
  const map = await tools.initMap()
  return { tools, map, created: taken(), taken }
}

describe('what is drawn', () => {
  // The label as gaode and velmora get it, in one piece of HTML with the text escaped. Baidu gets
  // the escaped text and the style in separate calls.
  const frame =
    '<div style="padding: 5px 10px; border: 1px solid #ff7326; border-radius: 5px; background: var(--qvr-surface); ' +
    'font-size: var(--qvr-fs-md); line-height: 1.25; white-space: nowrap;">&lt;b&gt;2 公里</div>'

  // Each row lists the expected calls in three stages: creating the map, moving it, and drawing on
  // it. A function shows up as ƒ.
  test.each<[Platform, string[][]]>([
    [
      'gaode',
      [
        ['Map allmap {resizeEnable: true, touchZoomCenter: 1, doubleClickZoom: false}', 'Map.on dblclick ƒ'],
        [
          'Map.setZoomAndCenter 17 [120.5 30]',
          'Map.setCity 杭州市 17',
          'Map.setCenter [120.5 30]',
          'Map.on dragend ƒ',
        ],
        [
          'Icon {image: shop.svg, size: 38,43, imageSize: 38,43}',
          'Marker {position: 120.5,30, offset: -20,-40, icon: Icon, zIndex: 100, extData: 7}',
          'Map.add Marker',
          'Marker.setzIndex 97',
          'Marker.hide',
          `Marker.setLabel {offset: 0,-1, content: ${frame}, direction: top}`,
          'Map.setFitView [Marker] true [85 20 30 20] 16',
          'Map.clearMap',
        ],
      ],
    ],
    [
      'baidu',
      [
        [
          'Map allmap',
          'Map.centerAndZoom 116.615159,40.120991 10',
          'Map.disableDoubleClickZoom true',
          'Map.enableScrollWheelZoom true',
          'Map.addEventListener dblclick ƒ',
        ],
        [
          'Map.centerAndZoom 120.5,30 17',
          'Map.centerAndZoom 杭州市 17',
          'Map.setCenter 120.5,30',
          'Map.addEventListener dragend ƒ',
        ],
        [
          'Icon shop.svg 38,43 {imageSize: 38,43}',
          'Marker 120.5,30 {icon: Icon}',
          'Marker.setZIndex 100',
          'Map.addOverlay Marker',
          'Marker.setZIndex 97',
          'Marker.hide',
          'Label &lt;b&gt;2 公里 {position: 120.5,30, offset: -72,-60}',
          'Label.setStyle {padding: 5px 10px, border: 1px solid #ff7326, borderRadius: 5px, background: var(--qvr-surface), fontSize: var(--qvr-fs-md), lineHeight: 1.25, whiteSpace: nowrap}',
          'Map.addOverlay Label',
          'Map.setViewport [120.5,30] {margins: [85 20 20 30], zoomFactor: 0}',
          'Map.clearOverlays',
        ],
      ],
    ],
    [
      'velmora',
      [
        ['Map {container: #allmap, lazyRender: false, zoom: 10}', 'Map.on dblclick ƒ'],
        [
          'Map.centerAndZoom [120.5 30] 17',
          'Map.setCity 杭州市',
          'Map.setCenter [120.5 30]',
          'Map.on dragend ƒ',
        ],
        [
          'Icon {image: shop.svg, size: [38 43], imageSize: [38 43]}',
          'Marker {position: [120.5 30], offset: [0 -15], icon: Icon, zIndex: 100, extData: 7, map: Map}',
          'Marker.setzIndex 97',
          'Marker.hide',
          `Marker.setLabel {offset: [0 -1], content: ${frame}, direction: top}`,
          'Map.setFitView [Marker] {padding: [85 50 50 30]}',
          'Map.removeAllOverlay',
        ],
      ],
    ],
  ])('%s', async (platform, [created, moved, drawn]) => {
    // The rest goes into `first` because `created` is already the name of the expected calls.
    const { tools, map, taken, ...first } = await start(platform)
    expect(first.created).toEqual(created)

    // Neither this call nor the next reaches the library: an empty latitude is no place, and 0, 0
    // counts as none either. The expected list has one zoom only.
    tools.setZoomAndCenter({ longitude: '120.5', latitude: '' })
    tools.setZoomAndCenter({ longitude: '0', latitude: 0 })
    tools.setZoomAndCenter({ longitude: '120.5', latitude: 30 })
    // Without a city nothing is called.
    await tools.setCity({})
    await tools.setCity({ city: '杭州市' })
    tools.setCenter({ map, ...place })
    tools.listenDragend(() => {})
    expect(taken()).toEqual(moved)

    const marker = tools.addMarker({ map, ...place, icon: 'shop.svg', extData: 7 })
    // Reads 100 and writes 97, and the write has to reach the library's own marker as a call.
    marker.zIndex -= 3
    marker.hide()
    tools.addLabel({ map, marker, ...place, text: '<b>2 公里' })
    // Right and bottom are left to the adapters: 20 for gaode and baidu, 50 for velmora. The order
    // differs too, as the left margin of 30 comes third for gaode and last for the others.
    tools.setViewport({
      map,
      overlays: [marker],
      points: [tools.getPoint(place)],
      marginTop: 85,
      marginLeft: 30,
    })
    tools.clearOverlays({ map })
    expect(taken()).toEqual(drawn)
    expect(marker.data).toBe(7)
    // To a map provider, a Vue proxy is a different object.
    expect(Object.values(reactive({ map, marker })).some(isReactive)).toBe(false)

    // Wrong input fails before the library is touched, which the empty record below proves. The
    // drawing tools throw at once, while `autocomplete` rejects its promise.
    expect(() => tools.addMarker({ map, lng: '', lat: 30, icon: 'shop.svg' })).toThrow('参数错误')
    expect(() => tools.setViewport({ map })).toThrow('参数错误')
    await expect(tools.autocomplete({ keyword: '' })).rejects.toThrow('参数错误')
    expect(taken()).toEqual([])
  })
})

/** A library operation that calls its callback with `reply`, whatever other arguments it gets. */
const says =
  (...reply: unknown[]) =>
  (...given: unknown[]) =>
    (given.findLast((value) => typeof value === 'function') as (...reply: unknown[]) => void)(...reply)

describe('what is looked up', () => {
  // An empty array here means that there is no address. The tools then use the name instead, as
  // `listed` expects.
  const school = { name: '学校', address: [], location: { lng: 120.5, lat: 30.1 } }
  const listed = { name: '学校', address: '学校', longitude: 120.5, latitude: 30.1 }
  // Imitates Baidu's result, which is no array but is read by count and index.
  const lists = (...pois: object[]) => ({
    getCurrentNumPois: () => pois.length,
    getPoi: (at: number) => pois[at],
  })
  const baiduPoi = { title: '学校', address: '学校', point: { lng: 120.5, lat: 30.1 } }

  /** Libraries whose searches find one place. */
  const found: Record<Platform, Answers> = {
    gaode: {
      'Autocomplete.search': says('complete', {
        info: 'OK',
        tips: [{ name: '没有位置', location: '' }, school],
      }),
      'Geocoder.getLocation': says('complete', { info: 'OK', geocodes: [school] }),
      'Geocoder.getAddress': says('complete', {
        info: 'OK',
        regeocode: {
          pois: [school],
          addressComponent: { province: '上海市', city: [] },
          formattedAddress: '街道',
        },
      }),
      'Geolocation.getCurrentPosition': says('complete', {
        info: 'SUCCESS',
        position: { lng: 120.5, lat: 30 },
        addressComponent: { province: '上海市', city: '' },
      }),
    },
    baidu: {
      'Geocoder.getLocation': says({
        surroundingPois: [baiduPoi],
        addressComponents: { province: '上海市' },
      }),
      'Geolocation.getCurrentPosition': says({
        ...position,
        address: { province: '上海市', city: '上海市' },
      }),
    },
    velmora: {
      'Autocomplete.search': says('complete', {
        tips: [
          { name: '没有位置', location: '' },
          { ...school, location: '120.5,30.1' },
        ],
      }),
      'Geocoder.getLocation': says('complete', { geocodes: [{ location: '120.5,30.1' }] }),
      'Geocoder.getAddress': says('complete', {
        regeocode: [
          {
            aois: [{ ...school, location: '120.5,30.1' }],
            pois: [{ name: '店', address: '路' }],
            province: '上海市',
            formatted_address: '街道',
          },
        ],
      }),
      'GeoLocateControl.getCurrentPosition': (done: (event: object) => void) =>
        done({ position: { lng: 120.5, lat: 30 } }),
    },
  }
  // The expected region. Replies that leave the city empty, as '' or [], must still give 上海市,
  // taken from the province.
  const shanghai = { province: '上海市', city: '上海市' }

  // The two libraries reply in different shapes, such as a location as an object or as the text
  // '120.5,30.1', but the tools must return the same.
  test.each(['gaode', 'velmora'] as const)('%s', async (platform) => {
    const { tools, taken } = await start(platform, found[platform])
    const given = { keyword: '学校', province: '浙江省' }
    const place = expect.objectContaining(listed)
    // The provider replies with two tips but one place is expected: the tip without a location is
    // dropped. With no city given, the province serves as the city, in the result and in the
    // search.
    expect(await tools.autocomplete(given)).toEqual({ pois: [place], province: '浙江省', city: '浙江省' })
    expect(taken()[0]).toBe('Autocomplete {city: 浙江省}')

    const nearby = await tools.searchNearby(position)
    expect(nearby).toMatchObject({ ...shanghai, address: '街道' })
    expect(nearby.pois![0]).toMatchObject(listed)
    expect(await tools.geocoderByLocation({ lng: 120.5, lat: 30 })).toEqual(nearby)
    // Empties the record, so that the check below sees only the calls of the next search.
    taken()
    // With coordinates, the keyword is ignored.
    await tools.searchByKeyword({ keyword: '学校', ...position })
    expect(taken().join()).not.toContain('getLocation')
    expect(await tools.searchByKeyword({ keyword: '学校' })).toEqual(nearby)
    // A keyword alone takes two steps: it is turned into the point 120.5, 30.1, and then the
    // surroundings of that point are looked up. The pattern allows a space or a comma because the
    // providers get points in different forms.
    expect(taken().join()).toMatch(/getLocation .*学校.*getAddress .*120.5[ ,]30.1/)
  })

  // Here a place without a location stays in the list, with 0 as its longitude, whereas
  // `autocomplete` leaves such places out.
  test('velmora lists areas before places', async () => {
    const { tools } = await start('velmora', found.velmora)
    const { pois } = await tools.searchNearby(position)
    expect(pois!.map(({ name, longitude }) => [name, longitude])).toEqual([
      ['学校', 120.5],
      ['店', 0],
    ])
  })

  test('baidu', async () => {
    const answers = { ...found.baidu }
    const { tools, taken } = await start('baidu', answers)
    const search = vi.fn()
    // `LocalSearch` passes its result to the option `onSearchComplete`, not to an argument of `search`.
    vi.stubGlobal('BMap', {
      ...Object.fromEntries(['Point', 'Geocoder'].map((name) => [name, Reflect.get(BMap, name)])),
      LocalSearch: class {
        /**
         * `over` is either the name of a region or the map itself.
         */
        constructor(
          private over: unknown,
          private options: { onSearchComplete: (result: object) => void },
        ) {}
        search = (keyword: string) => this.answer(keyword)
        searchNearby = (keyword: string, _point: object, radius: number) => this.answer(keyword, radius)
        /**
         * Records what was asked, without the callback, and then replies at once. The radius is in
         * the record only when `searchNearby` was called.
         */
        answer(...asked: unknown[]) {
          const { onSearchComplete, ...options } = this.options
          search(this.over === '杭州市' ? 'city' : 'map', options, ...asked)
          onSearchComplete({ ...lists(baiduPoi), province: '上海市' })
        }
      },
    })
    const place = expect.objectContaining(listed)
    expect(await tools.autocomplete({ keyword: '学校', city: '杭州市' })).toEqual({ pois: [place] })
    expect(await tools.searchByKeyword({ keyword: '学校', ...position })).toEqual({ pois: [place] })
    const nearby = await tools.searchNearby({ ...position, keyword: '学校', pageSize: 5 })
    // The reply names only a province. Unlike in the test above, the city stays empty.
    expect(nearby).toEqual({ pois: [place], province: '上海市', city: '' })
    // The first search was given a city and still runs over the map, as the region counts only
    // when there is no map. The last one shows the page size of 5 from the call and the default
    // radius of 1000.
    expect(search.mock.calls).toEqual([
      ['map', { pageCapacity: 20, forceLocal: true }, '学校'],
      ['map', { pageCapacity: 20, forceLocal: true }, '学校'],
      ['map', { pageCapacity: 5 }, '学校', 1000],
    ])
    taken()
    // The address is that of the first place found, since this reply has no address of its own.
    expect(await tools.geocoderByLocation({ lng: 120.5, lat: 30 })).toMatchObject({
      pois: [place],
      address: '学校',
    })
    expect(taken()).toEqual(['Geocoder', 'Geocoder.getLocation 120.5,30 ƒ {poiRadius: 1000, numPois: 20}'])
  })

  // Velmora's reply holds coordinates only, so its region consists of empty texts.
  test.each<[Platform, object]>([
    ['gaode', shanghai],
    ['baidu', shanghai],
    ['velmora', { province: '', city: '' }],
  ])('where the phone is, by %s', async (platform, region) => {
    const { tools } = await start(platform, found[platform])
    expect(await tools.getCurrentPosition()).toEqual({ ...position, ...region })
  })

  const lookUps: ((tools: MapTools) => Promise<unknown>)[] = [
    (tools) => tools.autocomplete({ keyword: '学校' }),
    (tools) => tools.searchByKeyword({ keyword: '学校' }),
    (tools) => tools.searchNearby(position),
  ]

  test.each(names)('%s answers when the provider finds nothing, or never calls back', async (platform) => {
    const isBaidu = platform === 'baidu'
    // The point reported when the phone can't be located. Baidu has its own, the other two share
    // one.
    const defPoint = isBaidu
      ? { longitude: 116.615159, latitude: 40.120991 }
      : { longitude: 116.608683, latitude: 40.114381 }
    // Replaces every prepared answer by a failure: null for baidu, the status 'error' for the
    // others.
    const failing = Object.fromEntries(
      Object.keys(found[platform]).map((name) => [name, says(isBaidu ? null : 'error')]),
    )
    // The second round has no answers at all, so the callbacks are never called and only a time
    // limit can end the wait.
    for (const answers of [failing, {}]) {
      const { tools } = await start(platform, answers)
      // The fake clock starts after the map was created, and lets the time limits pass without
      // real waiting.
      vi.useFakeTimers()
      const asked = Promise.all([...lookUps.map((run) => run(tools)), tools.getCurrentPosition()])
      await vi.runAllTimersAsync()
      // Searches that fail resolve to an empty object and don't reject. The position falls back to
      // the default point and says so in `isDefault`.
      expect(await asked).toEqual([{}, {}, {}, { ...defPoint, isDefault: true }])
      vi.useRealTimers()
    }
  })

  // The region from the reply is kept although the coordinates are the default ones, so
  // `isDefault` has to be checked before the point is used.
  test('a located phone without coordinates is nowhere to report', async () => {
    const reply = { info: 'SUCCESS', addressComponent: { province: '上海市' } }
    const { tools } = await start('gaode', { 'Geolocation.getCurrentPosition': says('complete', reply) })
    expect(await tools.getCurrentPosition()).toMatchObject({
      longitude: 116.608683,
      ...shanghai,
      isDefault: true,
    })
  })
})

describe('routes', () => {
  const way = { origin: { lng: 1, lat: 2 }, destination: { lng: 3, lat: 4 } }

  test('gaode draws the way that was found', async () => {
    // 1001 metres become '1.1 公里', rounded up to a tenth, and 90 seconds become '2' minutes. The
    // paths of both rides are joined into one line, a b c.
    const route = { distance: 1001, time: 90, rides: [{ path: ['a', 'b'] }, { path: ['c'] }] }
    const { tools, map, taken } = await start('gaode', {
      'Riding.search': says('complete', { routes: [route] }),
      'Walking.search': says('no_data', {}),
    })
    const riding = await tools.drawRidingPath!({ map, ...way })
    expect(riding).toMatchObject({ distance: '1.1 公里', time: '2' })
    // The caller keeps `route` and hands it back, which removes the line from the map.
    tools.ridingClear!({ riding: riding.route })
    expect(taken()).toEqual([
      'Riding',
      'Riding.search [1 2] [3 4] ƒ',
      expect.stringContaining('Polyline {path: [a b c], isOutline: true'),
      'Map.add Polyline',
      'Map.remove Polyline',
    ])
    // When no way is found, the promise still resolves, with an empty distance.
    expect(await tools.drawWalkingPath!({ map, ...way })).toMatchObject({ distance: '' })
  })

  test('baidu draws by itself; its line is coloured and the ends go', async () => {
    const { tools, map, taken } = await start('baidu')
    const line = { setStrokeColor: vi.fn() }
    class RidingRoute {
      constructor(
        _map: unknown,
        private options: Record<string, (found: unknown) => void>,
      ) {}
      /**
       * Has to equal `BMAP_STATUS_SUCCESS`, or the adapter would pass on no plan.
       */
      getStatus = () => 0
      search() {
        this.options.onPolylinesSet!([{ getPolyline: () => line }])
        // Plain texts are enough as markers: they are only handed to `removeOverlay`, where the
        // record shows them.
        this.options.onMarkersSet!([{ marker: 'start' }, { marker: 'end' }])
        const plan = { getDistance: () => '1.1公里', getDuration: () => 90 }
        this.options.onSearchComplete!({ getPlan: () => plan })
      }
    }
    vi.stubGlobal('BMap', { Point: Reflect.get(BMap, 'Point'), RidingRoute })
    const { distance, time } = await tools.drawRidingPath!({ map, ...way })
    // Baidu's distance is passed on as it came, while the 90 seconds are turned into minutes.
    expect([distance, time]).toEqual(['1.1公里', '2'])
    expect(line.setStrokeColor).toHaveBeenCalledWith('#00C3FF')
    expect(taken()).toEqual(['Map.removeOverlay start', 'Map.removeOverlay end'])
  })

  // The tool is absent altogether, so callers have to check for it before they draw.
  test('velmora has none', async () => {
    const { tools } = await start('velmora')
    expect(tools).not.toHaveProperty('drawRidingPath')
  })
})

/**
 * Declares only the type. The value is the global that the fake library puts in place, so `start`
 * must run before it is read.
 */
declare const BMap: object
