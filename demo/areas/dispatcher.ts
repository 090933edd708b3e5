/*
 * Appoints a chosen courier to a delivery that is still waiting, looking the choice up among the
 * couriers of the delivery's provider and the order's shop.
 */
import { deliveryOf } from '../orderList'
import * as life from '../orders'
import { refuse } from '../reply'
import { couriersOf } from '../seed/riders'
import { area, type Call } from '../service'

export default area(({ orders }) => {
  const couriersFor = (call: Call) => {
    const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
    return couriersOf(delivery.logistic_tag, String(order.shop_id))
  }

  orders.post('/dispatcher/post/', (call) => {
    const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
    if (delivery.status !== life.WAITING) throw refuse('骑手已接单，不能指派配送员')
    const courier = couriersFor(call).find(({ id }) => id === call.fields.dispatcher_id)
    // A missing, empty or 0 id changes nothing and raises no error.
    if (courier) life.acceptDelivery(call.merchant, order, courier, delivery)
    else if (Number(call.fields.dispatcher_id)) throw refuse('该配送员已下线，请重新选择')
  })
})
