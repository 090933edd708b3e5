/*
 * Runs the binding of online shops from end to end: calls go to the demo's back end as the client
 * sends them, binding pages are fetched by address, and the result is looked up in the `world`
 * behind both. The usual path is `relate`, which returns the address of a page with a ticket, then
 * `agree`, which answers that page, then a look at `merchant.channels` and `pushed`. The world,
 * its first merchant and the record of pushes are set up again before each test. `signIn` changes
 * the merchant or member of staff for whom later `$api` calls are made, so its place among the
 * calls matters.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { AppIndex } from '@/types/app'
import type { BindingPages, ChannelAuthInfo, OnlineShop } from '@/types/channel'
import { signIn, startDemo } from './testing'
import type { Merchant, World } from './world'

let world: World
let merchant: Merchant
/**
 * The types of the pushes, in order. The spies hold on to this one array, so it is emptied in
 * place and never replaced.
 */
const pushed: unknown[] = []

beforeEach(async () => {
  world = await startDemo()
  merchant = world.merchants[0]!
  pushed.length = 0
  // The spy takes the place of the real push and keeps just the type. It belongs to this merchant
  // object alone; a merchant added later needs a spy of its own.
  vi.spyOn(merchant, 'push').mockImplementation(({ type }) => void pushed.push(type))
})

const get = async <T>(path: string, fields: Record<string, string>) =>
  (await $api.call<T>(path, fields, 'get')).data!
/**
 * `page` is the number of the way to bind. With '16' or '272', `bindShop` sets `source_key` to
 * CONFLICT_FREE; with an empty one it stays 0.
 */
const relate = (channel: string, page = '') => get<BindingPages>('/channel/relate/', { channel, page })
const control = (name: string, fields: Record<string, string>) =>
  fetch(`${location.origin}/demo/control/${name}`, { method: 'POST', body: new URLSearchParams(fields) })

const read = async (url: string) => (await fetch(url)).text()
/** Sends the form of a binding page, and returns the address to which the reply leads. */
async function agree(url: string, shop = '') {
  // `shop` is written as tag and number, such as eleme/9101. It stays empty for unbinding, where
  // the page itself knows its shop.
  const query = new URLSearchParams({ ticket: new URL(url).searchParams.get('ticket')!, shop })
  const reply = await fetch(`${location.origin}/demo/site/bind/agree/?${query}`)
  // Without a location header this gives an empty text, which contains none of the expected ends.
  return reply.headers.get('location') ?? ''
}
/**
 * Reads `merchant.channels` anew at each call, because `unbindShop` puts a filtered copy in its
 * place and a kept array would go stale.
 */
const count = (tag: string) => merchant.channels.filter((shop) => shop.tag === tag).length

