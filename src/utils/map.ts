import { velmoraMapHost } from '@/config/settings'
import type { MapKeys } from '@/types/map'
import { load } from './script'
import { wait } from './timing'

interface Script {
  /** The global that stands once it has run. */
  library: string
  address: string
  /** The key follows the version, under this name. */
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

/** So long, in milliseconds, a script is waited for: one that refuses its key never says so. */
const PATIENCE = 15_000

async function loadInTime(address: string) {
  const late = wait(PATIENCE).then(() => Promise.reject(new Error('The map script never became ready')))
  await Promise.race([load(address), late])
}

const loading = new Map<string, Promise<void>>()

/** Adds a map provider's script to the page, once. After a failure the next call tries again. */
export async function loadMapScript(platform: string, { js_key = '', js_secret = '' }: MapKeys = {}) {
  if (platform === 'gaode') Object.assign(window, { _AMapSecurityConfig: { securityJsCode: js_secret } })
  const script = scripts[platform]
  if (!script) return
  // The global stands before the library is ready.
  if (!loading.has(platform)) {
    if (script.library in window) return
    const query = new URLSearchParams({ v: script.version, [script.key]: js_key, ...script.query })
    const loaded = loadInTime(`${script.address}?${query}`).finally(() => loading.delete(platform))
    loading.set(platform, loaded)
  }
  await loading.get(platform)
}

/** Forgets what the providers' scripts keep in the web view. Our own keys hold neither "map" nor "geo". */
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
