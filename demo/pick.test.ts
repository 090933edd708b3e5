/*
 * Runs the pick store against a demo world and follows orders through picking: they arrive, are
 * claimed, started into a numbered round, and their goods are confirmed or reported missing. The
 * small helpers wrap the store calls, so each test reads as a sequence of steps, with the round's
 * number passed from one to the next. Checks look both at what the store returns and at the
 * merchant's own orders and stock, which those calls change. World, merchant and store are
 * replaced before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import { $api } from '@/api'
import { usePickStore } from '@/store/modules/pick'
import type { PickGoods } from '@/types/pick'
import type { PushPayload } from '@/types/push'
import { catalogueOf } from './goods'
import { confirmOrder, receiveOrder, requestCancel, type DemoOrder } from './orders'
import { pickId } from './pick'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { signIn, startDemo } from './testing'
import type { Merchant, World } from './world'

let world: World
let merchant: Merchant
let pick: ReturnType<typeof usePickStore>

// The Pinia must be active before `usePickStore` is called, because the store is created in the
// active one.
beforeEach(async () => {
  setActivePinia(createPinia())
  pick = usePickStore()
  world = await startDemo()
  merchant = world.merchants[0]!
})

const random = createRandom('pick')
/** A confirmed order of so many pieces of each goods. */
function arrive(goods: Record<string, number>) {
  const order = newOrder(merchant, random, { channel_tag: 'velmora', shop_id: 301 })
  // The first generated line serves as a template: it fills the fields that the test doesn't set.
  const [line] = order.goods
  order.goods = Object.entries(goods).map(([goods_name, number]) => ({
    ...line!,
    goods_name,
    number,
    sku_attributes: [],
  }))
  receiveOrder(merchant, order)
  // Receiving may already have moved the order past "created", so it is confirmed here only if
  // that is still to be done.
  if (order.status === 'created') confirmOrder(merchant, order)
  return order
}

const ids = async (pick_status: 0 | 1 | 3, pick_sn = '') =>
  (await pick.pickGetOrderList({ pick_status, page: 1, pick_sn })).data!.map((order) => order.saas_order_id)
const claim = (order: DemoOrder) => pick.pickGetSubmit({ order_str: pickId(order), pick_status: '1' })
const start = async (order: DemoOrder) =>
  (await pick.pickGetSubmit({ order_str: pickId(order), pick_status: '2' })).pickSn!
/**
 * Once everything is picked the answer has no data; the default turns that into an empty list.
 */
const lines = async (pick_sn: string, order_str = '') => {
  const { data = {} } = await pick.pickGet({ pick_sn, order_str })
  return Object.values(data).flatMap(({ goodsArr }) => Object.values(goodsArr!)) as PickGoods[]
}
/**
 * An `order_str` of "0" covers the whole round, while an order's pick id limits the confirmation
 * to that order.
 */
const confirm = (pick_sn: string, goods: PickGoods[], order_str = '0') =>
  pick.pickPickSubmit({ order_str, pick_sn, goods_arr: JSON.stringify(goods), pick_status: '2' })

/**
 * `out_number` is the total missing, not an increase: 1 sent twice stays 1, and 0 takes the report
 * back.
 */
const report = (pick_sn: string, line: PickGoods, out_number: number) =>
  pick.pickOutSubmit({ pick_sn, goods_arr: JSON.stringify([{ ...line, out_number }]) })

const claimAndStart = async (order: DemoOrder) => {
  await claim(order)
  return start(order)
}

