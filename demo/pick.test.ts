import { beforeEach, expect, test } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import { usePickStore } from '@/store/modules/pick'
import type { PickGoods } from '@/types/pick'
import { catalogueOf } from './goods'
import { confirmOrder, receiveOrder, type DemoOrder } from './orders'
import { pickId } from './pick'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { startDemo } from './testing'
import type { Merchant } from './world'

let merchant: Merchant
let pick: ReturnType<typeof usePickStore>

beforeEach(async () => {
  setActivePinia(createPinia())
  pick = usePickStore()
  merchant = (await startDemo()).merchants[0]!
})

const random = createRandom('pick')
/** A confirmed order of so many pieces of each goods. */
function arrive(goods: Record<string, number>) {
  const order = newOrder(merchant, random, { channel_tag: 'velmora', shop_id: 301 })
  const [line] = order.goods
  order.goods = Object.entries(goods).map(([goods_name, number]) => ({
    ...line!,
    goods_name,
    number,
    sku_attributes: [],
  }))
  receiveOrder(merchant, order)
  if (order.status === 'created') confirmOrder(merchant, order)
  return order
}

const ids = async (pick_status: 0 | 1 | 3, pick_sn = '') =>
  (await pick.pickGetOrderList({ pick_status, page: 1, pick_sn })).data!.map((order) => order.saas_order_id)
const claim = (order: DemoOrder) => pick.pickGetSubmit({ order_str: pickId(order), pick_status: '1' })
const start = async (order: DemoOrder) =>
  (await pick.pickGetSubmit({ order_str: pickId(order), pick_status: '2' })).pickSn!
const lines = async (pick_sn: string, order_str = '') => {
  const { data = {} } = await pick.pickGet({ pick_sn, order_str })
  return Object.values(data).flatMap(({ goodsArr }) => Object.values(goodsArr!)) as PickGoods[]
}
const confirm = (pick_sn: string, goods: PickGoods[], order_str = '0') =>
  pick.pickPickSubmit({ order_str, pick_sn, goods_arr: JSON.stringify(goods), pick_status: '2' })

test('two orders are picked in one round, with a piece missing that the shop then no longer sells', async () => {
  const first = arrive({ 海盐可颂: 2, 冷萃咖啡: 1 })
  const second = arrive({ 海盐可颂: 1, 杨枝甘露: 1 })
  expect((await ids(0)).slice(0, 2)).toEqual([second, first].map(pickId))
  const numbers = []
  for (const order of [first, second]) {
    await claim(order)
    numbers.push(await start(order))
  }
  const [number = '', joined] = numbers
  expect(joined).toBe(number)
  expect((await pick.pickTop({ pick_sn: number })).data).toMatchObject({
    0: '全部订单',
    [pickId(first)]: first.sn,
  })

  const croissant = (await lines(number)).find(({ name }) => name === '海盐可颂')!
  expect(croissant).toMatchObject({ number: 3, is_pick: 0, machining: '复热 2 分钟' })
  await pick.pickOutSubmit({
    pick_sn: number,
    goods_arr: JSON.stringify([{ ...croissant, out_number: 1 }]),
  })
  expect(Object.values((await pick.pickOutList({ pick_sn: number })).data!)).toEqual([{ out_number: 1 }])
  expect(catalogueOf(merchant).goods.find(({ name }) => name === '海盐可颂')!.skus[0]!.stock).toBe(0)

  await confirm(number, await lines(number, pickId(second)), pickId(second))
  expect(await ids(3, number)).toEqual([pickId(second)])
  expect(second.meal_status).toBe(1)
  const left = await lines(number)
  await confirm(number, left)
  expect((await ids(3, number)).toSorted()).toEqual([first, second].map(pickId).toSorted())
  await expect(confirm(number, left)).rejects.toMatchObject({ message: expect.stringContaining('已拣货') })
})
