/*
 * Drives orders through the functions of `orders` and checks what each state allows, whom a push
 * reaches and how couriers, cancel requests and reminders change an order. A new order is received
 * on one shared merchant before each test, and `steps` acts on whichever order is current. Since
 * that merchant outlives each test, its orders pile up, and a changed setting or a spy on it has
 * to be put back. The last tests check generated data instead: order numbers, collected orders,
 * prices and customer tags.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { OrderStatus } from '@/types/order'
import { tabOrders } from './orderList'
import { ownGoods } from './orderGoods'
import * as life from './orders'
import { createRandom } from './random'
import { Refusal } from './reply'
import { newOrder } from './seed/orders'
import { titleOf } from './seed/pick'
import { stamp } from './time'
import { createWorld, type Session } from './world'

const courier = { name: '赵师傅', phone: '13700001234' }
const merchant = createWorld().merchants[0]!
const random = createRandom('test')
const byTime = (a: life.DemoOrder, b: life.DemoOrder) => a.ctime - b.ctime
/**
 * Replaced by every `receive()`. The steps read it when they run, so they act on the newest order.
 */
let order: life.DemoOrder

/**
 * With `is_picker: 0` the order is one to deliver, so `collect` is refused even in "confirm",
 * where the status alone would allow it.
 */
function receive() {
  order = newOrder(merchant, random, { is_picker: 0 })
  life.receiveOrder(merchant, order)
}
beforeEach(receive)

/** What a phone, a courier or a customer can do to an order. */
const steps = {
  confirm: () => life.confirmOrder(merchant, order),
  // A courier company's tag leaves the delivery waiting for acceptance. With "oneself" or "other"
  // it would be under way at once, and `accept` and `pickUp` would be refused.
  dispatch: () => life.dispatchOrder(merchant, order, { tag: 'dada' }),
  accept: () => life.acceptDelivery(merchant, order, courier),
  pickUp: () => life.pickUpOrder(merchant, order),
  finish: () => life.finishOrder(merchant, order),
  fail: () => life.failDelivery(merchant, order, '车辆故障'),
  callOff: () => life.cancelDeliveries(merchant, order),
  tip: () => life.addTip(merchant, order, 2),
  ignore: () => life.ignoreOrder(merchant, order),
  collect: () => life.collectOrder(merchant, order),
  agree: () => life.agreeCancel(merchant, order),
  delete: () => life.deleteOrder(merchant, order),
  takeBack: () => life.rollbackOrder(merchant, order),
}
type Step = keyof typeof steps
/**
 * Kept out of `steps`, so the table below doesn't try it. Every status there except "delete" would
 * allow it.
 */
const requestCancel = () => life.requestCancel(merchant, order, { reason: '不想要了' })

// `road` leads from a new order to `status`. `allowed` must follow the order of the keys in
// `steps`, because the arrays are compared in order. `agree` is in no row, since none has an open
// cancel request.
test.each<[status: OrderStatus, road: Step[], allowed: Step[]]>([
  ['created', [], ['confirm', 'delete']],
  ['confirm', ['confirm'], ['dispatch', 'ignore', 'delete', 'takeBack']],
  [
    'delivery',
    ['confirm', 'dispatch'],
    ['dispatch', 'accept', 'fail', 'callOff', 'tip', 'delete', 'takeBack'],
  ],
  [
    'pickup',
    ['confirm', 'dispatch', 'accept'],
    ['dispatch', 'pickUp', 'fail', 'callOff', 'delete', 'takeBack'],
  ],
  [
    'delivering',
    ['confirm', 'dispatch', 'accept', 'pickUp'],
    ['dispatch', 'finish', 'fail', 'callOff', 'delete', 'takeBack'],
  ],
  ['expect', ['confirm', 'dispatch', 'fail'], ['dispatch', 'ignore', 'delete', 'takeBack']],
  ['done', ['confirm', 'dispatch', 'accept', 'pickUp', 'finish'], ['dispatch', 'delete', 'takeBack']],
  ['delete', ['delete'], ['takeBack']],
])('an order in "%s" allows what its state allows, and refuses the rest', (status, road, allowed) => {
  // Each step gets an order of its own, because one that succeeds changes the order for the next.
  const taken = Object.entries(steps).filter(([, take]) => {
    receive()
    for (const name of road) steps[name]()
    expect(order.status).toBe(status)
    try {
      take()
      return true
    } catch (error) {
      // Only a `Refusal` counts as "not allowed"; any other error fails the test. A refused step
      // must also leave the status as it was.
      expect(error).toBeInstanceOf(Refusal)
      expect(order.status).toBe(status)
    }
  })
  expect(taken.map(([name]) => name)).toEqual(allowed)
})

