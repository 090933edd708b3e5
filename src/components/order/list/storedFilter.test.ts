/*
 * Checks what a stored filter loses when the app's lists no longer hold its platform, city or
 * shops, and when those lists are asked for again. `come` loads lists into the app store through a
 * spied `$api.call`; the tests then call `withoutGone` directly or let the watchers of
 * `useStoredFilter` act on a reactive filter. Store and spy start afresh before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, reactive } from 'vue'
import { $api } from '@/api'
import { useAppStore } from '@/store/modules/app'
import type { AppIndex } from '@/types/app'
import { useStoredFilter, withoutGone } from './storedFilter'

const call = vi.spyOn($api, 'call')
const shop = (id: number) => ({ id, title: `${id}号店` })
const all = { source: 'velmora', city: '330100', shop_id: '3,5', shop_num: 2 }
const index = {
  order_config: { source: [{ name: '维墨', value: 'velmora' }] },
  access_shops: [shop(3), shop(5)],
  shops_city: [{ name: '杭州市', value: 330100 }],
}
const come = async (parts: object) => {
  call.mockResolvedValueOnce({ data: parts as AppIndex })
  await useAppStore().appIndex({ reset: true })
}

beforeEach(() => {
  setActivePinia(createPinia())
  call.mockReset()
})

// An empty text for a list means that nothing is left of it, so city and shops go; a list that is
// undefined removes nothing.
test.each([
  ['all is there', {}, {}],
  ['the platform is gone', { order_config: { source: [] } }, { source: '' }],
  ['one of two shops is gone', { access_shops: [shop(5), shop(8)] }, { shop_id: '5', shop_num: 1 }],
  ['both shops are gone', { access_shops: [shop(8)] }, { shop_id: '', shop_num: 0 }],
  [
    'the city is gone with them',
    { access_shops: '', shops_city: '' },
    { city: '', shop_id: '', shop_num: 0 },
  ],
  ['a part is missing', { access_shops: undefined, shops_city: undefined, order_config: undefined }, {}],
])('a stored filter where %s', async (_case, parts, changes) => {
  // Nothing is loaded yet, and lists that are still unknown must remove nothing.
  expect(withoutGone(all)).toEqual(all)
  await come({ ...index, ...parts })
  expect(withoutGone(all)).toEqual({ ...all, ...changes })
})

test('a filter that finds nothing is held against what there is now; a failure removes nothing', async () => {
  await come(index)
  const filters = reactive({ ...all })
  const changed = vi.fn()
  const { recheck } = effectScope().run(() => useStoredFilter(filters, changed))!
  call.mockRejectedValueOnce({ message: '网络开小差' })
  recheck()
  await nextTick()
  expect([filters, changed.mock.calls.length]).toEqual([all, 0])
  call.mockResolvedValueOnce({ data: { ...index, access_shops: [shop(3)] } })
  recheck()
  await vi.waitFor(() => expect(changed).toHaveBeenCalledOnce())
  expect(filters).toMatchObject({ shop_id: '3', shop_num: 1, source: 'velmora' })
})

test('a shop that another phone has just added can be chosen', async () => {
  await come(index)
  const filters = reactive({ ...all })
  const changed = vi.fn()
  effectScope().run(() => useStoredFilter(filters, changed))
  // Queued before the choice is made: shop 8 isn't in the loaded lists, so choosing it makes the
  // watcher ask for them again.
  call.mockResolvedValueOnce({ data: { ...index, access_shops: [...index.access_shops, shop(8)] } })
  Object.assign(filters, { shop_id: '8', shop_num: 1 })
  await vi.waitFor(() => expect(useAppStore().getAccessShops).toHaveLength(3))
  // The watcher of the lists runs once they have changed; it must find shop 8 and drop nothing.
  await nextTick()
  expect([filters.shop_id, withoutGone(filters).shop_id, changed.mock.calls]).toEqual(['8', '8', []])
})
