/*
 * Checks when and whom the demo service calls to deliver an order. Each test changes the
 * merchant's settings, puts an order in through receive, confirms it, and reads the companies from
 * order.deliveries in the order they were called. Time is scaled down by MINUTE, so the tests use
 * vi.waitFor for calls that must come and a fixed wait through minutes for calls that must not.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { LogisticFlag, LogisticShop } from '@/types/logistic'
import type { SettingConfig } from '@/types/setting'
import { seedTerms } from './deliveryPrices'
import * as life from './orders'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { startDemo } from './testing'
import { seedPace } from './time'
import type { Merchant } from './world'

/** How many milliseconds a minute of the demo service takes in these tests. */
const MINUTE = 20
const minutes = (count: number) => new Promise((resolve) => setTimeout(resolve, count * MINUTE))

let merchant: Merchant

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
  merchant.part(seedPace).minute = MINUTE
})

const set = (settings: SettingConfig) => Object.assign(merchant.setting, settings)

/** Chooses these courier companies for a rule, in every shop. */
async function choose(field: LogisticFlag, ...tags: string[]) {
  // A company has a separate id in each shop, so the ids are gathered from all shops. Without tags
  // the list is empty, which clears the choice for the rule.
  const { data } = await $api.call<LogisticShop[]>('/logistic/shops/', {}, 'get')
  const entries = data!.flatMap(({ logistic }) => logistic)
  const ids = entries.filter(({ tag }) => tags.includes(tag)).map(({ id }) => id)
  await $api.call('/logistic/setting/', { field, ids: ids.join(',') })
}

function receive(own: Partial<life.DemoOrder> = {}) {
  const shop_id = merchant.shops[0]!.id
  // Neither reserved nor marked is_picker, since callWhenDue times reserved orders by other
  // settings and skips is_picker ones.
  const plain = { channel_tag: 'velmora', shop_id, is_subscribe: 0, is_picker: 0, delivery_distance: 1200 }
  const order = newOrder(merchant, createRandom('auto'), { ...plain, ...own })
  life.receiveOrder(merchant, order)
  return order
}
const called = ({ deliveries }: life.DemoOrder) => deliveries.map(({ logistic_tag }) => logistic_tag)
/** Couriers of these companies take no order without a tip of so many fen. */
const refuseBelow = (comesFor: number, ...tags: string[]) => {
  for (const tag of tags) merchant.part(seedTerms)[tag]!.comesFor = comesFor
}

test('a new order goes out by itself once it is confirmed and its time has come', async () => {
  set({ auto_delivery: 1, auto_delivery_time: 0 })
  await choose('is_default', 'shunfeng', 'dada')
  const order = receive()
  // The lead time is 0, so a call made without confirmation would have shown up within these two
  // minutes.
  await minutes(2)
  expect(called(order), 'not confirmed').toEqual([])
  life.confirmOrder(merchant, order)
  // Both companies are chosen, but the cheapest is tried first and one success is enough.
  await vi.waitFor(() => expect(called(order)).toEqual(['dada']))
})

test('who is called by hand is enough, and nobody is called while it is switched off', async () => {
  await choose('is_default', 'dada')
  set({ auto_delivery: 1, auto_delivery_time: 5 })
  const byHand = receive()
  life.confirmOrder(merchant, byHand)
  // Fills deliveries before the five minutes are over; callWhenDue looks at them again after its
  // wait and then calls nobody.
  life.dispatchOrder(merchant, byHand, { tag: 'oneself' })
  const left = receive({ channel_tag: 'eleme' })
  life.confirmOrder(merchant, left)
  // The switch is read after the wait, so turning it off also stops a call that is already
  // pending.
  set({ auto_delivery: 0 })
  // Seven minutes outlast the lead time of five, so both orders have come due by now.
  await minutes(7)
  expect(called(byHand)).toEqual(['oneself'])
  expect(called(left)).toEqual([])
})

