import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { ShopDetail } from '@/types/shop'
import { signIn, startDemo } from './testing'
import { accountsOf } from './wallets'
import type { Merchant } from './world'

let merchant: Merchant

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
})

const save = (shop: Partial<ShopDetail>) => $api.call('/shop/submit/', { ...shop })

test('what a deleted shop had to do goes on without it', async () => {
  const order = merchant.orders.find(({ shop_id, id }) => shop_id === 301 && !id.startsWith('e'))!
  const count = merchant.orders.length
  const push = vi.spyOn(merchant, 'push')
  await $api.call('/shop/delete/', { id: 301 })
  expect(push.mock.calls.map(([{ type }]) => type)).toEqual(['update_account', 'notify'])
  const { data } = await $api.call('/order/detail/', { id: order.id }, 'get')
  expect(data).toMatchObject({ id: order.id, shop_name: expect.any(String) })
  expect([merchant.orders.length, accountsOf(merchant, 301)]).toEqual([count, []])
  expect(merchant.channels.some(({ shop_id }) => shop_id === 301)).toBe(false)
  await $api.call('/logisticService/getRechargeList/', { page: 1 })
  for (const { id } of merchant.shops.slice(1)) await $api.call('/shop/delete/', { id })
  await expect($api.call('/shop/delete/', { id: merchant.shops[0]!.id })).rejects.toMatchObject({
    message: expect.stringContaining('请先添加其他门店'),
  })
})

test('aggregated couriers serve a shop in its own city only', async () => {
  const [shop] = merchant.shops
  expect((await save({ ...shop, address_detail: '2楼' })).data).toEqual({ data: [] })
  const moved = { ...shop, address: '外滩', gcj02_longitude: 121.49, gcj02_latitude: 31.24 }
  expect((await save(moved)).data).toMatchObject({ data: [{ tag: 'vmzb' }] })
})

test('only who may look after shops changes them', async () => {
  await signIn('dianzhang')
  await expect(save({ ...merchant.shops[0], title: '新' })).rejects.toMatchObject({
    message: '您没有该操作的权限',
  })
})
