import type { ClaimableDelivery } from '@/types/claim'
import { orderOf } from '../orderList'
import { ACCEPTED, isOwnDelivery } from '../orders'
import { area } from '../service'
import { stamp } from '../time'

/** A provider that takes claims on a page of its own. */
const OWN_PAGE = 'bingex'

export default area(({ orders }) => {
  /** Whoever took the order may owe something for it. */
  orders.post('/claim/deliverys/', (call): ClaimableDelivery[] => {
    const order = orderOf(call, call.fields.order_id)
    return order.deliveries
      .filter((delivery) => !isOwnDelivery(delivery) && delivery.status >= ACCEPTED && delivery.delivery_name)
      .map(({ id, logistic_tag, logistic_name, ctime }) => ({
        delivery_id: id,
        order_id: order.id,
        claim_type: logistic_tag === OWN_PAGE ? 'url' : 'form',
        link: logistic_tag === OWN_PAGE ? `${call.origin}/demo/site/help/page/?id=56` : '',
        logistic_name,
        ctime_fmt: stamp(ctime).slice(5, 16),
        source_no: `QS${id.replace('e', '')}`,
      }))
  })
})
