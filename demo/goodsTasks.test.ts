/*
 * Checks the background work of the demo backend: publishing, importing, downloading and repricing
 * goods, and the approval of a store's prices by the head office. A test posts a request, which
 * puts a task at the front of the merchant's list and replies at once, then waits for that task
 * before looking at goods, prices or quotes. signIn decides on whose behalf the following calls
 * are made, so its place among the posts matters.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_GOODS } from '@/config/settings'
import type { ShopGroups } from '@/types/goods'
import { unbindShop } from './channelBinding'
import { catalogueOf, controlsOf, priceIn, productsOf } from './goods'
import { tasksOf, timeOf } from './goodsTasks'
import { onlineName } from './shops'
import { signIn, startDemo } from './testing'
import { seconds, seedPace } from './time'
import type { Merchant } from './world'

let merchant: Merchant
beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
  // Sets the merchant's pace, so it has to follow startDemo. Tasks wait in minutes of this pace
  // and must end within the limit of taskIs.
  merchant.part(seedPace).minute = 1
})

const post = <T = unknown>(path: string, fields: Record<string, string | number> = {}) =>
  $api.call<T>(API_GOODS + path, fields)
/**
 * A new task is put in front before its request is answered, so index 0 can't be an earlier task
 * that has already ended.
 */
const taskIs = (expected: object) =>
  vi.waitFor(() => expect(tasksOf(merchant)[0]).toMatchObject(expected), 5000)
/**
 * Status 2 means ended without any failure. A task with a refused piece ends with 4, and this wait
 * then runs out.
 */
const isDone = () => taskIs({ status: 2 })

test('only chosen goods reach the chosen shop, each once', async () => {
  const shop = merchant.channels[0]!.id
  const [first, second, other] = catalogueOf(merchant).goods.filter(({ shops }) => !shops.has(shop))
  const products = productsOf(merchant, shop)
  // The length is kept as a number because products is the live list, which the publishing
  // extends. Two rounds with two goods must add 2, not 4.
  const before = products.length
  const isChecked = async (goodsId: string) => {
    const { data } = await post<ShopGroups>('/channel/group/', { goodsId })
    const { channels } = Object.values(data!)[0]!
    return channels.find(({ id }) => id === shop)!.checked
  }

  const ids = `${first!.id},${second!.id}`
  for (let time = 0; time < 2; time++) {
    await post('/goods/sync/', { ids, cids: shop, times: '0' })
    await isDone()
  }
  expect(products).toHaveLength(before + 2)
  // The list of shops to publish to begins with a tick only at shops that already sell all of the goods.
  expect([await isChecked(ids), await isChecked(`${ids},${other!.id}`)]).toEqual([1, 0])
})

test.each([
  ['when their time comes', false],
  ['when they are named', true],
])('goods and shops that are gone %s are told by name, and the rest is done', async (_when, isGone) => {
  const { goods } = catalogueOf(merchant)
  const [shop, left] = merchant.channels
  const [gone, kept] = goods.filter(({ shops }) => !shops.has(shop!.id))
  const ids = `${gone!.id},${kept!.id}`
  async function clear() {
    await post('/goods/deletes/', { ids: gone!.id })
    unbindShop(merchant, left!)
  }
  if (isGone) {
    await clear()
    // Asking for the shops of goods that include a deleted one must still get an answer.
    await post('/channel/group/', { goodsId: ids })
  }
  await post('/goods/sync/', { ids, cids: `${shop!.id},${left!.id}`, times: '0' })
  // The request has been accepted, but the task lists its pieces only after its wait, so the goods
  // and the shop vanish in between.
  if (!isGone) await clear()
  // Failures are gathered in a set of messages, so a goods or shop that is refused for several
  // pieces is counted and named once.
  const result = `2项失败：“${gone!.name}”已删除；“${onlineName(merchant, left!)}”已解绑`
  await taskIs({ status: 4, result })
  expect(kept!.shops.has(shop!.id)).toBe(true)
})

test('an import knows what is there already', async () => {
  // Starts from an empty library, so all goods found afterwards come from the import. The names
  // must be unique across both shops.
  Object.assign(catalogueOf(merchant), { goods: [], categories: [] })
  const [one, two] = merchant.channels.map(({ id }) => id)
  await post('/goods/import/', { channels: `${one},${two}` })
  await isDone()
  const { goods } = catalogueOf(merchant)
  expect(goods.length).toBeGreaterThan(0)
  expect(new Set(goods.map(({ name }) => name)).size).toBe(goods.length)
  await post('/goods/import/', { channels: `${one},${two}` })
  await isDone()
  expect(catalogueOf(merchant).goods).toHaveLength(goods.length)
})

test('a goods taken over from a shop comes by a task, once, and costs what it costs there', async () => {
  const shop = merchant.channels[0]!.id
  const own = productsOf(merchant, shop).filter(({ relate_id }) => !relate_id)
  // With more than three different prices among these products, a match at the end is hardly a
  // coincidence.
  expect(new Set(own.map(({ price }) => price)).size).toBeGreaterThan(3)
  const { name, price, source_id } = own[0]!
  const before = tasksOf(merchant).length
  for (let time = 0; time < 2; time++) {
    await post('/product/download/', { source_goods_ids: source_id, channel: shop })
    expect(tasksOf(merchant)[0]).toMatchObject({ title: '下载商品', description: name })
    await isDone()
  }
  // Each request leaves a task of its own, yet the library below holds one goods of that name, so
  // the second download adds no copy.
  expect(tasksOf(merchant)).toHaveLength(before + 2)
  const taken = catalogueOf(merchant).goods.filter((goods) => goods.name === name)
  expect(taken.map(({ skus }) => skus[0]!.price)).toEqual([price])
})

