import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import type { OrderStatus } from '@/types/order'
import { currentDelivery, type DemoOrder } from './orders'
import { startDemo } from './testing'

let orders: DemoOrder[]

beforeEach(async () => {
  orders = (await startDemo()).merchants[0]!.orders
})

/** An order of the second back end, where ids go without their "e". */
function second(status: OrderStatus) {
  const order = orders.find((each) => each.id.startsWith('e') && each.status === status)!
  return { order, id: order.id.slice(1), delivery_id: currentDelivery(order)?.id.slice(1) ?? '' }
}
const call = (path: string, fields: Record<string, string | number>) => $api.call(API_ELEME + path, fields)

test('a cancel request is answered once', async () => {
  const { order, id } = second('cancel')
  const refuse = (content: string) => call('/cancel/submit/', { id, status: 2, type: 1, content })
  await expect(refuse('')).rejects.toMatchObject({ message: '请填写拒绝原因' })
  await refuse('商品已制作完成')
  expect(order.cancel.status).toBe(2)
  await expect(refuse('商品已制作完成')).rejects.toMatchObject({ message: '该申请已处理，请刷新后查看' })
})

test('a tip goes to a courier who has not come yet', async () => {
  const { order, delivery_id } = second('delivery')
  await call('/delivery/tips/', { delivery_id, tips: 2.5 })
  expect(currentDelivery(order)!.tip).toBe(250)
  const late = call('/delivery/tips/', { delivery_id: second('pickup').delivery_id, tips: 2 })
  await expect(late).rejects.toMatchObject({ message: '订单待取货，不能加小费' })
})

test('only what the merchant’s own people bring is finished by hand', async () => {
  const { order, id: order_id, delivery_id } = second('delivering')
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
  expect([data, away.order.status]).toEqual([expect.objectContaining({ code: 1 }), 'delivering'])
})