describe('on a platform’s page', () => {
  // The columns are the channel asked for, the way, the tag of the shop that gets bound, a part of
  // the address after it, and `source_key`. The tag can differ from the channel: velmora with way
  // 16 binds a shop of swiftbuy.
  test.each([
    ['velmora', '2', 'velmora', 'storemapsuccess', 0],
    ['velmora', '16', 'swiftbuy', 'storemapsuccess', 2],
    ['eleme', '2', 'eleme', 'tag=eleme', 0],
    ['weidian', '', 'weidian', 'channel/?tag=weidian', 0],
    ['weimob', '', 'weimob', '/bind/done/', 0],
  ])('%s, way "%s": the chosen shop of %s is bound once', async (channel, way, tag, end, source_key) => {
    const before = count(tag)
    const { url = '' } = await relate(channel, way)
    expect(await read(url)).toContain('青禾烘焙（城东店）')
    // Opening the page must change nothing; only the answer binds.
    expect([count(tag), pushed]).toEqual([before, []])

    expect(await agree(url, `${tag}/9101`)).toContain(end)
    expect(merchant.channels.at(-1)).toMatchObject({ tag, source_id: '9101', source_key })
    // A second answer binds nothing, neither the same shop again nor another one.
    expect(await agree(url, `${tag}/9101`)).toContain(end)
    expect(await agree(url, `${tag}/9102`)).not.toContain(end)
    // The exact list also proves that no other push went out: `bindShop` sends `update_menu` only
    // for a merchant's first shop, and tells of settings only when `is_eleme` was still off.
    expect([count(tag), pushed]).toEqual([before + 1, ['channel_bind_success']])
  })

  test('a number that the phone has told names the shop, and no other can be had', async () => {
    // The same address is read before and after the number is told, so the page has to work out
    // its shops at each reading.
    const { url = '' } = await relate('ridavovov')
    const tell = (source_id: string) => get('/channel/doAuth/', { channel: 'ridavovov', source_id })
    await expect(tell('1')).rejects.toMatchObject({ message: '门店ID不存在，请核对后重试' })
    expect(await read(url)).toContain('没有可以授权的门店')
    await tell('9102')
    expect(await read(url)).not.toContain('城东店')
    // A shop that wasn't told is not bound, and the attempt doesn't use up the ticket: the next
    // answer on the same page still counts.
    await agree(url, 'ridavovov/9101')
    expect(count('ridavovov')).toBe(0)
    await agree(url, 'ridavovov/9102')
    expect(count('ridavovov')).toBe(1)
    // The first page has had its answer, so a new one is opened. Now 9102 is bound, and telling
    // its number is refused at once.
    await relate('ridavovov')
    await expect(tell('9102')).rejects.toMatchObject({ message: '该门店ID已授权' })
  })

  test('a shop is unbound, and can be bound again', async () => {
    const shop = merchant.channels.find(({ tag }) => tag === 'eleme')!
    // Asks for a new address each time, so that the second call shows that the shop's id is no
    // longer known.
    const release = async () =>
      (await $api.call<{ url: string }>('/channel/release/', { id: String(shop.id) })).data!.url
    expect(await agree(await release())).toContain('tag=eleme')
    expect(merchant.channels).not.toContain(shop)
    await expect(release()).rejects.toMatchObject({ message: '店铺不存在' })
    await agree((await relate('eleme', '16')).url!, `eleme/${shop.source_id}`)
    // The shop is a new object with a new id, but `bindShop` finds its number among the merchant's
    // first shops and takes `shop_id` from there.
    expect(merchant.channels.at(-1)).toMatchObject({ name: shop.name, shop_id: shop.shop_id })
  })

  test('the push can come late, and twice', async () => {
    await control('bindPush', { delay: '20', times: '2' })
    await agree((await relate('eleme')).url!, 'eleme/9101')
    // The answer has already come back, yet no push has: the client can't rely on the push
    // arriving first.
    expect(pushed).toEqual([])
    await vi.waitFor(() => expect(pushed).toHaveLength(2))
  })
})

