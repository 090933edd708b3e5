/*
 * Cancels an order that was transferred in by deleting it, and refuses orders that have no
 * order_transfer.
 */
import { orderOf } from '../orderList'
import * as life from '../orders'
import { refuse } from '../reply'
import { area } from '../service'

export default area(({ main }) => {
  main.post('/ordertransfer/cancel/', (call) => {
    const order = orderOf(call, call.fields.id)
    if (!order.order_transfer) throw refuse('订单不是外部单')
    life.deleteOrder(call.merchant, order)
  })
})
