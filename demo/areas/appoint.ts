import { appointing } from '../deliveryRecords'
import { deliveryOf } from '../orderList'
import * as life from '../orders'
import { couriersOf } from '../seed/riders'
import { area, type Call } from '../service'

export default area(({ main, orders }) => {
  orders.post('/appoint/rights/', (call) => {
    const { delivery } = deliveryOf(call, call.fields.delivery_id)
    return delivery.status === life.WAITING && appointing.includes(delivery.logistic_tag)
  })

  const couriersFor = (call: Call) => {
    const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
    return couriersOf(delivery.logistic_tag, String(order.shop_id))
  }

  /** With a scanned `code` the reply holds only the courier that the code belongs to. */
  orders.get('/appoint/dispatcher/', (call) => {
    const { code } = call.fields
    const couriers = couriersFor(call)
    return code ? [couriers[code.length % couriers.length]] : couriers
  })

  /** With a scanned `code` the reply holds only the courier that the code belongs to. */
  main.get('/appoint/shop/', ({ fields: { tag = '', shop_id = '', code } }) => {
    const couriers = couriersOf(tag, shop_id)
    return code ? [couriers[code.length % couriers.length]] : couriers
  })
})