describe('by number', () => {
  // The name is wrong on purpose. The bound shop must get its name by its number.
  const account = { channel_tag: 'doudian', account_id: '70001', shop_name: 'x' }

  test('the shop is the one with this number, whatever name came along', async () => {
    await get('/channel/doAuthTikTok/', { ...account, shop_id: '700103' })
    expect(merchant.channels.at(-1)).toMatchObject({ source_id: '700103', name: '青禾烘焙（万象城店）' })
  })

  // `holderOf` looks at other merchants only for numbers in `sharedShops`. For the rest it asks
  // just the merchant itself.
  test.each([
    ['doudian', '700104'],
    ['daojia', '364747_12852990'],
  ])('a shop on %s that another merchant has bound changes hands', async (channel, source_id) => {
    const other = world.merchants[1]!
    const shop = { channel, source_id }
    expect(await get('/channel/checkChannelExist/', shop)).toMatchObject({ channel: { merchant_id: '1002' } })
    await get('/channel/doUpdateAuth/', shop)
    // `moveShop` passes on only tag, number and name. The number isn't among this merchant's first
    // shops, so `shop_id` falls back to 0.
    expect(merchant.channels.at(-1)).toMatchObject({ tag: channel, source_id, shop_id: 0 })
    expect(other.channels.some((each) => each.tag === channel)).toBe(false)
  })

  test.each([
    ['364747', '12852991', 2],
    ['364747', '12852992', 3],
    ['364747', '12852990', 4],
    ['364748', '9101', 1],
  ])('JD Daojia answers for %s, %s with code %s', async (source_id, source_shop_id, code) => {
    const form = { channel: 'daojia', source_id, source_shop_id }
    const reply = await get<{ code: number; url?: string }>('/channel/checkDaoJiaAuth/', form)
    expect(reply.code).toBe(code)
    if (reply.url) await agree(reply.url, 'daojia/9101')
    if (code === 2) await get('/channel/doAuthDaojia/', form)
    // The merchant begins with one shop here. Code 1 leads to a page and code 2 to a direct call,
    // and both make it two; codes 3 and 4 bind nothing.
    expect(count('daojia')).toBe(code < 3 ? 2 : 1)
  })

  // 700104 can't simply be bound while another merchant has it; it takes `doUpdateAuth`, as above.
  // That call in turn refuses velmora, which isn't in `movable`, before it looks for a holder.
  test.each<[string, Record<string, string>, string]>([
    ['/channel/doAuthTikTok/', { ...account, account_id: '1', shop_id: '700103' }, '账户不存在或未授权'],
    ['/channel/doAuthTikTok/', { ...account, shop_id: '700201' }, '该账户下没有此门店'],
    ['/channel/doAuthTikTok/', { ...account, shop_id: '700104' }, '该门店ID已授权'],
    ['/channel/checkDaoJiaAuth/', { source_id: '1', source_shop_id: '1' }, '商家编号不存在'],
    ['/channel/doUpdateAuth/', { channel: 'velmora', source_id: '631100' }, '该平台不支持更改授权'],
    ['/channel/detail/', { id: '31100' }, '店铺不存在'],
  ])('%s refuses %o', async (path, fields, message) => {
    await expect(get(path, fields)).rejects.toMatchObject({ message: expect.stringContaining(message) })
  })
})

test('every merchant finds shops with his own name, and takes none from another by binding them', async () => {
  // Copies the lists, since `bindShop` pushes into the existing array and a comparison with itself
  // would always succeed.
  const bound = world.merchants.map(({ channels }) => [...channels])
  // The second newcomer binds the same numbers as the first, which works because they aren't
  // shared.
  for (const name of ['小满茶铺', '大满茶铺']) {
    const mobile = name === '小满茶铺' ? '13912340000' : '13912340001'
    const newcomer = world.addMerchant({ name, mobile })
    await signIn(mobile)
    const { data: shops } = await $api.call('/channel/getPlatShopList/', { source_id: '70001' })
    expect(shops).toMatchObject([{ value: '700101', name: `${name}（武林店）` }, {}, {}, { value: '700104' }])
    const shop = { channel: 'tiktok', source_id: '700101' }
    expect(await get('/channel/checkChannelExist/', shop)).toEqual({ status: 0 })
    await get('/channel/doAuthTikTok/', { channel_tag: 'tiktok', account_id: '70001', shop_id: '700101' })
    const daojia = { source_id: '364747', source_shop_id: '12852993' }
    expect(await get('/channel/checkDaoJiaAuth/', daojia)).toEqual({ code: 2 })
    await get('/channel/doAuthDaojia/', daojia)
    await agree((await relate('velmora')).url!, 'velmora/9101')
    // The order is that of the three bindings above, as each new shop goes to the end.
    const names = ['武林店', '丰潭路店', '城东店'].map((place) => `${name}（${place}）`)
    expect(newcomer.channels.map((each) => each.name)).toEqual(names)
  }
  expect(world.merchants.slice(0, 2).map(({ channels }) => channels)).toEqual(bound)
})

