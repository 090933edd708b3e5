/*
 * Follows a new merchant from sign-up to the first orders, goods, chats and stock items. Before
 * each test a new world is made and fetch is replaced by the demo's, so calls through $api are
 * answered from that world. signUp registers the account, stores its token for later calls and
 * returns the merchant; most tests then complete the shop or bind an online shop. They check the
 * replies as well as the merchant's own data, which they read directly from the world.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_IM, API_STOCK } from '@/config/settings'
import type { SignInReply } from '@/store/session'
import type { ShopDetail } from '@/types/shop'
import type { MenuData } from '@/types/my'
import type { CatalogGoods } from '@/types/orderForm'
import { service } from '@/utils/service'
import { bindShop } from './channelBinding'
import { customerWrites } from './chats'
import { createDemo } from './demo'
import { demoFetch } from './fetch'
import { addGoods, catalogueOf, publish } from './goods'
import { invoicesOf } from './invoices'
import { ownGoods, shopGroups } from './orderGoods'
import { createRandom } from './random'
import { newSku } from './seed/goodsCatalogue'
import { newOrder } from './seed/orders'
import { seedReviewWork } from './seed/reviews'
import { seedStock } from './seed/stock'
import { showOnlineShop } from './shops'
import { createWorld, type World } from './world'

let world: World
const account = { merchant_name: '小满茶铺', mobile: '13912340000', code: '123456' }
const place = {
  merchant_name: '小满茶铺',
  category: 'kafei',
  use_gcj02: 1,
  gcj02_longitude: 120.2,
  gcj02_latitude: 30.2,
  map_address: '星光国际',
  address: '2幢101',
}
/**
 * Unwraps the data of a reply. A refused call rejects, which the tests of refusals rely on.
 */
const call = async <T>(path: string, fields = {}) => (await $api.call<T>(path, fields)).data!

async function signUp() {
  const { token, accountInfo } = await call<SignInReply>('/register/registerBase/', account)
  // Must come before any further call, which is then made in the name of this merchant.
  service.setAccountInfo({ ...accountInfo, token })
  // Relies on registration adding the merchant at the end of the list.
  return world.merchants.at(-1)!
}

beforeEach(() => {
  // The same mobile number is registered in each test, and a world that already knew it would
  // refuse the sign-up with 1001.
  world = createWorld()
  vi.stubGlobal('fetch', demoFetch(createDemo(world)))
})

test('the service reminds a new merchant of what is missing', async () => {
  const merchant = await signUp()
  const status = async () =>
    (await call<{ check_merchant_status: object }>('/app/index/', { _q: 'version' })).check_merchant_status
  expect(await status()).toEqual({ shop: 0, channel: 0, logistic: 0 })
  await call('/register/completeShop/', place)
  await call('/register/ignoreStatus/')
  // The channel counts as settled although no online shop has been bound.
  expect(await status()).toEqual({ shop: 1, channel: 1, logistic: 0 })
  expect(merchant.info.category).toBe('kafei')
})

test('what had no answer can be sent again: a number has one account, a sign-up one shop', async () => {
  const merchant = await signUp()
  // The refusal comes before signUp stores a token, so the calls below still belong to the first
  // account.
  await expect(signUp()).rejects.toMatchObject({ errno: 1001 })
  const first = await call<ShopDetail>('/register/completeShop/', place)
  // Sending the form again changes the shop that exists: the id stays, the address becomes the new
  // one.
  const second = await call<ShopDetail>('/register/completeShop/', { ...place, address: '3幢' })
  expect([second.id, merchant.shops.length, merchant.shops[0]!.address_detail]).toEqual([first.id, 1, '3幢'])
})

test.each([
  ['/register/registerBase/', { ...account, code: '000000' }, '验证码错误'],
  ['/register/registerBase/', { ...account, mobile: '139' }, '手机号格式不正确'],
  ['/register/completeShop/', { ...place, merchant_name: '' }, '请输入门店名称'],
  ['/register/completeShop/', { ...place, category: '' }, '请选择经营类型'],
  ['/register/getChannelList/', { shop_id: 301 }, '请先完善门店信息'],
])('%s refuses %o', async (path, fields, message) => {
  // The number is taken from here on. The first row therefore also shows that a wrong code is
  // reported ahead of a number in use.
  await signUp()
  await expect(call(path, fields)).rejects.toMatchObject({ message })
})

test('a newcomer finds no records that others made', async () => {
  const merchant = await signUp()
  await call('/register/completeShop/', place)
  expect(invoicesOf(merchant)).toEqual([])
  expect(await call('/account/deviceHistory/')).toHaveLength(1)
  expect(await call('/merchant/getChainMerchantList/')).toMatchObject({ data: [] })
  expect(ownGoods(merchant)).toEqual([])
  const { id } = addGoods(merchant, { name: '桂花乌龙', skus: [newSku(0, '大杯', 18)] })
  // newSku is given yuan and the goods hold fen: 18 becomes 1800.
  expect(ownGoods(merchant)).toMatchObject([{ id, skus: [{ name: '大杯', price: 1800 }] }])
  expect(merchant.part(seedReviewWork)).toMatchObject({ templates: [], tags: [] })
  const { task_center } = await call<MenuData>('/merchant/menuData/')
  expect(task_center).toMatchObject([{ flag: 'monitor', status: 1 }])
  bindShop(world, merchant, { tag: 'velmora', name: '小满茶铺', source_id: '9101' })
  const { category_name } = showOnlineShop(merchant, merchant.channels[0]!)
  // The online shop takes its category from the kind chosen at sign-up, kafei.
  expect(category_name).toBe('咖啡饮品')
  // A merchant without past orders can't have a returning customer.
  expect(newOrder(merchant, createRandom('first')).order_tags.map(({ abbr }) => abbr)).not.toContain('老客')
})