test.each([
  [0, 'created', 'created'],
  [1, 'confirm', 'confirm'],
])(
  'with automatic confirmation %i a new order is told its shop once, as "%s"',
  (auto_confirm, event, status) => {
    merchant.setting.auto_confirm = auto_confirm
    const push = vi.spyOn(merchant, 'push')
    // The order from `beforeEach` came before the spy and the changed setting, so another one is
    // needed.
    receive()
    merchant.setting.auto_confirm = 0
    const news = expect.objectContaining({ event, msg: expect.stringMatching('新的') })
    expect(push.mock.calls).toEqual([[news, expect.any(Function)]])
    // The second argument of `push` decides which sessions hear it. Here it is asked directly: an
    // account for shop "0" hears of the order too, one for shop "1" doesn't.
    const hears = (shop_id: string) => push.mock.calls[0]![1]!({ account: { shop_id } } as Session)
    expect(['0', String(order.shop_id), '1'].map(hears)).toEqual([true, true, false])
    expect(order.status).toBe(status)
    push.mockRestore()
  },
)

test('an order names the shop in which its customer has bought', () => {
  const online = merchant.channels.find(({ id }) => id === order.channel_id)
  expect(order.channel.name).toBe(online!.name)
})

test('an order that moves to another shop is told to both, and to each phone once', () => {
  // Set directly, not through `editOrder`, so that the move to 302 is the only one that pushes.
  order.shop_id = 301
  const push = vi.spyOn(merchant, 'push')
  life.editOrder(merchant, order, { shop_id: 302 })
  const heard = (shop_id: string) =>
    push.mock.calls.filter(([, isMeant]) => isMeant!({ account: { shop_id } } as Session)).length
  // One push covers both the old and the new shop. With a push for each, the phone of "301,302"
  // would count 2.
  expect(['301', '302', '303', '301,302', '0'].map(heard)).toEqual([1, 1, 0, 1, 1])
  push.mockRestore()
})

test('a reminder waits for an answer until its order is done or called off', () => {
  const waits = () => tabOrders(merchant, [order], 'remind').length > 0
  // All three ends are possible from "delivering", and `finish` only from there. None of them
  // answers the reminder: it leaves the tab because the order is over.
  for (const end of [steps.finish, steps.delete, () => (requestCancel(), steps.agree())]) {
    receive()
    for (const step of [steps.confirm, steps.dispatch, steps.accept, steps.pickUp]) step()
    life.remindOrder(merchant, order)
    expect(waits()).toBe(true)
    end()
    expect(waits()).toBe(false)
  }
})

test('a meal is reported once, and not before its time', () => {
  life.confirmOrder(merchant, order)
  expect(() => life.reportMeal(merchant, order)).toThrow('未到出餐时间')
  // Stands in for the wait: confirming had set this to ten minutes ahead.
  order.meal_countdown_time = 0
  life.reportMeal(merchant, order)
  expect(() => life.reportMeal(merchant, order)).toThrow('不能重复出餐')
})

test('a courier who is called off with the goods brings them back', () => {
  steps.confirm()
  const delivery = life.dispatchOrder(merchant, order, { tag: 'dada' })
  steps.accept()
  steps.pickUp()
  steps.callOff()
  // The order can be dispatched again while the first courier is still bringing the goods back.
  expect([order.status, delivery.status]).toEqual(['confirm', life.RETURNING])
  life.returnGoods(merchant, order, delivery)
  expect(delivery.status).toBe(life.CANCELLED)
  expect(() => life.returnGoods(merchant, order, delivery)).toThrow('没有待送回的物品')
})

test('the courier who accepts first is the only one left', () => {
  life.confirmOrder(merchant, order)
  const first = life.dispatchOrder(merchant, order, { tag: 'dada' })
  const second = life.dispatchOrder(merchant, order, { tag: 'shunfeng' })
  // `first` must be named, as the default is the latest delivery, here `second`.
  life.acceptDelivery(merchant, order, courier, first)
  expect([first.status, second.status]).toEqual([life.ACCEPTED, life.CANCELLED])
  expect(life.currentDelivery(order)).toBe(first)
})

describe('when one of several couriers leaves', () => {
  const call = (tag: string) => life.dispatchOrder(merchant, order, { tag })
  const states = () => order.deliveries.map(({ status }) => status)
  // Runs after the file's own `beforeEach`, so it confirms the new order.
  beforeEach(steps.confirm)

  test('the others still come; without any the order needs a new one', () => {
    call('dada')
    call('shunfeng')
    // Nobody has accepted yet, so the last one called gives up: "shunfeng", while "dada" goes on
    // waiting.
    steps.fail()
    expect([order.status, order.error, states()]).toEqual([
      'delivery',
      undefined,
      [life.WAITING, life.CANCELLED],
    ])
    steps.accept()
    steps.fail()
    expect([order.status, order.error?.tips]).toEqual(['expect', '车辆故障'])
  })

  test('it is the one who has accepted who gives up', () => {
    call('dada')
    steps.accept()
    // Calling another courier puts the order back to "delivery", though "dada" has accepted.
    // `failDelivery` still picks "dada", as it looks for a courier on the way first.
    call('shunfeng')
    steps.fail()
    expect([order.status, states()]).toEqual(['delivery', [life.CANCELLED, life.WAITING]])
  })

  test('the order stands where the one who is left stands', () => {
    call('dada')
    steps.accept()
    life.cancelDeliveries(merchant, order, call('shunfeng'))
    expect([order.status, states()]).toEqual(['pickup', [life.ACCEPTED, life.CANCELLED]])
    // Would be refused if the order had stayed in "delivery" after the second courier was called
    // off.
    steps.pickUp()
  })
})

