/*
 * Tests how the kitchen takes, finishes and is paid for orders. Every test gets a fresh store and
 * demo world, with a merchant's token set and production switched on; those that need an account
 * sign in with `as`. Some go through the store, as a page would, and others call the functions of
 * `./make` on the merchant directly. Both work on the same world, so a test can change an order
 * object and see the effect at once, because an order's state is worked out at each look.
 */
import { beforeEach, expect, test } from 'vitest'
import dayjs from 'dayjs'
import { $api, http } from '@/api'
import { useMakeStore } from '@/store/modules/make'
import type { MakerOrder, MakeStatus } from '@/types/make'
import { service } from '@/utils/service'
import { createPinia, setActivePinia } from 'pinia'
import { assign, complete, makeOrders, showMake } from './make'
import * as life from './orders'
import { seedMake } from './seed/make'
import { startDemo } from './testing'
import type { Merchant, World } from './world'

let world: World
let make: ReturnType<typeof useMakeStore>

beforeEach(async () => {
  setActivePinia(createPinia())
  make = useMakeStore()
  world = await startDemo()
  const { data } = await $api.call<string>('/plugin/getMerchantToken/', { tag: 'ORDER_MAKER' })
  service.setMakeToken({ token: data! })
  await $api.call('/plugin/switch/', { tag: 'orderproduction', status: 1 })
})

/**
 * Later calls of `make` act as this account until the next `as`.
 */
const as = (account_id: number) => make.makeLogin({ account_id })
/**
 * The page is large so that a search in the list isn't cut off by paging.
 */
const list = async (status: MakeStatus): Promise<MakerOrder[]> =>
  (await make.makeGetOrderList({ page: 1, page_size: 500, status })).data?.data ?? []
/**
 * Gives `undefined` once the order has left this state, so it checks the state as well as the
 * content.
 */
const find = async (status: MakeStatus, { order_id }: MakerOrder) =>
  (await list(status)).find((order) => order.order_id === order_id)

test('an order goes from the master to a maker, who finishes it with photos and is paid for it once', async () => {
  await as(2001)
  const order = (await list('wait'))[0]!
  const { data: staff = [] } = await make.makeStaffList({ page: 1, page_size: 10, order_id: order.order_id })
  await make.makeAssignOrder({ order_id: order.order_id, account_id: staff[0]!.account_id })
  expect(await find('making', order)).toMatchObject({ account_real_name: staff[0]!.real_name })
  await expect(make.makeFinish({ order_id: order.order_id })).rejects.toMatchObject({
    message: '仅制作员可操作',
  })

  await as(Number(staff[0]!.account_id))
  await expect(make.makeStaffDutyStatus({ status: 2 })).rejects.toMatchObject({
    message: '当前存在制作中订单，无法下班',
  })
  // The refusal comes before the job is changed, so the order is still being made and can be
  // finished in the next step.
  await expect(make.makeFinish({ order_id: order.order_id })).rejects.toMatchObject({
    message: '请上传成品图',
  })
  await make.makeFinish({ order_id: order.order_id, report: ['/a.jpg'] })
  expect(await find('complete', order)).toMatchObject({ images: ['/a.jpg'], deduct_status: 0 })
  await expect(make.makeSetPerf({ order_id: order.order_id, deduct_amount: 100 })).rejects.toMatchObject({
    message: '您没有该操作的权限',
  })

  await as(2001)
  // Both ends of the period are the start of today: the end names the last day, which counts in
  // full.
  const today = dayjs().startOf('day').unix()
  const before = await make.makeManagerStatsData({ start_time: today, end_time: today, shop_id: 0 })
  await make.makeSetPerf({ order_id: order.order_id, deduct_amount: 200 })
  // The second deduction changes nothing, so the total below falls by 200 and not by 300.
  await expect(make.makeSetPerf({ order_id: order.order_id, deduct_amount: 100 })).rejects.toMatchObject({
    message: '该订单已扣款',
  })
  const after = await make.makeManagerStatsData({ start_time: today, end_time: today, shop_id: 0 })
  expect(Number(after.real_perf_amount)).toBe(Number(before.real_perf_amount) - 200)
})

