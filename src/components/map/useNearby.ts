import { onMounted, onUnmounted, ref, shallowRef } from 'vue'
import { metresBetween } from '@/composables/map/distance'
import { useMapView } from '@/composables/map/useMapView'
import type { MapPlace, MapSearchResult, MapTools, MapView } from '@/types/map'
import { debounce } from '@/utils/timing'
import { $toast, underMask } from '@/utils/toast'
import type { StartPlace } from './useMapAddress'

/** Places of the same name that are further apart than this, in metres, are different branches. */
const SAME_PLACE_M = 200

export const hasPoint = ({ longitude, latitude }: StartPlace) => Number(longitude) > 0 && Number(latitude) > 0
const pointOf = ({ longitude, latitude }: MapPlace) => ({ lng: Number(longitude), lat: Number(latitude) })

/** If `place` has no coordinates, only the names are compared. */
const isSame = (place: MapPlace, other: MapPlace) =>
  place.name === other.name &&
  (!hasPoint(place) || metresBetween(pointOf(place), pointOf(other)) <= SAME_PLACE_M)

/** The map in the element with this id, and the places around the marker in its middle. */
export function useNearby(id: string, start: StartPlace) {
  const openMap = useMapView(id)
  let map: MapView | undefined
  let isGone = false

  /** The map's operations, once it has loaded. */
  const tools = shallowRef<MapTools>()
  const nearPois = shallowRef<MapPlace[]>([])
  /**
   * "shown": the first place of the list is under the marker. "left": the user has chosen another city, and its places
   * aren't looked up yet.
   */
  const state = ref<'asked' | 'shown' | 'failed' | 'left'>('asked')
  const innerProvince = ref('')
  const innerCity = ref('')
  /** Province and city from the last reply that had them: not every look-up returns them. */
  let region = { province: '', city: '' }

  function showOnMap(place: StartPlace) {
    const { longitude, latitude } = place
    if (hasPoint(place)) tools.value!.setZoomAndCenter({ longitude, latitude })
  }

  let turn = 0
  /**
   * Called before anything moves the map or changes the list. The returned function tells whether a later
   * call has made this one outdated.
   */
  function takeTurn() {
    const mine = ++turn
    state.value = 'asked'
    return () => mine !== turn || isGone
  }

  function show(pois: MapPlace[], { province = '', city = '' }: MapSearchResult) {
    if (city) region = { province, city }
    innerProvince.value = province
    innerCity.value = city
    nearPois.value = pois.map((place) => ({
      ...place,
      province: place.province || region.province,
      city: place.city || region.city,
    }))
    state.value = 'shown'
  }

  async function searchAround(place: { longitude: number; latitude: number }, isOvertaken = takeTurn()) {
    const result = await tools.value!.searchNearby(place)
    if (isOvertaken()) return
    show(result.pois ?? [], result)
    if (!result.pois) state.value = 'failed'
  }

  function searchCentre(isOvertaken = takeTurn()) {
    const { lng, lat } = map!.getCenter()
    return searchAround({ longitude: lng, latitude: lat }, isOvertaken)
  }

  const searchRested = debounce((isOvertaken: () => boolean) => {
    if (!isOvertaken()) void searchCentre(isOvertaken)
  }, 500)

  async function locate() {
    const isOvertaken = takeTurn()
    const position = await tools.value!.getCurrentPosition()
    if (isOvertaken()) return
    innerCity.value = position.city ?? ''
    tools.value!.setZoomAndCenter(position)
    await searchAround(position, isOvertaken)
  }

  async function open() {
    const isOvertaken = takeTurn()
    try {
      const opened = await underMask(openMap)
      map = opened.map
      tools.value = opened.tools
    } catch {
      if (isGone) return
      $toast('网络开小差')
      if (!isOvertaken()) state.value = 'failed'
      return
    }
    tools.value.listenDragend(() => searchRested(takeTurn()))
    // If a place was searched while the map was loading, the user wants to see that place.
    const [chosen] = nearPois.value
    if (chosen) return moveTo(chosen)
    if (!hasPoint(start)) return locate()
    showOnMap(start)
    await searchAround({ longitude: Number(start.longitude), latitude: Number(start.latitude) })
  }

  /** Moves to a place that was searched, and makes it the current one. */
  async function moveTo(place: MapPlace) {
    const isOvertaken = takeTurn()
    if (!tools.value) return show([place], {})
    const { name: keyword, longitude, latitude } = place
    showOnMap(place)
    const view = { city: innerCity.value, province: innerProvince.value }
    const result = await tools.value.searchByKeyword({ keyword, ...view, longitude, latitude })
    if (isOvertaken()) return
    const { pois = [] } = result
    const isListed = pois[0] && isSame(place, pois[0])
    show(isListed ? pois : [place, ...pois.filter((other) => !isSame(place, other))], result)
    if (!hasPoint(place)) showOnMap(nearPois.value[0]!)
  }

  /** The places in the new city are only looked up when the user moves the map. */
  async function moveToCity(city = '') {
    takeTurn()
    state.value = 'left'
    nearPois.value = []
    region = { province: '', city }
    innerProvince.value = ''
    innerCity.value = city
    await tools.value?.setCity({ city })
  }

  const retry = () => (map ? searchCentre() : open())

  onMounted(open)
  onUnmounted(() => void (isGone = true))

  return { tools, nearPois, state, innerProvince, innerCity, moveTo, moveToCity, retry }
}
