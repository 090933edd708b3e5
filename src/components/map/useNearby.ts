import { onMounted, onUnmounted, ref, shallowRef } from 'vue'
import { metresBetween } from '@/composables/map/distance'
import { useMapView } from '@/composables/map/useMapView'
import type { MapPlace, MapSearchResult, MapTools, MapView } from '@/types/map'
import { debounce } from '@/utils/timing'
import { $toast, underMask } from '@/utils/toast'
import type { StartPlace } from './useMapAddress'

/** Two places of one name that lie further apart are two branches. */
const SAME_PLACE_M = 200

export const hasPoint = ({ longitude, latitude }: StartPlace) => Number(longitude) > 0 && Number(latitude) > 0
const pointOf = ({ longitude, latitude }: MapPlace) => ({ lng: Number(longitude), lat: Number(latitude) })

/** Of a place that came without its coordinates only the name can tell. */
const isSame = (place: MapPlace, other: MapPlace) =>
  place.name === other.name &&
  (!hasPoint(place) || metresBetween(pointOf(place), pointOf(other)) <= SAME_PLACE_M)

/** The map in the element with this id, and what lies around the marker in its middle. */
export function useNearby(id: string, start: StartPlace) {
  const openMap = useMapView(id)
  let map: MapView | undefined
  let isGone = false

  /** What the map can do, once it is there. */
  const tools = shallowRef<MapTools>()
  const nearPois = shallowRef<MapPlace[]>([])
  /** Only while it is "shown" the first of these places lies under the marker. */
  const state = ref<'asked' | 'shown' | 'failed' | 'left'>('asked')
  const innerProvince = ref('')
  const innerCity = ref('')
  /** As an answer told it last: not every look-up knows it. */
  let region = { province: '', city: '' }

  function showOnMap(place: StartPlace) {
    const { longitude, latitude } = place
    if (hasPoint(place)) tools.value!.setZoomAndCenter({ longitude, latitude })
  }

  let turn = 0
  /** For everything that moves the map or the list: whatever was asked before comes too late. */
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
    // A place that was looked up meanwhile is what the user wants to see.
    const [chosen] = nearPois.value
    if (chosen) return moveTo(chosen)
    if (!hasPoint(start)) return locate()
    showOnMap(start)
    await searchAround({ longitude: Number(start.longitude), latitude: Number(start.latitude) })
  }

  /** To a place that was looked up: it is the current one then. */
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

  /** What lies there is looked up only when the user moves on. */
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
