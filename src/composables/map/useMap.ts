import { computed } from 'vue'
import { useInitStore, type MapFields } from '@/store/modules/init'
import type { MapPoint, MapTools } from '@/types/map'
import { loadMapScript } from '@/utils/map'

type Adapter = () => Promise<{ createTools: () => MapTools }>

const adapters: Record<string, Adapter | undefined> = {
  gaode: () => import('./gaode'),
  baidu: () => import('./baidu'),
  velmora: () => import('./velmora'),
  plain: () => import('./plain'),
}

/**
 * The map platform that the service names: `const { initMap, addMarker } = await loadMapJs()`. It comes as a module of
 * its own, so ask for it at the first use.
 */
export function useMap() {
  const init = useInitStore()

  /** Only one platform has coordinates of its own. */
  const isBaidu = computed(() => init.getMapConfig.platform === 'baidu')

  /** Under which names records hold the coordinates that the platform uses. */
  const mapFields = computed<MapFields>(() => ({
    latitude: 'gcj02_latitude',
    longitude: 'gcj02_longitude',
    ...init.getMapFields,
  }))

  /** Where a record's address lies; nothing when nobody knows. */
  function pointOf(record?: object | null): MapPoint | undefined {
    const fields = (record ?? {}) as Record<string, unknown>
    const lng = Number(fields[mapFields.value.longitude])
    const lat = Number(fields[mapFields.value.latitude])
    if (lng > 0 && lat > 0) return { lng, lat }
  }

  /** Resolves with what the platform can do once its script is there; rejects when it can't be had. */
  async function loadMapJs() {
    const { platform = '', ...keys } = init.getMapConfig
    const adapter = adapters[platform]
    if (!adapter) throw new Error(`No map for the platform "${platform}"`)
    await loadMapScript(platform, keys[platform as 'gaode'])
    return (await adapter()).createTools()
  }

  return { isBaidu, mapFields, pointOf, loadMapJs }
}
