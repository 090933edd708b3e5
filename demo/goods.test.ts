/*
 * Tests the goods catalogue, the products that online shops make of it, and what depends on both:
 * prices, menus, categories, print plans and bills. Catalogue goods and shop products have ids of
 * their own, and a product's `relate_id` leads back to its goods. Tests call the API as the
 * signed-in account, or change the fresh world directly where they need a state that a call
 * wouldn't give. `signIn` switches the account for all later calls of a test, so the order of
 * steps matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import { API_GOODS } from '@/config/settings'
import type { GoodsCategory, GoodsItem } from '@/types/goods'
import type { CatalogGoods } from '@/types/orderForm'
import type { PrintPlan } from '@/types/printer'
import { unbindShop } from './channelBinding'
import { sortingOf } from './channelGoods'
import { catalogueOf, categoryNames, lockGoods, productsOf, publish, takeOver } from './goods'
import { shopGroups } from './orderGoods'
import { shopGoods } from './seed/channelGoods'
import { signIn, startDemo } from './testing'

let world: Awaited<ReturnType<typeof startDemo>>
// `void` drops the result, because Vitest treats a function returned from `beforeEach` as a
// cleanup.
beforeEach(async () => void (world = await startDemo()))

const post = async <T = unknown>(path: string, fields: Record<string, string | number> = {}) =>
  (await $api.call<T>(API_GOODS + path, fields)).data as T
const list = async (fields: Record<string, string | number>) =>
  (await post<{ data: GoodsItem[] }>('/goods/list/', fields)).data
/**
 * Takes the id of the catalogue goods, not of the shop's product. The limit of 400 is meant to
 * fetch the shop's products in one page. Undefined means that the shop doesn't have the goods.
 */
const priceIn = async (channel: number, id: GoodsItem['id']) =>
  (await post<GoodsItem[]>('/product/list/', { channel, page: 1, limit: 400 })).find(
    ({ relate_id }) => relate_id === id,
  )?.price

test('a new price holds in every online shop, unless the head office has locked the goods for the store', async () => {
  const [goods] = await list({ category: 0, page: 1 })
  const { skus } = (
    await $api.call<{ skus: { id: number }[] }>(`${API_GOODS}/goods/detail/`, { goods_id: goods!.id }, 'get')
  ).data!
  // Sets all kinds of the goods to one price, so it doesn't matter which of them the product list
  // shows.
  const change = (price: string) =>
    post('/goods/price/', {
      id: goods!.id,
      prices: JSON.stringify(skus.map(({ id }) => ({ id: String(id), price }))),
    })
  await change('18.50')
  expect([await priceIn(30100, goods!.id), await priceIn(30102, goods!.id)]).toEqual(['18.50', '18.50'])

  // A store's new price waits for the head office's approval.
  await signIn('dianzhang')
  // This call succeeds, but the shops keep 18.50 for now. Only after the lock below is the change
  // itself refused.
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
  // Changes a single kind: the first one's id is the goods' id times 1000, such as 5001000 for
  // 5001.
  const change = (id: number, price: string) =>
    post('/goods/price/', { id, prices: JSON.stringify([{ id: id * 1000, price }]) })
  expect(await find('草莓云朵奶油蛋糕')).toEqual([[168, 208, 248]])
  await change(5001, '178')
  // Only the first kind was changed, from 168 to 178, yet the third follows it by the same 10,
  // from 248 to 258. The second has a price of its own and stays at 208.
  expect(await find('草莓云朵奶油蛋糕')).toEqual([[178, 208, 258]])
  const trend = await $api.call<[number[]]>(`${API_GOODS}/goods/priceTrend/`, { saasSkusId: 5001000 }, 'get')
  expect(trend.data![0].slice(-3)).toEqual([168, 168, 178])
  // The shop sells three kinds of what is one in the catalogue.
  await change(5003, '108')
  // One catalogue price yields all three here: 108, then 40 more for each larger kind.
  expect(await find('巴斯克芝士蛋糕')).toEqual([[108, 148, 188]])

  const products = await post<GoodsItem[]>('/product/list/', { channel: 30100, page: 1, limit: 400 })
  // This is the id of the shop's product, so the goods stay in the catalogue while the shop's menu
  // loses them.
  await post('/goods/deletes/', { ids: products.find(({ relate_id }) => relate_id === 5003)!.id })
  expect(await find('巴斯克芝士蛋糕')).toEqual([])
})

