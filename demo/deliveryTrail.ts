import { ACCEPTED, UNDERWAY, type DemoDelivery, type DemoOrder } from './orders'
import { distance, position, type Position } from './seed/places'
import { seedPace } from './time'
import type { Merchant } from './world'

/** Minutes that a courier needs for half of the way. Half of the rest takes as many again. */
const HALF_WAY = 5

const between = (from: Position, to: Position, part: number) =>
  position(
    from.gcj02_longitude + (to.gcj02_longitude - from.gcj02_longitude) * part,
    from.gcj02_latitude + (to.gcj02_latitude - from.gcj02_latitude) * part,
  )

export const wayText = (metres: number) =>
  metres > 1000 ? `${(metres / 1000).toFixed(1)}公里` : `${metres}米`

export const isOnTheRoad = ({ status }: DemoDelivery) => [ACCEPTED, UNDERWAY].includes(status)

/** Where a courier is now: first on the way to the shop, then to the customer. */
export function courierWay(merchant: Merchant, order: DemoOrder, delivery: DemoDelivery) {
  const shop = merchant.shops.find(({ id }) => id === order.shop_id)!
  const hasGoods = delivery.status === UNDERWAY
  const outside = position(shop.gcj02_longitude + 0.011, shop.gcj02_latitude - 0.006)
  const [from, to] = hasGoods ? [shop, order as Position] : [outside, shop]
  const minutes = (Date.now() - delivery.tracks.at(-1)!.time * 1000) / merchant.part(seedPace).minute
  const at = between(from, to, 1 - 0.5 ** (minutes / HALF_WAY))
  return { at, shop, hasGoods, left: distance(at, to) }
}
