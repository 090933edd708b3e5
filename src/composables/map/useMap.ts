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
 * The map platform that the service names: `const { initMap, addMarker } = await loadMapJs()`. Its code is
 * loaded separately, so call `loadMapJs` only when a map is needed.
 */
export function useMap() {
  const init = useInitStore()

  /** Only baidu has its own coordinate system. */
  const isBaidu = computed(() => init.getMapConfig.platform === 'baidu')

  /** Names of the record fields that hold coordinates in the platform's system. */
  const mapFields = computed<MapFields>(() => ({
    latitude: 'gcj02_latitude',
    longitude: 'gcj02_longitude',
    ...init.getMapFields,
  }))

  /** The position of a record's address; undefined if it is unknown. */
  function pointOf(record?: object | null): MapPoint | undefined {
    const fields = (record ?? {}) as Record<string, unknown>
    const lng = Number(fields[mapFields.value.longitude])
    const lat = Number(fields[mapFields.value.latitude])
    if (lng > 0 && lat > 0) return { lng, lat }
  }

  /** Resolves with the platform's operations once its script has loaded; rejects if it can't be loaded. */
  async function loadMapJs() {
    const { platform = '', ...keys } = init.getMapConfig
    const adapter = adapters[platform]
    if (!adapter) throw new Error(`No map for the platform "${platform}"`)
    await loadMapScript(platform, keys[platform as 'gaode'])
    return (await adapter()).createTools()
  }

  return { isBaidu, mapFields, pointOf, loadMapJs }
}