test('only the head office publishes and imports for its chain', async () => {
  await signIn('dianzhang')
  const [goods] = catalogueOf(merchant).goods
  const [shop] = merchant.channels
  const refused = { message: expect.stringContaining('总部') }
  await expect(
    post('/goods/superSync/', { ids: goods!.id, cids: shop!.id, times: '0' }),
  ).rejects.toMatchObject(refused)
  await expect(post('/product/import/', { channels: shop!.id })).rejects.toMatchObject(refused)
})

test('a store changes prices in the chosen shop only, once the head office has passed them', async () => {
  // More than two shops means at least two others whose prices must stay as they are.
  const goods = catalogueOf(merchant).goods.find(({ shops }) => shops.size > 2)!
  const [chosen] = goods.shops
  const prices = () => [...goods.shops].map((shop) => Number(priceIn(merchant, goods, shop)))
  const [first, ...others] = prices()
  const raise = () =>
    post('/goods/syncPrice/', {
      channel_ids: chosen!,
      goods_ids: goods.id,
      price_type: 1,
      price_way: 0,
      price: '2',
    })

  await signIn('dianzhang')
  await raise()
  // The task counts as done although no price has changed yet: handing in the price was its work,
  // and the result says that it waits for approval.
  await isDone()
  expect(tasksOf(merchant)[0]!.result).toBe('1个商品的新价格待总部审核')
  expect(prices()).toEqual([first, ...others])
  // Sent once more, the change does nothing, and the task says so.
  await raise()
  await vi.waitFor(() =>
    expect(tasksOf(merchant)[0]).toMatchObject({
      status: 4,
      result: `1项失败：“${goods.name}”的价格正在审核`,
    }),
  )
  expect(controlsOf(merchant).quotes.filter((quote) => quote.goods === goods)).toHaveLength(1)

  await signIn('demo')
  await post('/quote/check/', { goodsId: goods.id, check: 1 })
  // The amount of 2 is added in the chosen shop alone, and not before the head office account has
  // accepted the quote.
  expect(prices()).toEqual([first! + 2, ...others])
})

test('a whole shop changes to the cent, but not past the head office', async () => {
  const shop = merchant.channels[0]!.id
  const products = productsOf(merchant, shop)
  const own = products.find(({ relate_id }) => relate_id)!
  const foreign = products.find(({ relate_id }) => !relate_id)!
  // Equal prices make the outcomes comparable: 10% on 33.15 gives 36.465, which must come out as
  // 36.47.
  own.price = foreign.price = '33.15'
  const prices = () => [own.price, foreign.price]
  const fields = { channel_ids: shop, goods_ids: '', price_type: 1, price_way: 1, price: '10' }

  await signIn('dianzhang')
  await post('/goods/syncPrice/', fields)
  // A product without relate_id has no goods in the library to hand in for approval, so it fails
  // by name. The other one waits for approval, hence neither price moves.
  const result = expect.stringContaining(`“${foreign.name}”不在商品库，不能送审`)
  await taskIs({ status: 4, result })
  expect(prices()).toEqual(['33.15', '33.15'])

  await signIn('demo')
  await post('/goods/syncPrice/', fields)
  await isDone()
  expect(prices()).toEqual(['36.47', '36.47'])
  // A price rule for another shop doesn't change these prices.
  const [, other] = merchant.channels
  await post('/set/priceSave/', { tags: other!.tag, channel_ids: other!.id, rate: 5 })
  expect(prices()).toEqual(['36.47', '36.47'])
})

test('a time without a year is the next one, and never one that has passed', () => {
  // The clock stands still, so the results can be compared to the second. The times below use a
  // no-break space, which \s in the pattern accepts.
  vi.useFakeTimers({ now: new Date('2026-12-30T10:00:00') })
  const at = (text: string) => new Date(text).getTime() / 1000
  expect(timeOf('12-31\u00a009:05')).toBe(at('2026-12-31T09:05:00'))
  // In 2026 this day lies 362 days back, more than the 180 allowed, so the year goes up by one.
  expect(timeOf('01-02\u00a000:00')).toBe(at('2027-01-02T00:00:00'))
  expect(() => timeOf('soon')).toThrow('执行时间不正确')
  // 09:00 today is one hour past, too little to mean next year, so it is raised to the present
  // moment.
  expect([timeOf('0'), timeOf('12-30\u00a009:00')]).toEqual([seconds(), seconds()])
  vi.useRealTimers()
})

test('the head office tells apart accounts that work in one shop', async () => {
  const { data } = await post<{ title: string }[]>('/quote/saasAccount/')
  const titles = data!.map(({ title }) => title)
  // Both accounts belong to the same shop, so the shop's name alone would give two equal titles;
  // the person's name after it tells them apart.
  expect(titles).toEqual(['青禾烘焙（文三路店）·周若谷', '青禾烘焙（文三路店）·陈小满'])
})
