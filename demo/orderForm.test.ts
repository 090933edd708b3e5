/*
 * Checks the order form from request to stored order: creating, changing, merged orders, the
 * choice of a shop and the refusals. `typed` builds a complete valid form, from which a test
 * overrides what it is about; `save` sends it and returns the order's id, and `forForm` reads the
 * order back as the form would get it. Events that the merchant would push are caught in `pushed`,
 * which `beforeEach` empties along with restarting the demo.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import type { Order } from '@/types/order'
import type { OrderDetail } from '@/types/orderDetail'
import { listOf } from '@/utils/data'
import { sourceId } from './orderDetail'
import { dispatchOrder, EDITED } from './orders'
import { places } from './seed/places'
import { startDemo } from './testing'
import type { Merchant } from './world'

let merchant: Merchant
const pushed: unknown[] = []

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
  pushed.length = 0
  // The spy belongs to one merchant object, so it is set again after each start. It replaces the
  // real `push` and keeps just the event of each payload.
  vi.spyOn(merchant, 'push').mockImplementation((payload) => void pushed.push(payload.event))
})

/**
 * Two at 13800 make the 27600 that `typed` sends as `total_price`; the form is refused if the two
 * don't agree.
 */
const cake = { name: '芒果千层蛋糕 6寸', sku_id: 12, source_id: '7301', goods_price: 13800, number: 2 }
const placeNamed = (name: string) => places.find((place) => place.name === name)!

/** What the order form sends of a new order. */
const typed = (own: object = {}) => ({
  id: 0,
  shop_id: 301,
  channel_id: merchant.channels[1]!.id,
  delivery_type: 0,
  delivery_time: 1_800_000_000,
  delivery_end: 1_800_003_600,
  real_name: '周小满',
  phone: '13812345678_12',
  map_address: '文华苑',
  address: '3幢1201',
  gcj02_longitude: placeNamed('文华苑').gcj02_longitude,
  gcj02_latitude: placeNamed('文华苑').gcj02_latitude,
  use_gcj02: 1,
  goods: JSON.stringify([cake]),
  total_price: 27600,
  extra: '生日快乐,,,',
  auto_confirm: 0,
  ...own,
})
/**
 * The cast only satisfies the type of `$api.call`; it converts none of the numbers in the form.
 */
const save = async (fields: object, root = '') =>
  (await $api.call<{ id: string }>(`${root}/order/edit/`, fields as Record<string, string>)).data!.id
const forForm = async (id: string, root = '') =>
  (await $api.call<Record<string, unknown>>(`${root}/order/getEditDetail/`, { id }, 'get')).data!

test('a landline may have a dash', async () => {
  const id = await save(typed({ phone: '0571-88881234_801' }))
  expect(merchant.orders.find((order) => order.id === id)).toMatchObject({ phone: '0571-88881234_801' })
})

test('an order that came without a number can be changed', async () => {
  // `forForm` is called without a root here, so the order has to come from the main back end.
  const order = merchant.orders.find(({ id }) => id[0] !== 'e')!
  order.phone = ''
  expect((await forForm(order.id)).phone).toBeFalsy()
})

test('an order by hand comes into the list like any other, and can be changed again', async () => {
  const id = await save(typed())
  // With `auto_confirm` 0 the order stops at `created`, so no further event may follow.
  expect(pushed).toEqual(['created'])
  const { data } = await $api.call<OrderDetail>('/order/detail/', { id }, 'get')
  expect(data).toMatchObject({
    status: 'created',
    is_hand: 1,
    real_name: '周**',
    total_price: 27600,
    tablet: '生日快乐',
  })
  expect(data!.goods).toEqual([expect.objectContaining({ ...cake, goods_name: cake.name })])

  const given = await forForm(id)
  // What is taken out here comes back in another form or isn't compared; the rest, `same`, has to
  // return unchanged.
  const {
    id: _id,
    phone,
    extra: _extra,
    goods: _goods,
    use_gcj02: _system,
    auto_confirm: _auto,
    ...same
  } = typed()
  // `address` is also part of `same`, so the masked value must come after the spread to win.
  expect(given).toMatchObject({
    ...same,
    phone: '138****5678,12',
    address: '3幢***',
    unencrypted_phone: phone,
  })

  // Data that the form got masked comes back masked, and must not replace the real data.
  await save({
    ...typed({ id, phone: '138****5678_12', address: '3幢***', real_name: '周先生', auto_confirm: 1 }),
  })
  // The masked phone is recognised because it equals what `showDetail` gives, with "_" before the
  // extension rather than the comma of the form's reply. The name isn't compared that way and is
  // simply replaced.
  const order = merchant.orders.find((each) => each.id === id)!
  expect(order).toMatchObject({ phone, address: '3幢1201', real_name: '周先生', status: 'confirm' })
})

test('an order of the second back end is changed there, with the "e" in its id', async () => {
  const order = merchant.orders.find(({ id, status }) => id.startsWith('e') && status === 'confirm')!
  const id = order.id.slice(1)
  expect((await forForm(id, API_ELEME)).id).toBe(order.id)
  // The id goes out without its "e", but the reply holds the stored id with it.
  expect(await save(typed({ id }), API_ELEME)).toBe(order.id)
  // Of what the goods cost now, the platform keeps its share.
  expect([order.real_name, order.is_hand, order.balance_price]).toEqual(['周小满', 0, 22632])
})

