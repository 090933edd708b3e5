import { onUnmounted } from 'vue'
import type { MapTools, MapView } from '@/types/map'
import { SLIDE_MS } from '@/utils/popup'
import { useMap } from './useMap'

export interface OpenedMap {
  tools: MapTools
  map: MapView
}

/** Opens a map in the element with this id, and removes it together with its page. */
export function useMapView(id: string) {
  const { loadMapJs } = useMap()
  let map: MapView | undefined
  let isGone = false

  /** Rejects if the map can't be loaded, or if the page has been left in the meantime. */
  async function openMap(): Promise<OpenedMap> {
    const tools = await loadMapJs()
    if (isGone) throw 'close'
    const made = await tools.initMap({ id })
    if (isGone) {
      made.destroy()
      throw 'close'
    }
    map = made
    return { tools, map }
  }

  onUnmounted(() => {
    isGone = true
    // The map stays visible while its page slides away.
    setTimeout(() => map?.destroy(), SLIDE_MS)
  })

  return openMap
}