test('the first shop on 饿了么 brings its orders into the list, also on phones that are signed in', async () => {
  const newcomer = world.addMerchant({ name: '小满茶铺', mobile: '13912340000' })
  await signIn('13912340000')
  vi.spyOn(newcomer, 'push').mockImplementation(({ type }) => void pushed.push(type))
  const stamp = async () => (await $api.call<AppIndex>('/app/index/')).data!.version!.setting_date
  const before = await stamp()
  // The first shop sets `is_eleme` to 1, so the second one finds it set and sends no further
  // `update_setting`.
  for (const number of ['9101', '9102']) await agree((await relate('eleme')).url!, `eleme/${number}`)
  expect(pushed.filter((type) => type === 'update_setting')).toHaveLength(1)
  expect(await get('/setting/index/', { type: 'setting' })).toMatchObject({ is_eleme: 1 })
  expect(await stamp()).not.toEqual(before)
})

test('orders come from bound shops alone', async () => {
  // A refusal arrives here as an ordinary reply with a message, because plain `fetch` doesn't
  // reject for it as `$api` does.
  const order = async (channel_tag: string) => (await control('order', { channel_tag })).json()
  expect(await order('ebai')).toMatchObject({ message: '该平台没有已绑定的店铺' })
  await agree((await relate('ebai')).url!, 'ebai/9101')
  const [id] = (await order('ebai')).data
  expect(merchant.orders.find((each) => each.id === id)).toMatchObject({
    channel_id: merchant.channels.at(-1)!.id,
    channel_name: '青禾烘焙（城东店）',
  })

  merchant.channels.length = 0
  expect(await order('')).toMatchObject({ message: '该平台没有已绑定的店铺' })
  // Orders from `arrivals` come in a timer, where a refusal would end the service: without shops none may come.
  const orders = merchant.orders.length
  await control('arrivals', { every: '0.005' })
  await new Promise((resolve) => setTimeout(resolve, 30))
  await control('heal', {})
  expect(merchant.orders).toHaveLength(orders)
  // These two calls have no expectation: they must merely not be refused while the merchant has no
  // shops.
  await get('/printer/label/', {})
  await $api.call('/app/index/')
})

test('the list, its states and what a form may change', async () => {
  const list = async (fields: Record<string, string>) =>
    (await $api.call<{ data: OnlineShop[]; isLast: boolean }>('/channel/getChannelList/', fields)).data!
  const { data: shops } = await list({ tag: 'swiftbuy' })
  const closed = shops.find(({ is_online }) => !is_online)!
  const id = String(closed.id)
  expect((await $api.call('/channel/refresh/', { id })).data).toEqual({ is_online: 1 })

  const form = { id, name: '滨江捷选', shop_id: '0', plat_shop_id: '302', category_id: '3' }
  await $api.call('/channel/submit/', form)
  expect((await list({ keyword: '滨江捷选' })).data).toMatchObject([
    { tag: 'swiftbuy', shop_name: '自动分单', plat_shop_id: 302, category_name: '咖啡饮品' },
  ])
  // Each case spoils one field of a form that was just accepted, so nothing else can be the reason
  // for the refusal.
  for (const wrong of [{ name: '' }, { shop_id: '311' }, { id: '31100' }]) {
    await expect($api.call('/channel/submit/', { ...form, ...wrong })).rejects.toHaveProperty('message')
  }

  await signIn('dianzhang')
  await expect(list({})).rejects.toMatchObject({ message: '您没有该操作的权限' })
})

test('each platform tells how its shops are bound', async () => {
  const info = async (tag: string) => (await $api.call<ChannelAuthInfo>('/channel/authInfo/', { tag })).data!
  expect(await info('applet')).toEqual({})
  // An empty object matches any entry, but the number of entries must be right: there are exactly
  // four ways.
  expect((await info('ebai')).auth_modes).toMatchObject([
    { desc: '未绑定其他系统，使用饿了么外卖商家端接单和打印' },
    {},
    { id: 272 },
    { callback: 'oauth' },
  ])
  for (const tag of ['velmoratg', 'daojia']) expect(await read((await info(tag)).url!)).toContain('确认授权')
  expect(await read((await info('doudian')).extraUrl!)).toContain('立即订购')
})

test('a printer that another merchant uses is refused with a number of its own', async () => {
  const printer = { machine_code: '93110011', print_name: '前台' }
  // Checks the number and not the message, so the wording may change.
  await expect($api.call('/printer/submit/', printer)).rejects.toMatchObject({ errno: 7003 })
})
