/*
 * Runs the courier settings of one shop through the API client and the page's store, with the demo
 * answering. Each test starts a fresh demo, so nothing that one saves reaches the next. Changes go
 * in through calls, or straight into `merchant`, the object that the demo answers from. They are
 * then checked with another call, which shows that a change was stored and not just accepted.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import { changedSince, select, selectedIds } from '@/pages/setting/logistic/default/parts/selection'
import { useLogisticStore } from '@/store/modules/logistic'
import type { DispatchContext } from '@/types/delivery'
import { listOf } from '@/utils/data'
import type {
  ProviderSetting,
  SettingGroup,
  SettingItem,
  SettingOption,
  SortMode,
} from '@/types/logisticSetting'
import { bindProvider } from './logisticBinding'
import { confirmOrder, receiveOrder } from './orders'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { startDemo } from './testing'
import type { Merchant } from './world'

const SHOP = 302
let merchant: Merchant

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
})

const post = async <T>(path: string, fields: Record<string, string | number>) =>
  (await $api.call<T>(`/logistic/${path}/`, { shop_id: SHOP, ...fields })).data!

test('a service that is booked for every order is ticked in the next dispatch', async () => {
  const order = newOrder(merchant, createRandom('setting'), { channel_tag: 'eleme' })
  order.shop_id = SHOP
  receiveOrder(merchant, order)
  confirmOrder(merchant, order)
  async function direct() {
    const fields = { order_id: order.id }
    const { data } = await $api.call<DispatchContext>('/delivery/getSendInfo/', fields)
    // An empty array means that the courier isn't offered at all, so a missing entry fails the
    // comparisons below too.
    return data!.logistic!.flatMap((entry) =>
      'tag' in entry && entry.tag === 'shunfeng' ? [entry.is_direct] : [],
    )
  }
  expect(await direct()).toEqual([1])
  const tag = 'shunfeng'
  const { id } = await post<ProviderSetting>('settingData', { tag })
  // Saves two services at once. The dispatch later finds `extra_is_direct` above 0 and starts with
  // `is_direct: 2` instead of 1.
  const change = { id: id!, tag, field: 'extra_is_direct,extra_is_insure', val: '2,4' }
  expect(await post('ckSubmit', change)).toMatchObject({ success: false })
  await post('settingSubmit', change)
  expect(await post('ckSubmit', change)).toMatchObject({ success: true })
  expect(await direct()).toEqual([2])

  await expect(post('settingSubmit', { ...change, id: 1 })).rejects.toMatchObject({ errno: 0 })
  // `x` is no key of `providerSettingOf`, so the save is refused before anything is written.
  await expect(post('settingSubmit', { ...change, field: 'x' })).rejects.toMatchObject({ errno: 0 })
  // A new account doesn't have the settings of the old one.
  bindProvider(merchant, SHOP, tag)
  // Settings are stored under a key that contains the account id, so the new binding falls back
  // from 2 to 1.
  expect(await direct()).toEqual([1])
})

test.each([
  ['dangao', '蛋糕甜品'],
  ['xianhua', '鲜花绿植'],
  ['kafei', '餐饮美食'],
  ['chaoshi', '超市百货'],
])('the couriers of a merchant of the kind %s expect %s', async (category, name) => {
  // Must come before the call: the template is built from the category anew at each request.
  merchant.info.category = category
  const groups = await post<SettingGroup[]>('settingTpl', { tag: 'shunfeng' })
  const items = groups.flatMap(({ item }) => item as SettingItem[])
  const { options, value } = items.find(({ field }) => field === 'goods_type')!
  expect(listOf<SettingOption>(options).find((option) => option.value === value)).toMatchObject({ name })
})

test('an order of providers that no longer holds them all is refused', async () => {
  const modes = await post<SortMode[]>('getSortSetting', {})
  const ids = modes[2]!.items!.map((item) => item.id)
  // With one id left out, the list is shorter than the shop's accounts, and custom mode needs them
  // all.
  await expect(post('setSortSetting', { mode: 3, ids: ids.slice(1).join() })).rejects.toBeDefined()
  await post('setSortSetting', { mode: 3, ids: ids.toReversed().join() })
  const saved = await post<SortMode[]>('getSortSetting', {})
  expect(saved.map((mode) => mode.is_checked)).toEqual([false, false, true])
  expect(saved[2]!.items!.map((item) => item.id)).toEqual(ids.toReversed())
})

test('a save leaves alone what another phone has chosen meanwhile for other shops', async () => {
  /** Opens the page on a phone. The returned function chooses a courier company for a shop and saves. */
  async function open() {
    // A Pinia of its own gives each phone its own store. The store must be fetched right after,
    // since `useLogisticStore` takes whichever Pinia is active.
    setActivePinia(createPinia())
    const store = useLogisticStore()
    const shops = await store.getLogisticShops()
    const known = selectedIds(shops, 'is_erp')
    return (place: number) => {
      select(shops[place]!, shops[place]!.logistic[0]!, 'is_erp')
      return store.saveFlag(
        'is_erp',
        changedSince(known, shops, 'is_erp', () => false),
      )
    }
  }
  // Both phones load before either saves, so the second still has the first shop as it was before
  // `one(0)`. Sending its whole selection would undo that choice; sending only what differs from
  // `known` doesn't.
  const [one, other] = [await open(), await open()]
  await one(0)
  await other(1)
  const shops = await useLogisticStore().getLogisticShops()
  expect(selectedIds(shops, 'is_erp')).toEqual([shops[0]!.logistic[0]!.id, shops[1]!.logistic[0]!.id])
})