// The changes are functions because `world` gets its value only in `beforeEach`, after this table
// is built.
test.each([
  ['has expired', () => world.makeSessions.clear()],
  ['belongs to another merchant', () => service.setMakeToken({ token: world.merchants[1]!.makeToken })],
])('a sign-in that %s is forgotten, and its page is left first', async (_what, change) => {
  await as(2001)
  expect(service.getMakeConfig().access_token).toBeTruthy()
  change()
  let isLeft = false
  http.setSession({ leaveMaking: async () => void (isLeft = true) })
  await expect(make.makeGetSummary({})).rejects.toEqual({})
  expect(isLeft).toBe(true)
  // The rejected call has to clear the stored sign-in too, or the next call would send the same
  // useless token.
  expect(service.getMakeConfig()).toEqual({})
})

test('a level can be saved as it is listed after one of its staff was deleted', async () => {
  await as(2001)
  const limits = { name: '裱花师', order_number: 0, amount: 0 }
  await make.makeAddLevel({ ...limits, account_ids: '2002,2003' })
  await $api.call('/account/delete/', { id: 2003 })
  // Takes the last level of the list, the one just added.
  const { id, account_list } = (await make.makeGetLevelList()).data!.at(-1)!
  const account_ids = account_list!.map(({ account_id }) => account_id).join(',')
  expect(account_ids).toBe('2002')
  // Needs no `expect`: a refusal would reject and fail the test.
  await make.makeUpdateLevel({ ...limits, account_ids, level_id: id })
})

test('a change of duty keeps an access token that was renewed meanwhile', async () => {
  await as(2003)
  // Writes the new token past the store, as a renewal during the session would. A store that saved
  // its own older copy along with the new duty would bring the old token back.
  service.setMakeConfig({
    ...service.getMakeConfig(),
    access_token: world.signInMake(world.merchants[0]!, world.merchants[0]!.accounts[2]!),
  })
  const { access_token } = service.getMakeConfig()
  await make.makeStaffDutyStatus({ status: 3 })
  expect(service.getMakeConfig()).toMatchObject({ access_token, duty_status: 3 })
  expect(make.getMakeLoginConfig.duty_status).toBe(3)
})

type Change = (merchant: Merchant, order: life.DemoOrder) => unknown
const ask: Change = (...order) => life.requestCancel(...order, { reason: '', type: 2 })

// `untouched` is the expected state of an order without a maker, `begun` that of one with a maker;
// `undefined` means that the kitchen no longer has it. An order on its way shows the difference:
// without a maker there is nothing left to make, but a maker who has begun must still be able to
// finish and be paid.
test.each<[what: string, changes: Change[], untouched?: MakeStatus, begun?: MakeStatus]>([
  ['whose customer asks to cancel', [ask], 'wait', 'making'],
  ['that is cancelled', [ask, life.agreeCancel], undefined, undefined],
  [
    'that is on its way',
    [(...order) => life.dispatchOrder(...order, { tag: 'oneself' })],
    undefined,
    'making',
  ],
  ['that nobody brings', [life.ignoreOrder], undefined, 'making'],
  ['whose customer wants a refund afterwards', [life.ignoreOrder, ask], undefined, 'making'],
  ['that is deleted', [life.deleteOrder], undefined, undefined],
])('the kitchen follows the order list: an order %s', (_what, changes, untouched, begun) => {
  const merchant = world.merchants[0]!
  const [master, maker] = merchant.accounts
  // Narrowed to `confirm` because `wait` also covers other states, such as orders whose customer
  // already asks to cancel.
  const orders = makeOrders(merchant, maker!, { status: 'wait' })
    .filter(({ status }) => status === 'confirm')
    .slice(0, 2)
  // Only the second order gets a maker, and before the changes, so that each change meets one
  // order of either kind.
  assign(merchant, orders[1]!, maker!)
  for (const order of orders) for (const change of changes) change(merchant, order)
  expect(orders.map((order) => showMake(merchant, order).status_desc)).toEqual([untouched, begun])
  // The list must agree with the states: `undefined` and `making` leave one of the two orders in
  // it.
  expect(makeOrders(merchant, master!).filter((order) => orders.includes(order))).toHaveLength(
    [untouched, begun].filter(Boolean).length,
  )
})

