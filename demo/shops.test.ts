/*
 * Deletes, moves and edits shops through the API and checks what becomes of their orders,
 * couriers, online shops and prices. A new demo is started for each test, and its first merchant
 * is read directly to see the effect. Much of it turns on sendFrom in shops.ts, which gives orders
 * their shop and measures the way again unless it has been travelled already.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { ShopDetail } from '@/types/shop'
import * as life from './orders'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { distance, type Position } from './seed/places'
import { signIn, startDemo } from './testing'
import { accountsOf, chargeOf } from './wallets'
import type { Merchant } from './world'

let merchant: Merchant

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
})

const save = (shop: Partial<ShopDetail>) => $api.call('/shop/submit/', { ...shop })

test('what a deleted shop had to do goes on without it', async () => {
  const order = merchant.orders.find(({ shop_id, id }) => shop_id === 301 && !id.startsWith('e'))!
  const count = merchant.orders.length
  // The spy lets pushes through and records them in order. No update_menu is expected, as other
  // shops remain after this deletion.
  const push = vi.spyOn(merchant, 'push')
  await $api.call('/shop/delete/', { id: 301 })
  expect(push.mock.calls.map(([{ type }]) => type)).toEqual(['update_account', 'notify'])
  const { data } = await $api.call('/order/detail/', { id: order.id }, 'get')
  expect(data).toMatchObject({ id: order.id, shop_name: expect.any(String) })
  // The same number of orders shows that they moved and were not deleted with the shop, while the
  // shop's own accounts are gone.
  expect([merchant.orders.length, accountsOf(merchant, 301)]).toEqual([count, []])
  expect(merchant.channels.some(({ shop_id }) => shop_id === 301)).toBe(false)
  await $api.call('/logisticService/getRechargeList/', { page: 1 })
  // slice gives a separate list, so the loop is not disturbed when removeShop replaces
  // merchant.shops. One shop is left, and since it still has orders and nowhere to send them, its
  // deletion is refused.
  for (const { id } of merchant.shops.slice(1)) await $api.call('/shop/delete/', { id })
  await expect($api.call('/shop/delete/', { id: merchant.shops[0]!.id })).rejects.toMatchObject({
    message: expect.stringContaining('请先添加其他门店'),
  })
})

test("a deleted shop's orders are sent from the shop that gets them, for the price of that way", async () => {
  const shop = merchant.shops.find(({ id }) => id === 301)!
  const order = (own: Partial<life.DemoOrder> = {}) => {
    const fresh = newOrder(merchant, createRandom('moved'), { is_picker: 0, is_subscribe: 0, ...own })
    // The way is set to 5 by hand, so an order that is measured again can be told from one that
    // keeps its old distance.
    life.receiveOrder(merchant, Object.assign(fresh, { shop_id: shop.id, delivery_distance: 5 }))
    life.confirmOrder(merchant, fresh)
    return fresh
  }
  const call = (tag = 'dada') => {
    const sent = order()
    life.dispatchOrder(merchant, sent, { tag, fee: 600 })
    return sent
  }
  // Four orders in different stages: without courier, called, accepted and, after the lines below,
  // collected by the courier. The fifth is fetched by the customer, so a courier's way does not
  // matter for it.
  const [idle, waiting, accepted, fetched] = [order(), call(), call(), call()]
  const collected = order({ is_picker: 1 })
  for (const each of [accepted, fetched]) life.acceptDelivery(merchant, each, { name: '周师傅', phone: '1' })
  life.pickUpOrder(merchant, fetched)
  await $api.call('/shop/delete/', { id: shop.id })
  const now = merchant.shops.find(({ id }) => id === idle.shop_id)!
  for (const each of [idle, waiting, accepted])
    expect(each.delivery_distance).toBe(distance(now, each as Position))
  // The courier of the one has already left and the other has no courier, so sendFrom changes
  // their shop but leaves the 5.
  expect([fetched, collected].map(({ delivery_distance }) => delivery_distance)).toEqual([5, 5])
  expect([waiting, accepted, fetched].map(({ status }) => status)).toEqual([
    'delivery',
    'pickup',
    'delivering',
  ])
  // The new shop changes the order's distance but not the agreed delivery: its charge stays 600
  // and its metres 5.
  for (const { deliveries } of [waiting, accepted, fetched])
    expect([chargeOf(deliveries[0]!).amount, deliveries[0]!.metres]).toEqual([600, 5])
})

test('aggregated couriers serve a shop in its own city only', async () => {
  const shop = merchant.shops[0]!
  // Orders that customers fetch are passed over by sendFrom, so one with a courier's way is needed
  // to see the distance change.
  const order = merchant.orders.find((each) => each.shop_id === shop.id && !each.is_picker)!
  const before = order.delivery_distance
  expect((await save({ ...shop, address_detail: '2楼' })).data).toEqual({ data: [] })
  expect(order.delivery_distance).toBe(before)
  // The Bund lies in Shanghai, so this save takes the shop to another city, and the reply then
  // names a courier service. The earlier save changed just the floor and named none.
  const moved = { ...shop, address: '外滩', gcj02_longitude: 121.49, gcj02_latitude: 31.24 }
  expect((await save(moved)).data).toMatchObject({ data: [{ tag: 'vmzb' }] })
  // changeShop writes into the same shop object, so shop already holds the new position here.
  expect(order.delivery_distance).toBe(distance(shop, order as Position))
})

test('only who may look after shops changes them', async () => {
  await signIn('dianzhang')
  await expect(save({ ...merchant.shops[0], title: '新' })).rejects.toMatchObject({
    message: '您没有该操作的权限',
  })
})
