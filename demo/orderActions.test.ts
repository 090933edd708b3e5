/*
 * Checks what staff may do with orders that are already under way: answering cancel requests and
 * reminders, tipping, finishing and calling off couriers, and who may see or change what. The
 * tests send requests through `$api` and then look at the merchant's stored order objects, which
 * they also alter directly to set up a case. `beforeEach` therefore starts the demo again and
 * fetches the merchant and orders anew.
 */
import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import { API_ELEME, API_IM } from '@/config/settings'
import type { OrderStatus } from '@/types/order'
import { currentDelivery, remindOrder, type DemoOrder } from './orders'
import { signIn, startDemo } from './testing'
import type { Merchant } from './world'

let merchant: Merchant
let orders: DemoOrder[]

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
  orders = merchant.orders
})

/** An order of the second back end, where ids go without their "e". */
function second(status: OrderStatus) {
  // Relies on the seed data holding such an order; the `!` hides a miss from the type checker, and
  // the next line would then throw.
  const order = orders.find((each) => each.id.startsWith('e') && each.status === status)!
  // Both ids lose their first character, so "e12" is sent as "12". An order without a current
  // delivery gets an empty `delivery_id`.
  return { order, id: order.id.slice(1), delivery_id: currentDelivery(order)?.id.slice(1) ?? '' }
}
const call = (path: string, fields: Record<string, string | number>) => $api.call(API_ELEME + path, fields)

test('a cancel request is answered once', async () => {
  const { order, id } = second('cancel')
  const refuse = (content: string) => call('/cancel/submit/', { id, status: 2, type: 1, content })
  await expect(refuse('')).rejects.toMatchObject({ message: '请填写拒绝原因' })
  // This succeeds only because the refusal without a reason left the request open.
  await refuse('商品已制作完成')
  expect(order.cancel.status).toBe(2)
  await expect(refuse('商品已制作完成')).rejects.toMatchObject({ message: '该申请已处理，请刷新后查看' })
})

test('a customer who reminds again while staff type gets their answer', async () => {
  const { order } = second('delivery')
  for (let times = 0; times < 2; times++) remindOrder(merchant, order)
  // Only the earlier of the two reminders is answered below, yet the later one must carry the
  // answer too.
  const [first, latest] = order.remind.slice(-2)
  await call('/remind/submit/', { id: first!.id.slice(1), content: '马上到' })
  expect(latest).toMatchObject({ status: 1, content: '马上到' })
})

test('a tip goes to a courier who has not come yet', async () => {
  const { order, delivery_id } = second('delivery')
  await call('/delivery/tips/', { delivery_id, tips: 2.5 })
  // The tip is sent as 2.5 and stored in hundredths, as 250.
  expect(currentDelivery(order)!.tip).toBe(250)
  const late = call('/delivery/tips/', { delivery_id: second('pickup').delivery_id, tips: 2 })
  await expect(late).rejects.toMatchObject({ message: '订单待取货，不能加小费' })
})

test('only what the merchant’s own people bring is finished by hand', async () => {
  const { order, id: order_id, delivery_id } = second('delivering')
  // Changing the tag on the stored delivery is enough to switch between the two cases on the same
  // order.
  currentDelivery(order)!.logistic_tag = 'dada'
  const finish = () => call('/delivery/finish/', { id: `e${delivery_id}`, order_id })
  await expect(finish()).rejects.toMatchObject({ message: '骑手配送中，不能手动完成' })
  currentDelivery(order)!.logistic_tag = 'oneself'
  await finish()
  expect(order.status).toBe('done')
})

test('couriers are called off, but for one whose provider brings what it has', async () => {
  const { order, id: order_id } = second('pickup')
  await call('/delivery/cancel/', { order_id })
  expect(order.status).toBe('confirm')
  const away = second('delivering')
  currentDelivery(away.order)!.logistic_tag = 'bingex'
  const { data } = await call('/delivery/cancel/', { id: away.delivery_id })
  // This refusal doesn't reject like the others: the call resolves with code 1 in its data, and
  // the order stays as it was.
  expect([data, away.order.status]).toEqual([expect.objectContaining({ code: 1 }), 'delivering'])
})

