import type { DeliveryTrail } from '@/types/orderDetail'
import { seedPace } from '../logistics'
import { deliveryOf } from '../orderList'
import { ACCEPTED, isOwnDelivery, UNDERWAY } from '../orders'
import { refuse } from '../reply'
import { distance, position, type Position } from '../seed/places'
import { area } from '../service'

/** Half of a courier's way takes so many of their minutes, half of the rest as many again. */
const HALF_WAY = 5

const between = (from: Position, to: Position, part: number) =>
  position(
    from.gcj02_longitude + (to.gcj02_longitude - from.gcj02_longitude) * part,
    from.gcj02_latitude + (to.gcj02_latitude - from.gcj02_latitude) * part,
  )

const wayText = (metres: number) => (metres > 1000 ? `${(metres / 1000).toFixed(1)}公里` : `${metres}米`)

/** Where a courier is: first on the way to the shop, then to the customer. */
export default area(({ orders }) => {
  orders.get('/delivery/trail/', (call): DeliveryTrail => {
    const { merchant, fields } = call
    const { order, delivery } = deliveryOf(call, fields.id)
    if (isOwnDelivery(delivery) || ![ACCEPTED, UNDERWAY].includes(delivery.status)) {
      throw refuse('暂无骑手位置信息', 7098)
    }
    const shop = merchant.shops.find(({ id }) => id === order.shop_id)!
    const hasGoods = delivery.status === UNDERWAY
    const outside = position(shop.gcj02_longitude + 0.011, shop.gcj02_latitude - 0.006)
    const [from, to] = hasGoods ? [shop, order as Position] : [outside, shop]
    const minutes = (Date.now() - delivery.tracks.at(-1)!.time * 1000) / merchant.part(seedPace).minute
    const rider = between(from, to, 1 - 0.5 ** (minutes / HALF_WAY))
    return {
      dispatcher: rider,
      sender: shop,
      distance: wayText(distance(rider, to)),
      is_dispatch: hasGoods ? 1 : 0,
    }
  })
})
