import { velmoraMapHost } from '@/config/settings'
import type { MapKeys } from '@/types/map'
import { load } from './script'
import { wait } from './timing'

interface Script {
  /** The global variable that the script creates. */
  library: string
  address: string
  /** The name of the field for the merchant's key, which follows the version in the address. */
  key: string
  version: string
  query?: Record<string, string>
}

const callback = 'onApiLoaded'

const scripts: Record<string, Script | undefined> = {
  gaode: {
    library: 'AMap',
    address: 'https://webapi.amap.com/maps',
    key: 'key',
    version: '1.4.15',
    query: { callback },
  },
  baidu: { library: 'BMap', address: 'https://api.map.baidu.com/api', key: 'ak', version: '3.0' },
  velmora: {
    library: 'vmfnMap',
    address: `https://${velmoraMapHost}/jsapi/maps`,
    key: 'key',
    version: '2.7.0',
    query: { plugin: 'Geocoder,Autocomplete,GeoLocateControl', callback },
  },
}

/** Milliseconds to wait for a script. A script that refuses the merchant's key never says so. */
const PATIENCE = 15_000

async function loadInTime(address: string) {
  const late = wait(PATIENCE).then(() => Promise.reject(new Error('The map script never became ready')))
  await Promise.race([load(address), late])
}

const loading = new Map<string, Promise<void>>()

/** Adds a map platform's script to the page, once. After a failure the next call tries again. */
export async function loadMapScript(platform: string, { js_key = '', js_secret = '' }: MapKeys = {}) {
  if (platform === 'gaode') Object.assign(window, { _AMapSecurityConfig: { securityJsCode: js_secret } })
  const script = scripts[platform]
  if (!script) return
  // A loading script is checked first, because its global variable exists before the library is ready.
  if (!loading.has(platform)) {
    if (script.library in window) return
    const query = new URLSearchParams({ v: script.version, [script.key]: js_key, ...script.query })
    const loaded = loadInTime(`${script.address}?${query}`).finally(() => loading.delete(platform))
    loading.set(platform, loaded)
  }
  await loading.get(platform)
}

/**
 * For "清除缓存" on the page 关于: deletes what the map scripts have stored in the web view. The client's own keys contain
 * neither "map" nor "geo".
 */
export async function clearMapCache() {
  try {
    for (const key of Object.keys(window.localStorage)) {
      if (/map|geo/.test(key)) window.localStorage.removeItem(key)
    }
  } catch (error) {
    console.warn('clear map storage error')
    throw error
  }
}