test('what a merged order bundles moves together, whichever of them is changed', async () => {
  const whole = merchant.orders.find(({ parts }) => parts)!
  const [one, other] = whole.parts!
  // A single order of the bundle reports `is_group` 1, because `editDetail` reads it from the
  // whole.
  const { is_group, unencrypted_phone: phone } = await forForm(one!.id)
  expect(is_group).toBe(1)
  const { real_name } = other!
  await save(typed({ id: one!.id, phone }))
  expect(whole.map_address).toBe('文华苑')
  // The address moves with the other order, but the customer's name there stays its own.
  expect(other).toMatchObject({ map_address: '文华苑', real_name })
  expect(whole.goods.filter(({ order_id }) => order_id === one!.id)).toMatchObject([
    { goods_name: cake.name },
  ])
  // The list shows the customer of the first one.
  expect(whole.real_name).toBe('周小满')

  // From the page with the couriers' prices, all of them are changed at once.
  const lines = (await forForm(whole.id)).goods as (typeof cake & { goods_name: string })[]
  // Lines come back with `goods_name`, while saving requires `name`. Spreading the line keeps its
  // `order_id`, by which `changeParts` gives it back to the right order.
  const goods = lines.map((line, index) => ({
    ...line,
    name: line.goods_name,
    number: index ? line.number : 1,
  }))
  const total_price = goods.reduce((sum, line) => sum + line.goods_price * line.number, 0)
  await save(typed({ id: whole.id, real_name: '周小鱼', goods: JSON.stringify(goods), total_price }))
  // One cake at 13800 leaves 11316, which is 82%, the same share as 22632 of 27600 in the test
  // above.
  expect(one).toMatchObject({ real_name: '周小鱼', goods: [{ number: 1 }], balance_price: 11316 })
  expect(whole.goods).toHaveLength(goods.length)
  expect(whole.balance_price).toBe(whole.parts!.reduce((sum, part) => sum + part.balance_price, 0))
})

test('a merged order is found by what is known of any order in it, and its state is theirs', async () => {
  const whole = merchant.orders.find(({ parts }) => parts)!
  const [, part] = whole.parts!
  // The second order gets a name and phone of its own, so a match on them can't come from the
  // first one, whose customer the list shows.
  Object.assign(part!, { real_name: '欧阳小鹿', phone: '13912345678' })
  const root = whole.id.startsWith('e') ? API_ELEME : ''
  for (const keyword of [part!.id, sourceId(part!), '13912345678', '5678', '欧阳小鹿']) {
    const { data } = await $api.call<Order[]>(`${root}/order/search/`, { keyword, page: 1 }, 'get')
    expect(
      listOf(data).map(({ id }) => id),
      keyword,
    ).toContain(whole.id)
  }
  expect(whole.parts!.map(({ shop_id, address }) => [shop_id, address])).toEqual(
    whole.parts!.map(() => [whole.shop_id, whole.address]),
  )
  dispatchOrder(merchant, whole, { tag: 'dada' })
  // Only the whole was dispatched, yet the single order must show the new status. Likewise, the
  // edit below is logged on the whole.
  expect((await forForm(part!.id)).status).toBe('delivery')
  await save(typed({ id: part!.id }))
  expect(whole.log.at(-1)!.text).toBe(EDITED)
})

test('without a named shop the nearest one sends the order', async () => {
  const { gcj02_longitude, gcj02_latitude } = placeNamed('星光国际')
  // Shop 0 counts as not named, so `wayOf` sorts the account's shops by distance and takes the
  // first.
  const id = await save(typed({ shop_id: 0, gcj02_longitude, gcj02_latitude }))
  expect((await forForm(id)).shop_id).toBe(303)
})

// Each row spoils one aspect of an otherwise valid form, so the refusal comes from the check that
// it is about. The first sends a place beyond the 10,000 metres allowed from shop 301.
test.each<[string, object, string]>([
  ['out of reach', placeNamed('静安雅苑'), '公里的配送范围'],
  ['no place', { gcj02_longitude: 0 }, '请选择顾客地址'],
  ['a masked phone of nobody', { phone: '138****5678' }, '请填写完整的顾客电话和地址'],
  ['no name', { real_name: '' }, '请填写顾客姓名'],
  ['an end before the start', { delivery_end: 1 }, '送达时间不正确'],
  ['a wrong sum', { total_price: 1 }, '商品总价不正确'],
  ['another order', { id: 'e1' }, '订单不存在'],
])('refuses what the service would: %s', async (_what, own, message) => {
  // Part of the message is enough, as the one about reach also contains the shop and the distance.
  await expect(save(typed(own))).rejects.toMatchObject({ message: expect.stringContaining(message) })
  expect(pushed).toEqual([])
})

test('who collects an order needs no address', async () => {
  const { map_address, address, gcj02_longitude, ...rest } = typed({ delivery_type: 1 })
  expect([map_address, address, gcj02_longitude]).toHaveLength(3)
  // A delivered order is stored with `delivery_type` 1 as well but is shown as 0, so the 1 here
  // comes from `is_picker`.
  expect((await forForm(await save(rest))).delivery_type).toBe(1)
})
