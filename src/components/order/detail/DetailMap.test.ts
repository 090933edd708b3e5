/*
 * Mounts the order map on a fake library for each platform and reads the recorded calls as text. A
 * confirmed order must show two markers, the customer and the shop. Once the order is being
 * delivered, the courier is loaded and the map must fit three points; unmounting must destroy the
 * map.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { fakeLibrary, platforms } from '@/composables/map/fakeLibrary'
import type { OrderDetail } from '@/types/orderDetail'
import DetailMap from './DetailMap.vue'

beforeEach(() => void setActivePinia(createPinia()))
afterEach(() => vi.unstubAllGlobals())

/**
 * The two kinds of coordinates differ by half a degree, so the result tells which were used: 120.5
 * can only come from `longitude`.
 */
const at = (lng: number, lat: number) => ({
  longitude: lng + 0.5,
  latitude: lat + 0.5,
  gcj02_longitude: lng,
  gcj02_latitude: lat,
})
const order = {
  id: '7',
  status: 'confirm',
  delivery_distance: 2340,
  delivery: {},
  ...at(120, 30),
  shop: at(118, 31),
} as unknown as OrderDetail

test.each(Object.keys(platforms) as (keyof typeof platforms)[])(
  'an order and its courier on a map of %s',
  async (platform) => {
    const { calls, taken } = fakeLibrary(platform)
    const call = vi.spyOn($api, 'call').mockResolvedValue({
      data: { distance: '500米', dispatcher: at(119, 30), sender: order.shop },
    })
    const shown = ref(order)
    const app = createApp(() => h(DetailMap, { order: shown.value }))
    app.mount(document.createElement('div'))

    const drawn = (name: string) => calls.filter((line) => line.startsWith(`${name} `))
    const fitted = () => calls.findLast((line) => /setFitView|setViewport/.test(line))?.match(/\[.*?\]/)![0]
    const isBaidu = platform === 'baidu'
    // Baidu's call lists the points themselves, the others' only the markers.
    await vi.waitFor(() => expect(fitted()).toBe(isBaidu ? '[120.5,30.5 118.5,31.5]' : '[Marker Marker]'))
    expect(drawn('Marker')).toHaveLength(2)
    // The 2340 metres of the order are shown as 2.3 kilometres.
    expect(calls.join()).toContain('距离门店 2.3 公里')

    taken()
    shown.value = { ...order, status: 'delivering', delivery: { id: '9' } } as unknown as OrderDetail
    await nextTick()
    // Counts from the mount on, so an additional request for the confirmed order would fail here
    // too.
    expect(call).toHaveBeenCalledOnce()
    await vi.waitFor(() =>
      expect(fitted()).toBe(isBaidu ? '[120.5,30.5 119.5,30.5 118.5,31.5]' : '[Marker Marker Marker]'),
    )
    expect(calls.join()).toContain('距离门店  500米')

    app.unmount()
    await vi.waitFor(() => expect(calls).toContain('Map.destroy'))
    // Lets the count of requests start afresh for the next platform.
    call.mockRestore()
  },
)