describe('a cancel request', () => {
  const request = (type = 0) => {
    life.confirmOrder(merchant, order)
    life.requestCancel(merchant, order, { reason: '不需要了', type })
  }

  test('refused: the order goes on where it stood', () => {
    request()
    life.refuseCancel(merchant, order, '已制作')
    expect(order.status).toBe('confirm')
    // The refusal put the status back to "confirm", so no request is left to agree to.
    expect(() => life.agreeCancel(merchant, order)).toThrow('已处理')
  })

  test('after a sale: the goods come back before the money does', () => {
    request(2)
    life.agreeCancel(merchant, order)
    // 20 means that the goods are awaited, and the request still counts as open. The second yes
    // turns it into 10, which closes it.
    expect(order.cancel_status).toBe(20)
    life.agreeCancel(merchant, order)
    expect(life.awaitsAnswer(order)).toBe(false)
  })

  test('an order is taken back neither while one waits nor after a yes, though it was deleted since', () => {
    request()
    expect(steps.takeBack).toThrow('订单正在申请取消，不能撤回')
    steps.agree()
    expect(steps.takeBack).toThrow('订单已取消，不能撤回')
    // A deleted order can normally be taken back. Here the agreed request, which deleting leaves
    // in place, still prevents it.
    steps.delete()
    expect(steps.takeBack).toThrow('订单已取消，不能撤回')
  })
})

test('a customer who may have the order later gets it later, one who may not gets it as before', () => {
  const times = () => [order.send_time, order.delivery_time, order.delivery_end]
  for (const [isAgreed, delay] of [
    [false, 0],
    [true, 1800],
  ] as const) {
    receive()
    // Only an "audit" order can be answered. The end of the period is set so that all three times
    // can be seen to move, by 30 × 60 = 1800 seconds.
    Object.assign(order, { other_type: 'audit', delivery_end: order.delivery_time + 3600 })
    const former = times()
    life.answerChange(merchant, order, isAgreed)
    expect(times()).toEqual(former.map((time) => time! + delay))
  }
})

test('a platform numbers the orders of each of its shops every day from 1, as they come', () => {
  const numbers = new Map<string, number[]>()
  // A fresh world, without the orders that the tests above have added.
  const { orders } = createWorld().merchants[0]!
  // Sorted by time because the numbers must rise in the order of arrival. `everyOrder` returns a
  // new array, so the merchant's own list keeps its order.
  for (const { channel_id, ctime, source_sn, is_hand } of life.everyOrder({ orders }).sort(byTime)) {
    if (is_hand) expect(source_sn).toBe('')
    else {
      const series = `${channel_id} ${stamp(ctime).slice(0, 10)}`
      numbers.set(series, [...(numbers.get(series) ?? []), Number(source_sn)])
    }
  }
  // The third order of a shop's day must have number 3; a gap, a repeat or a wrong start fails.
  for (const series of numbers.values()) expect(series).toEqual(series.map((_number, index) => index + 1))
})

test('what customers collect has no way to go, and no wishes for a courier', () => {
  // Forty, since one random order could pass by luck. They are never received, so they don't join
  // the merchant's orders.
  const collected = Array.from({ length: 40 }, () => newOrder(merchant, random, { is_picker: 1 }))
  expect(new Set(collected.map(({ delivery_distance }) => delivery_distance))).toEqual(new Set([0]))
  expect(collected.map(({ user_remark }) => user_remark).join()).not.toMatch(/送|门口/)
})

test('goods cost in an order what they cost in the order form', () => {
  // Keyed by goods and SKU name, in fen. `trim` drops the space that an unnamed SKU would leave,
  // so that the key can match `titleOf`.
  const prices = new Map(
    ownGoods(merchant).flatMap(({ name, skus = [] }) =>
      skus.map((sku) => [`${name} ${sku.name}`.trim(), sku.price]),
    ),
  )
  for (const { goods } of merchant.orders) {
    for (const { goods_price, ...line } of goods)
      expect([titleOf(line), goods_price]).toEqual([titleOf(line), prices.get(titleOf(line))])
  }
})

test('no customer is new and a regular at once', () => {
  const known = merchant.orders.map(({ order_tags }) => order_tags.map(({ abbr }) => abbr))
  // Makes sure that there are regulars at all; without them the next check would pass on nothing.
  expect(known.flat()).toContain('老客')
  expect(known.filter((tags) => tags.includes('新客') && tags.includes('老客'))).toEqual([])
})