test('two orders are picked in one round, with a piece missing that shops then no longer sell', async () => {
  const first = arrive({ 海盐可颂: 2, 冷萃咖啡: 1 })
  const second = arrive({ 海盐可颂: 2, 杨枝甘露: 1 })
  expect((await ids(0)).slice(0, 2)).toEqual([second, first].map(pickId))
  const number = await claimAndStart(first)
  expect((await pick.pickTop({ pick_sn: number })).data).toEqual({ [pickId(first)]: first.sn })
  // Starting a second order joins the round that is already open, so the number stays the same.
  expect(await claimAndStart(second)).toBe(number)
  expect((await pick.pickTop({ pick_sn: number })).data).toEqual({
    0: '全部订单',
    [pickId(first)]: first.sn,
    [pickId(second)]: second.sn,
  })

  const croissant = (await lines(number)).find(({ name }) => name === '海盐可颂')!
  expect(croissant).toMatchObject({ number: 4, is_pick: 0 })
  // After a lost answer, the same report comes once more.
  await report(number, croissant, 1)
  await report(number, croissant, 1)
  expect(Object.values((await pick.pickOutList({ pick_sn: number })).data!)).toEqual([{ out_number: 1 }])
  expect(catalogueOf(merchant).goods.find(({ name }) => name === '海盐可颂')!.skus[0]!.stock).toBe(0)

  // Confirming one order takes its 2 pieces and the reported shortage out of the round: 4 − 2
  // leaves 2 croissants, with none missing.
  await confirm(number, await lines(number, pickId(second)), pickId(second))
  expect(await ids(3, number)).toEqual([pickId(second)])
  expect([first.meal_status, second.meal_status]).toEqual([0, 1])
  const left = await lines(number)
  expect(left.find(({ name }) => name === '海盐可颂')).toMatchObject({ number: 2, out_goods_num: 0 })
  await confirm(number, left)
  expect(await ids(3, number)).toHaveLength(2)
  expect((await pick.pickGet({ pick_sn: number })).data).toBeUndefined()
})

test('an order of which nothing was found is not ready, until the report is taken back', async () => {
  const order = arrive({ 海盐可颂: 2 })
  const { stock } = catalogueOf(merchant).goods.find(({ name }) => name === '海盐可颂')!.skus[0]!
  const number = await claimAndStart(order)
  // Read afresh on every use, since each report changes the line.
  const line = async () => (await lines(number))[0]!
  const inShops = () => catalogueOf(merchant).goods.find(({ name }) => name === '海盐可颂')!.skus[0]!.stock
  for (const missing of [1, 2]) {
    await report(number, await line(), missing)
    expect(await line()).toMatchObject({ out_goods_num: missing, is_pick: 0 })
  }
  // With 2 of 2 pieces missing there is nothing to pick, so the order must stay unready.
  await expect(confirm(number, [await line()])).rejects.toMatchObject({
    message: '所选商品全部缺货，无法拣货',
  })
  expect([order.meal_status, await ids(3, number), inShops()]).toEqual([0, [], 0])

  await report(number, await line(), 0)
  expect(inShops()).toBe(stock)
  await confirm(number, [await line()])
  expect([order.meal_status, await ids(3, number)]).toEqual([1, [pickId(order)]])
})

test('what a colleague has claimed or picked is refused, and what is cancelled leaves the round', async () => {
  const [order, cancelled] = [arrive({ 海盐可颂: 1, 冷萃咖啡: 1 }), arrive({ 海盐可颂: 1 })]
  const number = await claimAndStart(order)
  await claimAndStart(cancelled)
  // Kept from before the cancellation: it still counts 1 + 1 croissants, so confirming it is
  // refused once only 1 is wanted.
  const seen = await lines(number)
  requestCancel(merchant, cancelled, { reason: '' })
  await expect(confirm(number, seen)).rejects.toMatchObject({ message: '“海盐可颂”有变动，请刷新后查看' })
  const now = await lines(number)
  expect(now.map((line) => line.number)).toEqual([1, 1])

  await signIn('dianyuan')
  await expect(claim(order)).rejects.toMatchObject({ message: '订单已被林青禾领取' })
  const heard: PushPayload[] = []
  // The device is registered while the colleague is signed in, so it hears of the pick made
  // afterwards from the other account.
  world.listen('phone', (payload) => heard.push(payload))
  await $api.call('/init/init/', { cid: 'phone' })
  await signIn()
  await confirm(number, now.slice(0, 1))
  expect(heard).toEqual([{ type: 'update_picker_order' }])
  await signIn('dianyuan')
  // The list holds one picked and one open line. The refusal covers both, so the open one remains
  // unpicked.
  await expect(confirm(number, now)).rejects.toMatchObject({ message: expect.stringContaining('已拣货') })
  expect((await lines(number)).map(({ is_pick }) => is_pick)).toEqual([1, 0])
  await expect(pick.pickCheckIndex({ start_time: '', end_time: '' })).rejects.toBeTruthy()
})