test('the kitchen sees which orders are fetched by their customers', () => {
  const merchant = world.merchants[0]!
  const [order] = makeOrders(merchant, merchant.accounts[0]!)
  // Must lie ahead, since a late order shows that it is late in place of the last word compared
  // here.
  order!.delivery_time = dayjs().add(1, 'hour').unix()
  const shown = [0, 1].map((is_picker) => {
    order!.is_picker = is_picker
    return showMake(merchant, order!).delivery_time_desc?.split(' ').at(-1)
  })
  expect(shown).toEqual(['送达', '自提'])
})

test('an order that may come until a certain time is late only then', () => {
  const merchant = world.merchants[0]!
  const [order] = makeOrders(merchant, merchant.accounts[0]!)
  order!.delivery_time = dayjs().subtract(10, 'minute').unix()
  // The delivery time passed 10 minutes ago in both cases. With the end 50 minutes ahead the order
  // is still on time; with the end 5 minutes ago it is late.
  const shown = [50, -5].map((minutes) => {
    order!.delivery_end = dayjs().add(minutes, 'minute').unix()
    return showMake(merchant, order!).delivery_time_desc?.includes('已超时')
  })
  expect(shown).toEqual([false, true])
})

test('who is deleted is signed out, leaves begun orders to others, and is still owed what was made', async () => {
  const merchant = world.merchants[0]!
  const maker = merchant.accounts[1]!
  await as(Number(maker.id))
  const [made, begun] = makeOrders(merchant, maker, { status: 'wait' })
  assign(merchant, made!, maker)
  complete(merchant, maker, made!.id, ['/a.jpg'])
  assign(merchant, begun!, maker)
  await $api.call('/account/delete/', { id: maker.id! })

  expect([...world.makeSessions.values()].filter(({ account }) => account === maker)).toEqual([])
  // A finished job stays with its maker even when the account is gone, which also keeps it in the
  // statistics below.
  expect(showMake(merchant, made!)).toMatchObject({
    status_desc: 'complete',
    account_real_name: maker.real_name,
  })
  // An unfinished job no longer counts once its maker is deleted, so the order waits again without
  // a name.
  expect(showMake(merchant, begun!)).toMatchObject({ status_desc: 'wait', account_real_name: '' })
  await as(2001)
  const today = dayjs().startOf('day').unix()
  const { data } = await make.makeManagerStatsData({ start_time: today, end_time: today, shop_id: 0 })
  expect(data?.map(({ real_name }) => real_name)).toContain(maker.real_name)
})

test('where orders are handed out, who is on duty has one at a time, and none that is too dear for the level', () => {
  const merchant = world.merchants[0]!
  const [master, maker, ...others] = merchant.accounts
  const { setting, duty } = merchant.part(seedMake)
  // Read before `dispatch_type` changes, since from then on each call of `makeOrders` hands out
  // orders first.
  const waiting = makeOrders(merchant, master!, { status: 'wait' })
  // Orders are handed out from the end of the list, so this one would be next if its price allowed
  // it.
  const oldest = waiting.findLast(({ status }) => status !== 'cancel')!
  oldest.balance_price = 80_001
  // With the others off duty, only `maker` can be given an order; the super admin is never given
  // any.
  for (const { id } of others) duty[String(id)] = 2
  setting.dispatch_type = 2

  // A function, because each look also hands out the next order to whoever has none.
  const inHand = () => makeOrders(merchant, master!, { status: 'making' })
  const [order, ...more] = inHand()
  // An empty `more` shows that the maker got one order, although others were waiting.
  expect([showMake(merchant, order!).account_real_name, more]).toEqual([maker!.real_name, []])
  expect(order).not.toBe(oldest)
  complete(merchant, maker!, order!.id, ['/a.jpg'])
  // Finishing frees the maker, so this look gives him exactly one order again, and a different
  // one.
  expect(inHand()).toEqual([expect.not.objectContaining({ id: order!.id })])
})