test('one-click dispatch calls whom the merchant has chosen, as its send mode says', async () => {
  const send = async () => {
    const order = receive()
    life.confirmOrder(merchant, order)
    await $api.call('/delivery/quickSend/', { id: order.id })
    return order
  }
  const setMode = (mode: number, checked: number) =>
    $api.call('/setting/saveDeliveryMode/', { type: 'quick', mode, checked, interval_time: 1 })

  await choose('is_quick', 'shunfeng', 'dada', 'caosong')
  // Without a tip of 500 nobody accepts, so the order stays in delivery and calling in turn can go
  // on to the next company.
  refuseBelow(500, 'shunfeng', 'dada', 'caosong')
  expect(called(await send())).toEqual(['dada'])
  // A limit of 0 falls back to the cheapest company only, even in a mode that calls several.
  await setMode(2, 0)
  expect(called(await send()), 'no limit was ever chosen').toEqual(['dada'])
  await setMode(2, 2)
  expect(called(await send())).toEqual(['dada', 'shunfeng'])
  // Mode 3 calls one company per interval, here a minute. A limit of 4 leaves all three companies
  // in.
  await setMode(3, 4)
  const order = await send()
  // Only the first call is made before the reply; the others follow in the background, by rising
  // fee.
  expect(called(order)).toEqual(['dada'])
  await vi.waitFor(() => expect(called(order)).toEqual(['dada', 'shunfeng', 'caosong']))

  await choose('is_quick')
  await expect(send()).rejects.toMatchObject({ message: '没有可呼叫的配送，请先在配送设置中选择' })
})

test('the default remark goes with every dispatch, but for those by hand, which bring their own', async () => {
  await $api.call('/delivery/saveDefRemark/', { remark: '易碎，轻放' })
  // Different companies for the two rules: quickSend uses is_quick, the automatic dispatch at the
  // end uses is_default.
  await choose('is_quick', 'dada')
  await choose('is_default', 'shunfeng')
  const remarkOf = async (send: (order: life.DemoOrder) => unknown) => {
    const order = receive()
    life.confirmOrder(merchant, order)
    await send(order)
    await vi.waitFor(() => expect(order.deliveries).toHaveLength(1))
    return order.deliveries[0]!.wishes.remark
  }
  for (const path of ['quickSend', 'oneselfSend'])
    expect(await remarkOf(({ id }) => $api.call(`/delivery/${path}/`, { id })), path).toBe('易碎，轻放')
  // An empty remark given by hand must stay empty instead of being replaced by the default.
  const byHand = { logisticTag: 'dada', remark: '' }
  expect(await remarkOf(({ id }) => $api.call('/delivery/submit/', { id, ...byHand }))).toBe('')
  // Switched on only now, so that the orders above get their single delivery from the route under
  // test.
  set({ auto_delivery: 1, auto_delivery_time: 0 })
  // Nothing is sent here: confirming the order is enough to set off the dispatch.
  expect(await remarkOf(() => {})).toBe('易碎，轻放')
})

test('when nobody takes an order, others are called and a tip is added', async () => {
  // Others are called after 2 minutes and the tip follows after 6, so the two steps can be seen
  // apart.
  set({ auto_other_time: 2, auto_delivery_tips: 1, auto_tips_time: 6, auto_tips_amount: 3 })
  await choose('is_erp', 'shunfeng')
  // The tip of 3 yuan is 300 fen, just enough for a courier to come.
  refuseBelow(300, 'dada', 'shunfeng')
  const order = receive()
  life.confirmOrder(merchant, order)
  await $api.call('/delivery/submit/', { id: order.id, logisticTag: 'dada' })
  await vi.waitFor(() => expect(called(order)).toEqual(['dada', 'shunfeng']))
  expect(order.status).toBe('delivery')
  await vi.waitFor(() => expect(order.deliveries[0]).toMatchObject({ tip: 300, status: life.ACCEPTED }))
})

test('a courier who gives up is replaced', async () => {
  await choose('is_erp', 'shunfeng')
  const order = receive()
  life.confirmOrder(merchant, order)
  life.dispatchOrder(merchant, order, { tag: 'dada' })
  // The reason has to begin with 骑手取消, because replaceCourier ignores other failures.
  life.failDelivery(merchant, order, '骑手取消：车辆故障')
  await vi.waitFor(() => expect(called(order)).toEqual(['dada', 'shunfeng']))
})

test('a dispatch by hand has a highest price', async () => {
  set({ delivery_fee_limit: 10 })
  const order = receive()
  life.confirmOrder(merchant, order)
  const send = (tip: number) => $api.call('/delivery/submit/', { id: order.id, logisticTag: 'dada', tip })
  // The tip counts towards the limit: the same dispatch fails with 6 and goes through with 1.
  await expect(send(6)).rejects.toMatchObject({ message: '配送费用超过最大限制10元，不能发单' })
  await send(1)
  expect(called(order)).toEqual(['dada'])
})