test("an online shop's menu keeps the names of goods that are merged, and has those once that are imported again", async () => {
  const merchant = world.merchants[0]!
  const menu = () =>
    shopGroups({ merchant, root: 'main' }, '30100').flatMap(({ goods }) => goods.map(({ name }) => name))
  const before = menu()
  await post('/goods/merge/', { goods: '5006,5002' })
  expect(menu()).toEqual(before)

  // Looked up before its goods are deleted, while `relate_id` still leads to it.
  const product = productsOf(merchant, 30100).find(({ relate_id }) => relate_id === 5003)!
  await post('/goods/deletes/', { ids: 5003 })
  takeOver(merchant, 30100, product)
  // Imported goods may stand elsewhere in the menu, so only the names are compared. Sorting keeps
  // duplicates, so a name listed twice would show.
  expect(menu().toSorted()).toEqual(before.toSorted())
  // `relate_id` is read after the import. The goods and the product both have to go before the
  // name leaves the menu.
  await post('/goods/deletes/', { ids: product.relate_id })
  await post('/goods/deletes/', { ids: product.id })
  expect(menu()).not.toContain(product.name)
})

test('an online shop has its categories in the order of the catalogue, and their ids stay', async () => {
  const merchant = world.merchants[0]!
  const { categories, goods } = catalogueOf(merchant)
  const ask = () => post<GoodsCategory[]>('/product/category/', { channel: 30100 })
  const before = await ask()
  const own = categories.map(({ name }) => name)
  const names = before.map(({ parent }) => parent.name)
  expect(names.slice(0, 3)).toEqual(own.slice(0, 3))
  expect(names.at(-1)).toBe('平台自建商品')
  const drink = goods.findLast(({ name }) => name.endsWith('拿铁'))!
  publish(merchant, [drink], [30100])
  // Publishing one more drink must change neither the order nor any id, since an open page keeps
  // asking by the ids that it got.
  expect(await ask()).toEqual(before)

  // Staff sort the categories: the open page still asks for the one that it shows.
  const { parent } = before[0]!
  // Reverses the catalogue's own array in place, as if staff had moved the first category to the
  // end.
  categories.reverse()
  const products = () => post<GoodsItem[]>('/product/list/', { channel: 30100, page: 1, category: parent.id })
  expect((await products())[0]!.name).toContain('蛋糕')
  expect((await ask()).findIndex((each) => each.parent.id === parent.id)).toBeGreaterThan(3)
})

// The first number picks the merchant. Places are category names from the outside in, joined by a
// space; the croissant's has just one level. "满天星小束" shows where a flower without a category of
// its own goes.
test.each([
  [0, '杨枝甘露', '饮品 果茶'],
  [0, '芒果拿铁', '饮品 咖啡'],
  [0, '蓝莓牛乳茶', '饮品 牛乳'],
  [0, '巴斯克芝士蛋糕', '下午茶 切块蛋糕'],
  [0, '草莓慕斯蛋糕', '生日蛋糕 慕斯蛋糕'],
  [0, '海盐可颂', '面包与欧包（每日现烤）'],
  [1, '香水百合 6枝', '鲜花花束 百合'],
  [1, '红色玫瑰花束', '鲜花花束 玫瑰'],
  [1, '开业大吉花篮（一对）', '花篮花盒 花篮'],
  [1, '满天星小束', '鲜花花束 其他鲜花'],
])('merchant %i: %s stands in %s', (at, name, place) => {
  const merchant = world.merchants[at]!
  const goods = catalogueOf(merchant).goods.find((each) => each.name === name)!
  expect(categoryNames(merchant, goods).join(' ')).toBe(place)
})

