/*
 * Plays customers and couriers through the demo's control requests and checks which order of the
 * chosen merchant a step lands on. `control` posts a form and hands back the JSON answer, and
 * `step` builds on it for the step request. Before each test a new world gets one more merchant,
 * who is signed in and whose pushes are collected in `heard`. The tests then compare refusal
 * messages, the merchant's orders and those pushes.
 */
import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import type { PushPayload } from '@/types/push'
import type { Review, ReviewFilterConf } from '@/types/reviews'
import { bindShop } from './channelBinding'
import * as life from './orders'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { seedReviewWork } from './seed/reviews'
import { bakeryShops } from './seed/shops'
import { signIn, startDemo } from './testing'
import type { Merchant, World } from './world'

let world: World
let merchant: Merchant
const heard: PushPayload[] = []

async function control(name: string, fields: Record<string, string> = {}) {
  const body = new URLSearchParams({ merchant_id: String(merchant.info.id), ...fields })
  const reply = await fetch(`${location.origin}/demo/control/${name}`, { method: 'POST', body })
  return (await reply.json()) as { data: string; message?: string }
}
/**
 * An empty id adds no field to the form, as spreading an empty string yields nothing; the demo
 * then picks the order itself.
 */
const step = (name: string, id = '') => control('step', { step: name, ...(id && { id }) })

beforeEach(async () => {
  world = await startDemo()
  merchant = world.addMerchant({ name: '小满茶铺', mobile: '13912340000' })
  // Cloned, because the seed is shared by the whole module and a change to the shop would last
  // into later tests.
  merchant.shops.push(structuredClone(bakeryShops[0]!))
  await signIn('13912340000')
  await $api.call('/init/init/', { cid: 'phone' })
  heard.length = 0
  world.listen('phone', (payload) => heard.push(payload))
})

test('customers and couriers act on the latest order of the chosen merchant for which they can', async () => {
  expect(await step('remind')).toMatchObject({ message: '还没有订单' })
  bindShop(world, merchant, { tag: 'velmora', name: '小满茶铺', source_id: '9101' })
  await control('order', { count: '3' })
  const [latest, second, first] = merchant.orders
  expect(await step('fail')).toMatchObject({ message: '订单待确认，不能上报异常' })
  life.confirmOrder(merchant, first!)
  for (const tag of ['dada', 'shunfeng']) life.dispatchOrder(merchant, first!, { tag })
  heard.length = 0

  // Orders stand newest first. `fail` passes over the two without a courier and reaches the
  // oldest, `refund` takes the latest, and `remind` skips that one, now cancelled, for the second:
  // hence cancel, created, expect.
  await step('fail')
  await step('refund')
  await step('remind')
  expect(merchant.orders.map(({ status }) => status)).toEqual(['cancel', 'created', 'expect'])
  expect([latest!.after_service_type, second!.remind.length]).toEqual([1, 1])
  expect(
    heard.flatMap(({ type, event, id, msg }) => (type === 'notify' && msg ? [[event, id]] : [])),
  ).toEqual([
    ['expect', first!.id],
    ['cancel', latest!.id],
    ['remind', second!.id],
  ])
})

test('an order is looked for at the chosen merchant, as others have the same numbers', async () => {
  const [other] = world.merchants
  bindShop(world, merchant, { tag: 'velmora', name: '小满茶铺', source_id: '9101' })
  await control('order')
  const [own] = merchant.orders
  const twin = other!.orders.find(({ id }) => id === own!.id)!
  // A copy, since a mere reference would change along with the twin and the comparison could never
  // fail.
  const before = structuredClone(twin)
  await step('remind', own!.id)
  expect(own!.remind).toHaveLength(1)
  expect(twin).toEqual(before)
})

test.each([
  ['velmora', '', 0],
  ['eleme', API_ELEME, 'eleme'],
])(
  'a customer of %s writes one review of each finished order, which the list shows',
  async (tag, root, filter_channel) => {
    bindShop(world, merchant, { tag, name: '小满茶铺', source_id: '9101' })
    await control('order', { count: '2' })
    expect(await step('review')).toMatchObject({ message: '订单待确认，不能评价' })
    for (const order of merchant.orders) {
      life.confirmOrder(merchant, order)
      life.ignoreOrder(merchant, order)
    }
    await step('review')
    // The channel joins `autoReply` between the two reviews, so they differ in `is_reply`. A third
    // step then finds no order left to review.
    merchant.part(seedReviewWork).autoReply.add(merchant.channels[0]!.id)
    await step('review')
    expect(await step('review')).toMatchObject({ message: '顾客已评价该订单' })
    merchant.orders = [newOrder(merchant, createRandom('phone'), { is_hand: 1, status: 'done' })]
    expect(await step('review')).toMatchObject({ message: '订单不属于线上店铺，不能评价' })
    const conf = await $api.call<ReviewFilterConf>('/reviews/filterConf/')
    expect(conf.data!.reviews_fields!.source!.selected).toBe(filter_channel)
    const filters = { filter_time: 7, filter_channel }
    const { data } = await $api.call<{ data: Review[] }>(`${root}/reviews/list/`, filters, 'get')
    expect(data!.data).toMatchObject([
      { channel_tag: tag, is_reply: '1' },
      { channel_tag: tag, is_reply: '2' },
    ])
  },
)
