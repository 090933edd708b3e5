/*
 * Shows the history of a customer's request to cancel or refund an order, and takes the merchant's
 * answer to it. The history is read from the order's events; the answer goes through `life`, which
 * carries it out.
 */
import type { OrderEvent } from '@/types/delivery'
import { eventsSince } from '../deliveryRecords'
import { orderOf } from '../orderList'
import * as life from '../orders'
import { refuse } from '../reply'
import { area } from '../service'

/**
 * Of the values of `status`, only this one refuses; all others agree, and "3" does so with
 * `onlyRefund`.
 */
const REFUSE = '2'

const REFUND_ONLY = '3'

export default area(({ orders }) => {
  orders.get('/cancel/detail/', (call): OrderEvent[] => {
    const order = orderOf(call, call.fields.id)
    const { id, source_cancel_id, after_service_type, cancel_status } = order
    // The first event is the request itself, and what follows are the answers. Without a request
    // the reply is empty.
    const [request, ...answers] = eventsSince(order, '顾客申请')
    if (!request) return []
    const waits = life.awaitsAnswer(order) ? { cancel_status } : {}
    // Only the last event carries the ids, and `cancel_status` too while an answer is awaited.
    return [{ ...request, description: order.cancel.reason }, ...answers].map((event, index, { length }) =>
      index === length - 1
        ? { ...event, ...waits, id, order_id: id, source_cancel_id, after_service_type }
        : event,
    )
  })

  orders.post('/cancel/submit/', (call) => {
    const { id, status, content, refund_id } = call.fields
    const order = orderOf(call, id)
    // Checked only if the caller sends a `refund_id`.
    if (refund_id && refund_id !== order.source_cancel_id) throw refuse('退款单不存在')
    if (status !== REFUSE)
      return life.agreeCancel(call.merchant, order, { onlyRefund: status === REFUND_ONLY })
    if (!content) throw refuse('请填写拒绝原因')
    life.refuseCancel(call.merchant, order, content)
  })
})
