import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import { API_GOODS } from '@/config/settings'
import type { GoodsItem } from '@/types/goods'
import type { CatalogGoods } from '@/types/orderForm'
import { unbindShop } from './channelBinding'
import { lockGoods } from './goods'
import { signIn, startDemo } from './testing'

let world: Awaited<ReturnType<typeof startDemo>>
beforeEach(async () => void (world = await startDemo()))

const post = async <T = unknown>(path: string, fields: Record<string, string | number> = {}) =>
  (await $api.call<T>(API_GOODS + path, fields)).data as T
const list = async (fields: Record<string, string | number>) =>
  (await post<{ data: GoodsItem[] }>('/goods/list/', fields)).data
const priceIn = async (channel: number, id: GoodsItem['id']) =>
  (await post<GoodsItem[]>('/product/list/', { channel, page: 1, limit: 400 })).find(
    ({ relate_id }) => relate_id === id,
  )?.price

test('a new price holds in every online shop, unless the head office has locked the goods for the store', async () => {
  const [goods] = await list({ category: 0, page: 1 })
  const { skus } = (
    await $api.call<{ skus: { id: number }[] }>(`${API_GOODS}/goods/detail/`, { goods_id: goods!.id }, 'get')
  ).data!
  const change = (price: string) =>
    post('/goods/price/', {
      id: goods!.id,
      prices: JSON.stringify(skus.map(({ id }) => ({ id: String(id), price }))),
    })
  await change('18.50')
  expect([await priceIn(30100, goods!.id), await priceIn(30102, goods!.id)]).toEqual(['18.50', '18.50'])

  // A store's new price waits for the head office's approval.
  await signIn('dianzhang')
  await change('20')
  expect(await priceIn(30100, goods!.id)).toBe('18.50')
  lockGoods(world.merchants[0]!, '2002', goods!)
  await expect(change('21')).rejects.toMatchObject({ message: expect.stringContaining('锁定') })
})

test("an online shop's menu for orders has the prices of the catalogue, and nothing that was deleted there", async () => {
  const find = async (keyword: string) =>
    (
      await $api.call<{ data: CatalogGoods[] }>('/product/search/', { channel: 30100, keyword })
    ).data!.data.map(({ skus }) => skus!.map(({ price }) => price / 100))
  const change = (id: number, price: string) =>
    post('/goods/price/', { id, prices: JSON.stringify([{ id: id * 1000, price }]) })
  expect(await find('草莓云朵奶油蛋糕')).toEqual([[168, 208, 248]])
  await change(5001, '178')
  expect(await find('草莓云朵奶油蛋糕')).toEqual([[178, 208, 258]])
  const trend = await $api.call<[number[]]>(`${API_GOODS}/goods/priceTrend/`, { saasSkusId: 5001000 }, 'get')
  expect(trend.data![0].slice(-3)).toEqual([168, 168, 178])
  // The shop sells three kinds of what is one in the catalogue.
  await change(5003, '108')
  expect(await find('巴斯克芝士蛋糕')).toEqual([[108, 148, 188]])

  const products = await post<GoodsItem[]>('/product/list/', { channel: 30100, page: 1, limit: 400 })
  await post('/goods/deletes/', { ids: products.find(({ relate_id }) => relate_id === 5003)!.id })
  expect(await find('巴斯克芝士蛋糕')).toEqual([])
})

test('what a rule, lock or exemption was for is not listed as everything or nothing once it is gone', async () => {
  const merchant = world.merchants[0]!
  const rows = async (path: string) => JSON.stringify(await post(path, { page: 1 }))
  expect((await rows('/set/priceList/')) + (await rows('/set/lockList/'))).not.toContain('已删除')
  unbindShop(
    merchant,
    merchant.channels.find(({ id }) => id === 30300)!,
  )
  merchant.accounts = merchant.accounts.filter(({ id }) => String(id) !== '2003')
  expect(await rows('/set/priceList/')).toContain('"content":"已解绑店铺，')
  expect(await rows('/set/lockList/')).toContain('"account_names":"已删除"')
  expect(await rows('/set/accountList/')).toContain('"account_name":"已删除"')
})

test('goods and products share no id, and similar goods become one', async () => {
  const found = await post<{ data: GoodsItem[] }>('/import/list/', { goods_id: 5007, page: 1 })
  expect(found.data.length).toBeGreaterThan(0)
  await post('/goods/merge/', { goods: [5007, found.data[0]!.id].join() })
  await expect(post('/goods/merge/', { goods: `5007,${found.data[0]!.id}` })).rejects.toMatchObject({
    message: '商品不存在',
  })
})

test('each sales platform has a badge of its own on the goods that it sells', async () => {
  const [goods] = await list({ category: 0, page: 1 })
  const badges = goods!.channelDetail!.map(({ icon }) => icon)
  expect(badges.length).toBeGreaterThan(2)
  expect(new Set(badges).size).toBe(badges.length)
})

interface Bills {
  count: { total_price: string; total_order: number }
  data: { id: string; shop_name: string; total: number; total_fee: string }[]
}

test('a bill holds the orders that it counts, and only those who may see amounts see them, of their shops', async () => {
  const bills = (is_balance: number) => post<Bills>('/order/list/', { page: 1, pagesize: 999, is_balance })
  const all = await Promise.all([bills(0), bills(1)])
  for (const { count, data } of all) {
    expect(data.length).toBeGreaterThan(0)
    expect(data.reduce((sum, { total }) => sum + total, 0)).toBe(count.total_order)
    for (const { id, total } of data)
      expect(await post('/order/detail/', { id, page: 1, pagesize: 999 })).toHaveLength(total)
  }

  await signIn('dianzhang')
  const own = await bills(0)
  expect(new Set(own.data.map(({ shop_name }) => shop_name)).size).toBe(2)
  expect(own.count.total_order).toBeLessThan(all[0].count.total_order)
  await signIn('dianyuan')
  for (const path of ['/order/today/', '/order/count/', '/order/list/', '/order/detail/'])
    await expect(post(path)).rejects.toMatchObject({ message: '您没有查看金额的权限' })
})
