/*
 * Checks what the stock store sends to the service and what it makes of the replies, with
 * `$api.call` mocked. A table goes through requests whose fields are renamed, joined or given
 * defaults on the way. The other tests follow the two pieces of state in the store: the record
 * that pages hand over, which is also looked for in storage, and the settings, which change only
 * through a load.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_STOCK } from '@/config/settings'
import { localStorage } from '@/utils/storage'
import { forgetMerchant } from '../merchant'
import { useStockStore } from './stock'

const call = vi.spyOn($api, 'call')
type Store = ReturnType<typeof useStockStore>

beforeEach(() => {
  // Must come before a store is made, because the store reads this record once, while it is being
  // set up.
  localStorage('orderSubmit', null)
  setActivePinia(createPinia())
  // Replies have null as data unless a test says otherwise, so a request resolves with its own
  // empty value.
  call.mockReset().mockResolvedValue({ errno: 1, data: null })
})

// Each row has the path, the request, the fields that must go out, the method and the result for a
// reply without data. Empty values turn into the default or '': the warehouse's id 0 is sent as
// '', while its missing status becomes 0.
test.each<[path: string, (store: Store) => Promise<unknown>, fields: object, method: string, empty: object]>([
  [
    '/report/Inout/',
    (store) => store.reportList({ field: 'Inout', warehouse_id: 7 }),
    { warehouse_id: 7, start_time: '', end_time: '', page: '1' },
    'get',
    [],
  ],
  [
    '/stock/detail/',
    (store) => store.stockDetail({ id: 3, warehouse_id: 7 }),
    { id: 3, warehouse: 7, warehouse_id: 7 },
    'get',
    [],
  ],
  [
    '/order/checkSubmit/',
    (store) => store.checkSubmit({ params: '{}' }),
    { params: '{}', type: 'check' },
    'post',
    {},
  ],
  [
    '/warehouse/submit/',
    (store) => store.warehouseSubmit({ id: 0, name: '总仓' }),
    { id: '', name: '总仓', status: 0, source_id: '' },
    'post',
    {},
  ],
  ['/goods/sync/', (store) => store.goodsSync({ ids: 5, wids: [6, 7] }), { ids: 5, wids: '6,7' }, 'post', {}],
  [
    '/agreement/submit/',
    (store) => store.agreementSubmit({ id: 9, goods: [] }),
    { supplier_id: 9, goods: '[]' },
    'post',
    {},
  ],
])('asks %s', async (path, ask, fields, method, empty) => {
  expect(await ask(useStockStore())).toEqual(empty)
  // Exactly one call, with nothing but the named fields: `field: 'Inout'` ends up in the path and
  // isn't sent.
  expect(call).toHaveBeenCalledExactlyOnceWith(API_STOCK + path, fields, method)
})

test('a field that a request does not name is dropped, so the type check refuses it', async () => {
  const form = { id: 3, name: '面粉', colour: 'white' }
  // @ts-expect-error `colour` isn't named.
  await useStockStore().goodsSubmit(form)
  // `thumb` is named for this request but not given, so it goes out as an empty text.
  expect(call.mock.lastCall![1]).toMatchObject({ id: 3, name: '面粉', thumb: '' })
  expect(call.mock.lastCall![1]).not.toHaveProperty('colour')
})

test.each(['', {}, []])('a list that comes as %j has no rows', async (data) => {
  call.mockResolvedValue({ errno: 1, data })
  expect(await useStockStore().warehouseList()).toEqual([])
})

test('what is handed over stays until it is replaced or covered, and is no concern of the next merchant', () => {
  localStorage('orderSubmit', { params: { id: 501 }, goods: [{ id: 1 }] })
  const store = useStockStore()
  expect(store.orderSubmitData).toEqual({ params: { id: 501 }, goods: [{ id: 1 }] })
  // An empty text counts as not given, so the goods stay. The empty array below is truthy and does
  // replace them.
  store.setOrderSubmit({ goods: '' })
  expect(store.orderSubmitData.goods).toEqual([{ id: 1 }])
  store.setOrderSubmit({ goods: [] })
  expect(store.orderSubmitData).toEqual({ params: { id: 501 }, goods: [] })
  // With `cover` nothing is kept: `params` isn't given and becomes ''.
  store.setOrderSubmit({ cover: true, goods: [{ id: 2 }] })
  expect(store.orderSubmitData).toEqual({ params: '', goods: [{ id: 2 }] })
  // The stored copy is removed only once both parts are empty, and the goods are still filled
  // here.
  expect(localStorage('orderSubmit')).not.toBeNull()
  store.initSetting = { thumb_mode: 1 }
  // Runs the store's `onMerchantEnd` callback, which covers the record with nothing and empties
  // the settings.
  forgetMerchant()
  expect([store.orderSubmitData, store.initSetting]).toEqual([{ params: '', goods: '' }, {}])
  expect(localStorage('orderSubmit')).toBeNull()
})

test('a saved switch holds for all pages; a refused one changes nothing', async () => {
  const store = useStockStore()
  // Answers in the order of the calls: the save succeeds, the load after it fails, and the load
  // once the line is back brings '1'.
  call
    .mockResolvedValueOnce({ errno: 1 })
    .mockRejectedValueOnce({ message: '网络开小差' })
    .mockResolvedValueOnce({ errno: 1, data: { data: { thumb_mode: '1' } } })
  await store.settingSubmit({ field: 'thumb_mode', val: '1' })
  expect(call.mock.calls[0]![1]).toEqual({ field: 'thumb_mode', val: '1' })
  window.dispatchEvent(new Event('online'))
  // `isOn` turns the value into a number, so the text '1' counts as on.
  await vi.waitFor(() => expect(store.isOn('thumb_mode')).toBe(true))
  call.mockRejectedValueOnce({ errno: 0, message: '没有权限' })
  await expect(store.settingSubmit({ field: 'thumb_mode', val: '0' })).rejects.toMatchObject({
    message: '没有权限',
  })
  // `settingSubmit` doesn't write the value into `initSetting` itself, so there is nothing to take
  // back after a refusal.
  expect(store.isOn('thumb_mode')).toBe(true)
})
