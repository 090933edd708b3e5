/*
 * Checks how map scripts are loaded and how their stored records are deleted, with `load` mocked
 * so that no script is fetched. The call counts of the first test add up from step to step, so its
 * steps depend on their order.
 */
import { expect, test, vi } from 'vitest'
import { clearMapCache, loadMapScript } from './map'
import { load } from './script'

vi.mock('./script')

test('calls that overlap share one script; a failure is tried again', async () => {
  vi.mocked(load).mockRejectedValueOnce('offline').mockResolvedValue()
  const keys = { js_key: 'a&b', js_secret: 'secret' }
  // Both calls start before the first settles, so they await the same promise and its one failure
  // rejects both.
  const answers = await Promise.allSettled([loadMapScript('gaode', keys), loadMapScript('gaode', keys)])
  expect(answers.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(load).toHaveBeenCalledOnce()
  expect(load).toHaveBeenCalledWith('https://webapi.amap.com/maps?v=1.4.15&key=a%26b&callback=onApiLoaded')
  await loadMapScript('gaode', keys)
  expect(load).toHaveBeenCalledTimes(2)

  vi.stubGlobal('AMap', {})
  // The global now exists, so no script is added, but the secret is set before that check and
  // still replaces the old one.
  await loadMapScript('gaode', { js_secret: 'new' })
  expect(load).toHaveBeenCalledTimes(2)
  expect(window).toMatchObject({ _AMapSecurityConfig: { securityJsCode: 'new' } })
  vi.unstubAllGlobals()
})

test('a library that is never ready is given up; until then its global alone doesn’t count', async () => {
  vi.useFakeTimers()
  vi.mocked(load).mockReturnValueOnce(new Promise(() => {}))
  const first = loadMapScript('baidu')
  vi.stubGlobal('BMap', {})
  const answers = Promise.allSettled([first, loadMapScript('baidu')])
  // Runs out the 15 seconds that `loadInTime` allows, which rejects the shared promise.
  await vi.runAllTimersAsync()
  expect((await answers).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('clearing the cache takes the providers’ records alone', async () => {
  // The match is case-sensitive: "heatmap" goes, "Map" stays.
  for (const key of ['vmfnmap_1', 'heatmap', 'geolocation', 'Map', 'accountInfo'])
    localStorage.setItem(key, '1')
  await clearMapCache()
  expect(Object.keys(localStorage).sort()).toEqual(['Map', 'accountInfo'])
  localStorage.clear()
  await clearMapCache()
})