test('who binds no online shop enters orders all the same', async () => {
  const merchant = await signUp()
  await call('/register/completeShop/', place)
  await call('/register/ignoreStatus/')
  const [shop] = merchant.shops
  // The address fields come from the shop's own place. An id of 0 makes a new order, and a
  // channel_id of 0 says that no online shop is behind it.
  const order = {
    ...place,
    id: 0,
    shop_id: shop!.id,
    channel_id: 0,
    delivery_type: 0,
    delivery_time: 0,
    delivery_end: 0,
    real_name: '周小满',
    phone: '13812345678',
    total_price: 0,
  }
  const { id } = await call<{ id: string }>('/order/edit/', order)
  // With an id, the same path edits: the list below must still hold a single order, with the new
  // name.
  await call('/order/edit/', { ...order, id, real_name: '许一诺' })
  expect(merchant.orders).toMatchObject([{ id, real_name: '许一诺', channel_id: 0, is_hand: 1 }])
  const detail = await $api.call('/order/detail/', { id }, 'get')
  expect(detail.data).toMatchObject({ fee: { user_fee: 0 }, invoice_title: '' })
  const { data } = await $api.call('/analyze/channel/', {}, 'get')
  // Orders with channel_id 0 are gathered under this label in the channel report.
  expect(data).toMatchObject([{ order_number: 1, list: [{ channel_name: '手工订单' }] }])
})

test('customers write to an online shop that no dispatch shop serves yet', async () => {
  const merchant = await signUp()
  // The shop form was not sent, so the merchant has no dispatch shop at this point.
  bindShop(world, merchant, { tag: 'velmora', name: '小满茶铺', source_id: '9101' })
  const { user_id } = customerWrites(merchant)
  expect(await call(`${API_IM}/App/GetUserList/`)).toMatchObject([{ id: user_id, is_reply: 0 }])
})

test.each(['kafei', 'kuaican', 'chaoshi', ''])(
  'a new merchant of the kind "%s" sells no cakes',
  async (category) => {
    const merchant = await signUp()
    // Who leaves the sign-up and adds the shop later doesn't tell the kind.
    if (category) await call('/register/completeShop/', { ...place, category })
    else await call('/shop/submit/', { ...place, title: '小满茶铺' })
    const { id } = bindShop(world, merchant, { tag: 'velmora', name: '小满茶铺', source_id: '9101' })
    const menu = shopGroups({ merchant, root: 'main' }, String(id)).flatMap(({ goods }) => goods)
    const sold = new Set(menu.map(({ name }) => name))
    const random = createRandom('menu')
    // Sixty orders from one seed are enough for each item on the menu to turn up at least once,
    // which the comparison of the two sets needs.
    const orders = Array.from({ length: 60 }, () => newOrder(merchant, random))
    const ordered = new Set(orders.flatMap(({ goods }) => goods.map(({ goods_name }) => goods_name)))
    // Equal sets work both ways: nothing is ordered that the shop doesn't sell, and nothing on the
    // menu is left unsold.
    expect(ordered).toEqual(sold)
    expect(JSON.stringify([menu, orders])).not.toMatch(/蛋糕|花束/)
  },
)

test('what a new merchant publishes to an online shop can be chosen there for an order', async () => {
  const merchant = await signUp()
  await call('/register/completeShop/', place)
  const { id } = bindShop(world, merchant, { tag: 'velmora', name: '小满茶铺', source_id: '9101' })
  const skus = [newSku(0, '中杯', 16), newSku(0, '大杯', 18)]
  // The goods below name category 1, which a new merchant's catalogue has to be given first.
  catalogueOf(merchant).categories.push({ id: 1, name: '热销', child: [] })
  const goods = addGoods(merchant, { name: '生椰拿铁', category_id: '1', skus })
  const find = async () => {
    const { data } = await $api.call<{ data: CatalogGoods[] }>('/product/search/', {
      channel: id,
      keyword: '生椰拿铁',
    })
    return data!.data
  }
  // The shop sells its own goods of that name, in a category of the same name.
  const [former] = await find()
  publish(merchant, [goods], [id])
  const sizes = [
    { name: '中杯', price: 1600 },
    { name: '大杯', price: 1800 },
  ]
  // The published goods come first and the shop's former ones stay. The array must match in
  // length, so a duplicate would fail here.
  expect(await find()).toMatchObject([{ id: goods.id, goods_channel_id: String(id), skus: sizes }, former])
})

test('a new merchant has the category to which stock items fall back', async () => {
  const merchant = await signUp()
  const item = { name: '乌龙茶', category_id: 99 }
  await call(`${API_STOCK}/goods/submit/`, item)
  // Exactly one item is expected: the stock starts empty, and the item keeps the category 99 it
  // was sent with.
  expect(merchant.part(seedStock).items).toMatchObject([item])
})

test('a shop far from all places has customers, too', async () => {
  const merchant = await signUp()
  await call('/register/completeShop/', { ...place, gcj02_longitude: 87.6, gcj02_latitude: 46.5 })
  bindShop(world, merchant, { tag: 'velmora', name: '小满茶铺', source_id: '9101' })
  // The distance is in metres, so the customer lives within 6 km of the shop.
  expect(newOrder(merchant, createRandom('far')).delivery_distance).toBeLessThan(6000)
})
