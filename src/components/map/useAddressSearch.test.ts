/*
 * Checks when the address search asks, whom it asks and what it offers, with fake timers in place
 * of the real wait. `openSearch` builds a search with its own store and map configuration, and
 * `type` enters a text and lets the delay pass. Place look-ups go either to the `autocomplete`
 * mock or to the mocked API call, so the two call lists show which way was taken.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, ref, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useInitStore } from '@/store/modules/init'
import type { MapTools } from '@/types/map'
import { useAddressSearch } from './useAddressSearch'

/**
 * Both places match "文三路" as search results, but only the first has it in its name; the second has
 * it in the address. That separates `similarList` from `searchList`.
 */
const places = [
  { name: '文三路菜场', address: '', longitude: 120, latitude: 30 },
  { name: '文华苑', address: '文三路304号', longitude: 120, latitude: 30 },
]
const autocomplete = vi.fn(async () => ({ pois: places }))
const customers = [{ name: '王女士', phone: '13800138000', map_address: '文华苑' }]
const call = vi.spyOn($api, 'call')
/**
 * `useAddressSearch` sets up watchers and a clean-up with `onScopeDispose`. The scope gives them
 * an owner where there is no component.
 */
const scope = effectScope()

function openSearch(platform = 'gaode', { hasHistory = true, hasMap = true, is_map_sdk = 1 } = {}) {
  setActivePinia(createPinia())
  useInitStore().mapConfig = { platform, is_map_sdk }
  const tools = shallowRef(hasMap ? ({ autocomplete } as unknown as MapTools) : undefined)
  const around = { tools, innerProvince: ref('浙江省'), innerCity: ref('杭州市'), innerCityCode: ref('') }
  return scope.run(() => useAddressSearch({ ...around, hasHistory }))!
}

/** Enters a text at once, then waits until the search has started. */
async function type(search: ReturnType<typeof openSearch>, text: string) {
  search.keyword.value = text
  // The watcher on `keyword` runs asynchronously and only then starts the delay of 500 ms, so the
  // timers are advanced with the async variant.
  await vi.advanceTimersByTimeAsync(500)
}

beforeEach(() => {
  vi.useFakeTimers()
  call.mockReset().mockImplementation(async (url) => ({
    data: (url === '/order/map/' ? places : customers) as never,
  }))
  autocomplete.mockClear()
})
afterEach(() => void vi.useRealTimers())

// The last text has two Chinese characters, but not side by side. Earlier customers aren't asked
// for either, since a keyword that isn't empty must be searchable first.
test.each(['a1', '138', '文', '文a三'])('"%s" names no place', async (text) => {
  const search = openSearch()
  await type(search, text)
  expect([call.mock.calls, autocomplete.mock.calls, search.isSearching.value]).toEqual([[], [], false])
})

test.each([
  ['the platform', {}, 1, []],
  ['the service, as the merchant has it', { is_map_sdk: 0 }, 0, ['/order/map/']],
  ['the service, while there is no map', { hasMap: false }, 0, ['/order/map/']],
])('a place is looked up by %s', async (_by, how, byPlatform, byService) => {
  // Without history, the API mock records place requests alone, so its list of URLs can be
  // compared as a whole.
  const search = openSearch('baidu', { hasHistory: false, ...how })
  await type(search, '88号文三路')
  expect(autocomplete).toHaveBeenCalledTimes(byPlatform)
  expect(call.mock.calls.map(([url]) => url)).toEqual(byService)
  // Both places are listed, but neither name contains the whole keyword with its house number, so
  // none is similar.
  expect([search.searchList.value.length, search.similarList.value.length]).toEqual([2, 0])
  await type(search, '文三路')
  expect(search.similarList.value).toEqual([places[0]])
})

test('earlier customers are asked for in the coordinates of the map', async () => {
  for (const [platform, use_gcj02] of [
    ['baidu', 0],
    ['gaode', 1],
  ] as const) {
    const search = openSearch(platform)
    search.open()
    await vi.advanceTimersByTimeAsync(0)
    // The city code of the surroundings is empty here and is sent as 0.
    expect(call).toHaveBeenLastCalledWith('/order/getHistoryCustomers/', {
      city_code: 0,
      use_gcj02,
      keyword: '',
    })
    expect(search.addressList.value).toEqual(customers)
  }
})

test('what fails keeps nobody from searching', async () => {
  call.mockRejectedValue({ message: '服务繁忙' })
  const search = openSearch('gaode', { is_map_sdk: 0 })
  search.open()
  await type(search, '文三路')
  // The failed search leaves an empty list and ends `isSearching`. `askAgain` does nothing unless
  // both hold.
  expect([search.showMask.value, search.isSearching.value]).toEqual([true, false])
  call.mockResolvedValue({ data: places as never })
  search.askAgain()
  // The repeated search passes through the same delay as a typed one.
  await vi.advanceTimersByTimeAsync(500)
  expect(search.searchList.value).toHaveLength(2)
})
