/*
 * Unmounts a component while its map is still being created, then checks that `openMap` rejects
 * with 'close' and destroys the late map.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { useMapView } from './useMapView'

const loadMapJs = vi.hoisted(() => vi.fn())
vi.mock('./useMap', () => ({ useMap: () => ({ loadMapJs }) }))

test('a map that comes after its page was left is given back', async () => {
  const map = { destroy: vi.fn() }
  let bring = () => {}
  loadMapJs.mockResolvedValue({
    initMap: () => new Promise((resolve) => (bring = () => resolve(map))),
  })
  let openMap!: ReturnType<typeof useMapView>
  const app = createApp({ setup: () => ((openMap = useMapView('map')), () => null) })
  app.mount(document.createElement('div'))
  const opened = openMap()
  // One timer turn lets `openMap` pass its first check and call `initMap`, which replaces the
  // empty `bring`.
  await new Promise((resolve) => setTimeout(resolve))
  app.unmount()
  bring()
  await expect(opened).rejects.toBe('close')
  expect(map.destroy).toHaveBeenCalledOnce()
})
