import { onUnmounted } from 'vue'
import type { MapTools, MapView } from '@/types/map'
import { SLIDE_MS } from '@/utils/popup'
import { useMap } from './useMap'

export interface OpenedMap {
  tools: MapTools
  map: MapView
}

/** A map in the element with this id, which ends with its page. */
export function useMapView(id: string) {
  const { loadMapJs } = useMap()
  let map: MapView | undefined
  let isGone = false

  /** Rejects when there is no map to be had, or nobody waits for it any more. */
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
    // It stays in sight while its page slides away.
    setTimeout(() => map?.destroy(), SLIDE_MS)
  })

  return openMap
}
