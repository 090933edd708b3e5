import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { OrderStatus } from '@/types/order'
import { tabOrders } from './orderList'
import * as life from './orders'
import { createRandom } from './random'
import { Refusal } from './reply'
import { newOrder } from './seed/orders'
import { createWorld, type Session } from './world'

const courier = { name: '赵师傅', phone: '13700001234' }
const merchant = createWorld().merchants[0]!
const random = createRandom('test')
let order: life.DemoOrder

function receive() {
  order = newOrder(merchant, random, { is_picker: 0 })
  life.receiveOrder(merchant, order)
}
beforeEach(receive)

/** What a phone, a courier or a customer can do to an order. */
const steps = {
  confirm: () => life.confirmOrder(merchant, order),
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
}
type Step = keyof typeof steps
const requestCancel = () => life.requestCancel(merchant, order, { reason: '不想要了' })

test.each<[status: OrderStatus, road: Step[], allowed: Step[]]>([
  ['created', [], ['confirm', 'delete']],
  ['confirm', ['confirm'], ['dispatch', 'ignore', 'delete']],
  ['delivery', ['confirm', 'dispatch'], ['dispatch', 'accept', 'fail', 'callOff', 'tip', 'delete']],
  ['pickup', ['confirm', 'dispatch', 'accept'], ['dispatch', 'pickUp', 'fail', 'callOff', 'delete']],
  [
    'delivering',
    ['confirm', 'dispatch', 'accept', 'pickUp'],
    ['dispatch', 'finish', 'fail', 'callOff', 'delete'],
  ],
  ['expect', ['confirm', 'dispatch', 'fail'], ['dispatch', 'ignore', 'delete']],
  ['done', ['confirm', 'dispatch', 'accept', 'pickUp', 'finish'], ['dispatch', 'delete']],
  ['delete', ['delete'], []],
])('an order in "%s" allows what its state allows, and refuses the rest', (status, road, allowed) => {
  const taken = Object.entries(steps).filter(([, take]) => {
    receive()
    for (const name of road) steps[name]()
    expect(order.status).toBe(status)
    try {
      take()
      return true
    } catch (error) {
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
    receive()
    merchant.setting.auto_confirm = 0
    const news = expect.objectContaining({ event, msg: expect.stringMatching('新的') })
    expect(push.mock.calls).toEqual([[news, expect.any(Function)]])
    const hears = (shop_id: string) => push.mock.calls[0]![1]!({ account: { shop_id } } as Session)
    expect(['0', String(order.shop_id), '1'].map(hears)).toEqual([true, true, false])
    expect(order.status).toBe(status)
    push.mockRestore()
  },
)

test('a reminder waits for an answer until its order is done or called off', () => {
  const waits = () => tabOrders(merchant, [order], 'remind').length > 0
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
  expect([order.status, delivery.status]).toEqual(['confirm', life.RETURNING])
  life.returnGoods(merchant, order, delivery)
  expect(delivery.status).toBe(life.CANCELLED)
  expect(() => life.returnGoods(merchant, order, delivery)).toThrow('没有待送回的物品')
})

test('the courier who accepts first is the only one left', () => {
  life.confirmOrder(merchant, order)
  const first = life.dispatchOrder(merchant, order, { tag: 'dada' })
  const second = life.dispatchOrder(merchant, order, { tag: 'shunfeng' })
  life.acceptDelivery(merchant, order, courier, first)
  expect([first.status, second.status]).toEqual([life.ACCEPTED, life.CANCELLED])
  expect(life.currentDelivery(order)).toBe(first)
})

describe('when one of several couriers leaves', () => {
  const call = (tag: string) => life.dispatchOrder(merchant, order, { tag })
  const states = () => order.deliveries.map(({ status }) => status)
  beforeEach(steps.confirm)

  test('the others still come; without any the order needs a new one', () => {
    call('dada')
    call('shunfeng')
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
    call('shunfeng')
    steps.fail()
    expect([order.status, states()]).toEqual(['delivery', [life.CANCELLED, life.WAITING]])
  })

  test('the order stands where the one who is left stands', () => {
    call('dada')
    steps.accept()
    life.cancelDeliveries(merchant, order, call('shunfeng'))
    expect([order.status, states()]).toEqual(['pickup', [life.ACCEPTED, life.CANCELLED]])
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
    expect(() => life.agreeCancel(merchant, order)).toThrow('已处理')
  })

  test('after a sale: the goods come back before the money does', () => {
    request(2)
    life.agreeCancel(merchant, order)
    expect(order.cancel_status).toBe(20)
    life.agreeCancel(merchant, order)
    expect(life.awaitsAnswer(order)).toBe(false)
  })
})

test('no customer is new and a regular at once', () => {
  const known = merchant.orders.map(({ order_tags }) => order_tags.map(({ abbr }) => abbr))
  expect(known.flat()).toContain('老客')
  expect(known.filter((tags) => tags.includes('新客') && tags.includes('老客'))).toEqual([])
})
