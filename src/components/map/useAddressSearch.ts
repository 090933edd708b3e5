import { onScopeDispose, ref, shallowRef, watch, type Ref, type ShallowRef } from 'vue'
import { $api, showFailure } from '@/api'
import { useMap } from '@/composables/map/useMap'
import { useInitStore } from '@/store/modules/init'
import type { MapPlace, MapTools } from '@/types/map'
import type { HistoryCustomer } from '@/types/orderForm'
import { listOf } from '@/utils/data'
import { debounce } from '@/utils/timing'

interface Surroundings {
  tools: ShallowRef<MapTools | undefined>
  innerProvince: Ref<string>
  innerCity: Ref<string>
  innerCityCode: Ref<string>
  /** True: earlier customers are offered, too. */
  hasHistory: boolean
}

/** Place names have at least two Chinese characters. Less, or the latin letters of a half-typed word, finds nothing. */
const canSearch = (keyword: string) => /[\u4e00-\u9fa5]{2}/.test(keyword)

/** The search field above the map, and what it finds. */
export function useAddressSearch({
  tools,
  innerProvince,
  innerCity,
  innerCityCode,
  hasHistory,
}: Surroundings) {
  const init = useInitStore()
  const { isBaidu } = useMap()

  const keyword = ref('')
  const showMask = ref(false)
  const isSearching = ref(false)
  const searchList = shallowRef<MapPlace[]>([])
  /** The places in `searchList` whose name contains the keyword. */
  const similarList = shallowRef<MapPlace[]>([])
  const addressList = shallowRef<HistoryCustomer[]>([])

  let historyTurn = 0
  async function loadHistory() {
    if (!hasHistory) return
    const turn = ++historyTurn
    try {
      const { data } = await $api.call<HistoryCustomer[]>('/order/getHistoryCustomers/', {
        city_code: innerCityCode.value || 0,
        use_gcj02: isBaidu.value ? 0 : 1,
        keyword: keyword.value,
      })
      if (turn === historyTurn) addressList.value = listOf(data)
    } catch (error) {
      if (turn === historyTurn) showFailure(error)
    }
  }

  /** The map platform searches; the service does if `is_map_sdk` is off or the map isn't loaded. */
  async function suggest(): Promise<MapPlace[]> {
    if (tools.value && Number(init.getMapConfig.is_map_sdk) > 0) {
      const query = { keyword: keyword.value, city: innerCity.value, province: innerProvince.value }
      return (await tools.value.autocomplete(query)).pois ?? []
    }
    const query = { query: keyword.value, region: innerCityCode.value }
    return listOf((await $api.call<MapPlace[]>('/order/map/', query, 'get')).data)
  }

  let searchTurn = 0
  function showPlaces(places: MapPlace[]) {
    isSearching.value = false
    searchList.value = places
    similarList.value = places.filter(({ name }) => String(name).includes(keyword.value))
  }

  const search = debounce(async (turn: number) => {
    if (turn !== searchTurn) return
    // With an empty keyword, all earlier customers are offered again.
    if (showMask.value && (!keyword.value || isSearching.value)) void loadHistory()
    if (!isSearching.value) return
    try {
      const places = await suggest()
      if (turn === searchTurn) showPlaces(places)
    } catch (error) {
      if (turn !== searchTurn) return
      showPlaces([])
      showFailure(error)
    }
  }, 500)

  function ask() {
    showPlaces([])
    isSearching.value = canSearch(keyword.value)
    if (keyword.value) showMask.value = true
    search(++searchTurn)
  }
  watch(keyword, ask)

  /** For the keyboard's search key: repeats a search that has failed. */
  function askAgain() {
    if (!isSearching.value && !searchList.value.length) ask()
  }

  // Closing the results also closes the keyboard, so that the next tap on the field opens both.
  watch(showMask, (isOpen) => isOpen || (document.activeElement as HTMLElement | null)?.blur())

  /** Called when the search field gets the focus. */
  function open() {
    showMask.value = true
    void loadHistory()
  }

  function leave() {
    keyword.value = ''
    showMask.value = false
  }

  /** After a change of city, the customers of the former city are no longer offered. */
  function forget() {
    historyTurn++
    addressList.value = []
  }

  onScopeDispose(() => {
    historyTurn++
    searchTurn++
  })

  return {
    keyword,
    showMask,
    isSearching,
    searchList,
    similarList,
    addressList,
    askAgain,
    open,
    leave,
    forget,
  }
}
