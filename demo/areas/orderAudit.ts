/*
 * Shows the course of a customer's change request and takes the staff's answer. The history is put
 * together from the order's creation time and its logged events.
 */
import type { OrderEvent } from '@/types/delivery'
import { eventsSince } from '../deliveryRecords'
import { orderOf } from '../orderList'
import * as life from '../orders'
import { area } from '../service'
import { stamp } from '../time'

export default area(({ orders }) => {
  orders.get('/OrderAudit/detail/', (call): OrderEvent[] => {
    const order = orderOf(call, call.fields.id)
    const request = {
      ctime: stamp(order.ctime),
      title: '顾客申请改单',
      description: `送达时间推迟 <b>${life.ASKED_DELAY} 分钟</b>`,
    }
    return [request, ...eventsSince(order, '已同意改单'), ...eventsSince(order, '已拒绝改单')]
  })

  orders.post('/OrderAudit/update/', (call) => {
    // Only '1' accepts the change; any other or missing status declines it.
    life.answerChange(call.merchant, orderOf(call, call.fields.id), call.fields.status === '1')
  })
})