test('what is sold by the piece costs more in larger packs, drinks the same in each kind', async () => {
  const rows = shopGoods(world.merchants[0]!, 30100)
  // Each kind is a row of its own whose name begins with that of the goods, so a prefix finds them
  // all.
  const prices = (name: string) => rows.filter((row) => row.name.startsWith(name)).map(({ price }) => price)
  expect(prices('生日帽')).toEqual([200, 1000])
  // In hundredths: a piece costs 1500, and the packs 4 and 6 times as much. Cakes below rise by a
  // fixed 4000 per size instead, and drinks don't rise at all.
  expect(prices('海盐可颂')).toEqual([1500, 6000, 9000])
  expect(prices('桂花拿铁')).toEqual([1900, 1900, 1900])
  expect(prices('芒果千层蛋糕')).toEqual([13800, 17800, 21800])
})

test('a print plan counts its goods once, though several shops sell them', async () => {
  const plans = (await $api.call<PrintPlan[]>('/printer/plan/')).data!
  for (const { id, num, goods_num } of plans) {
    // A single shop's rows give the expected number. Adding up several shops would count the same
    // goods repeatedly.
    const own = sortingOf(world.merchants[0]!)
      .shops.get(30100)!
      .filter(({ plan }) => plan === id)
    expect([num, goods_num]).toEqual([own.length, own.length])
  }
})

test('what a rule, lock or exemption was for is not listed as everything or nothing once it is gone', async () => {
  const merchant = world.merchants[0]!
  // Replies are compared as text, so a label is found in whichever field it appears.
  const rows = async (path: string) => JSON.stringify(await post(path, { page: 1 }))
  // Makes sure that the label isn't there beforehand; otherwise finding it later would prove
  // nothing.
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
  // Goods and products go into one list of ids, with nothing to tell them apart. That works only
  // as long as the two never share an id.
  await post('/goods/merge/', { goods: [5007, found.data[0]!.id].join() })
  // The first merge left one of the two, so the same pair can't be found again.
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
  data: { id: string; shop_name: string; ctime: string; total: number; total_fee: string }[]
}

test('a bill holds the orders that it counts, and only those who may see amounts see them, of their shops', async () => {
  // A page size of 999 keeps all bills in one reply. With fewer, the sum over the rows would miss
  // part of `total_order`.
  const bills = (is_balance: number) => post<Bills>('/order/list/', { page: 1, pagesize: 999, is_balance })
  const all = await Promise.all([bills(0), bills(1)])
  for (const { count, data } of all) {
    expect(data.length).toBeGreaterThan(0)
    expect(data.reduce((sum, { total }) => sum + total, 0)).toBe(count.total_order)
    for (const { id, total, ctime } of data) {
      const orders = await post<{ pay_time: string }[]>('/order/detail/', { id, page: 1, pagesize: 999 })
      // Checks number and day at once: a bill with a `total` of 3 must list exactly three orders,
      // each paid on the date in its `ctime`.
      expect(orders.map(({ pay_time }) => pay_time.slice(0, 10))).toEqual(Array(total).fill(ctime))
    }
  }

  await signIn('dianzhang')
  const own = await bills(0)
  // This account sees the bills of two shops only, and the count must shrink with the rows rather
  // than still reveal the total of all shops.
  expect(new Set(own.data.map(({ shop_name }) => shop_name)).size).toBe(2)
  expect(own.count.total_order).toBeLessThan(all[0].count.total_order)
  await signIn('dianyuan')
  // Every endpoint that shows amounts has to refuse by itself, so each is called directly.
  for (const path of ['/order/today/', '/order/count/', '/order/list/', '/order/detail/'])
    await expect(post(path)).rejects.toMatchObject({ message: '您没有查看金额的权限' })
})