test('who doesn’t work for a shop neither sees nor changes its orders', async () => {
  // The order needs a delivery for the requests below, hence `pickup`, and must be on the main
  // back end, as their paths carry no `API_ELEME`.
  const away = orders.find(({ shop_id, status, is_group, id }) => {
    return shop_id > 302 && status === 'pickup' && !is_group && !id.startsWith('e')
  })!
  const { id, channel_tag } = away
  const delivery_id = currentDelivery(away)!.id
  // Gives `/remind/submit/` an open reminder to aim at. It has to be in place before the snapshot,
  // or the final comparison would fail.
  away.remind = [{ id: `${id}1`, status: 0, content: '' }]
  const before = JSON.stringify(away)
  await signIn('dianzhang')
  const requests: [path: string, fields: Record<string, string | number>, method?: 'get'][] = [
    ['/order/detail/', { id }, 'get'],
    ['/order/getRealUserInfo/', { id }, 'get'],
    ['/order/mealComplete/', { id }],
    ['/order/multiMealComplete/', { ids: id }],
    ['/remind/submit/', { id: `${id}1`, content: '马上到' }],
    ['/delivery/cancel/', { id: delivery_id }],
    ['/claim/apply/', { order_id: id, delivery_id }],
    ['/group/groups/', { ids: id, shop_id: away.shop_id }, 'get'],
    [`${API_IM}/App/CallIM/`, { id, channel_tag }],
  ]
  // The reply is the same as for something that doesn't exist, so it doesn't reveal that the order
  // is there.
  const missing = { message: expect.stringMatching(/^(订单|催单|配送单)不存在$/) }
  // The path is passed as the message of `expect`, so a failure names the request.
  for (const [path, fields, method] of requests)
    await expect($api.call(path, fields, method), path).rejects.toMatchObject(missing)
  expect(JSON.stringify(away)).toBe(before)
})

test('a courier company that refuses a price refuses the call, too', async () => {
  const order = orders.find(
    ({ status, is_picker, shop_id }) => status === 'confirm' && !is_picker && shop_id === 301,
  )!
  // With the distance fixed, the weight alone makes the difference between 40, which is refused,
  // and 20, which is accepted.
  Object.assign(order, { delivery_distance: 2000 })
  const ask = async (path: string, weight: number) => {
    const root = order.id.startsWith('e') ? API_ELEME : ''
    const { data } = await $api.call(root + path, {
      id: order.id.replace('e', ''),
      logisticTag: 'bingex',
      weight,
    })
    return data
  }
  const no = { code: 5011, message: '超出重量限制' }
  expect(await ask('/delivery/price/', 40)).toMatchObject(no)
  // The refused call must leave the order at `confirm`, so that it can be sent again with less
  // weight.
  expect(await ask('/delivery/submit/', 40)).toMatchObject(no)
  expect(order.status).toBe('confirm')
  await ask('/delivery/submit/', 20)
  expect(order.status).toBe('delivery')
})

test('a question about an order reaches only who works for its shop', async () => {
  const asked = async () => (await $api.call<{ object_id?: string }[]>('/message/index/')).data!
  const [question] = (await asked()).filter(({ object_id }) => object_id)
  const order = orders.find(({ id }) => id === question!.object_id)!
  order.shop_id = 303
  expect(await asked()).toContainEqual(question)
  await signIn('dianzhang')
  expect(await asked()).not.toContainEqual(question)
  // Clearing on both back ends as the other account must not take the question from the first one,
  // which is checked after signing in again.
  await $api.call('/message/clear/', {}, 'get')
  await $api.call(`${API_ELEME}/message/clear/`, {}, 'get')
  await signIn()
  expect(await asked()).toContainEqual(question)
})
