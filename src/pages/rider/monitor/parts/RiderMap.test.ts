/*
 * Mounts the map of a rider on a fake library that logs its calls as text, and checks marker, view
 * and clean-up by that log. `open` starts the map with or without a location and hands back what a
 * test needs to change or watch.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeLibrary } from '@/composables/map/fakeLibrary'
import { useInitStore } from '@/store/modules/init'
import RiderMap from './RiderMap.vue'

beforeEach(() => void setActivePinia(createPinia()))
afterEach(() => vi.unstubAllGlobals())

function open(location?: Record<string, number>) {
  const isFull = ref(false)
  const onMissing = vi.fn()
  const app = createApp(() => h(RiderMap, { rider: { location }, isFull: isFull.value, onMissing }))
  app.mount(document.createElement('div'))
  return { app, isFull, onMissing }
}
/**
 * Goes by the start of a line. The space in 'Map ' keeps out lines such as 'Map.setFitView'.
 */
const times = (calls: string[], name: string) => calls.filter((line) => line.startsWith(name)).length

test('the marker stays clear of the card; the map ends with its page', async () => {
  const { calls } = fakeLibrary('gaode')
  const { app, isFull } = open({ gcj02_longitude: 120, gcj02_latitude: 30 })
  await vi.waitFor(() => expect(times(calls, 'Map.setFitView')).toBe(1))
  expect(times(calls, 'Marker ')).toBe(1)
  isFull.value = true
  await nextTick()
  // Looks at the newest fit alone, as the log still holds the one from before `isFull` changed.
  await vi.waitFor(() => expect(calls.findLast((line) => line.startsWith('Map.setFitView'))).toContain('270'))
  app.unmount()
  await vi.waitFor(() => expect(calls).toContain('Map.destroy'))
})

test('nobody knows where the rider is: the map has no marker', async () => {
  const { calls } = fakeLibrary('gaode')
  const { onMissing } = open()
  await vi.waitFor(() => expect(times(calls, 'Map ')).toBe(1))
  // Leaves time for a marker that would come after the map.
  await new Promise((resolve) => setTimeout(resolve))
  expect(times(calls, 'Marker ')).toBe(0)
  // An unknown place is not a missing platform, so the page isn't told.
  expect(onMissing).not.toHaveBeenCalled()
})

test('without a map platform the page hears of it', async () => {
  useInitStore().mapConfig = {}
  const { onMissing } = open()
  await vi.waitFor(() => expect(onMissing).toHaveBeenCalled())
})
