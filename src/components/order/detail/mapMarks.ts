/*
 * Decides which markers an order's map shows, at which height and with which label. `mapMarks`
 * tells apart pickup by the customer, waiting for a courier and a courier on the road, and takes
 * the label from `shopDistance` or `riderDistance`. Coordinates pass through the caller's
 * `Locate`, so nothing here depends on one map platform.
 */
import customerIcon from '@/assets/images/marker_customer.svg'
import waitingIcon from '@/assets/images/marker_customer_delivery.svg'
import riderIcon from '@/assets/images/marker_rider.svg'
import shopIcon from '@/assets/images/marker_shop.svg'
import { above0 } from '@/components/order/card/orderFacts'
import type { DeliveryTrail, OrderDetail, Place } from '@/types/orderDetail'

interface Spot {
  lng: number | string
  lat: number | string
}

/** Reads the coordinates that the map platform uses; empty texts where there are none. */
export type Locate = (place?: Place) => Spot

/**
 * Of two marks at the same place, the one with the higher `zIndex` covers the other.
 */
export interface MapMark extends Spot {
  icon: string
  zIndex: number
  label?: string
}

/**
 * Rejects the empty texts that `Locate` gives for a missing place.
 */
const isKnown = ({ lng, lat }: Spot) => above0(lng) && above0(lat)
const isErrand = ({ delivery_type }: OrderDetail) => Number(delivery_type) === 9

/** Whether a courier has taken the order. */
export const isOnRoad = ({ is_picker, status }: OrderDetail) =>
  !above0(is_picker) && ['pickup', 'delivering'].includes(status)

function shopDistance(order: OrderDetail) {
  const metres = Number(order.delivery_distance)
  // Written as a negation so that NaN, from a missing or unreadable distance, also ends here with
  // an empty label.
  if (!(metres > 0)) return ''
  const isToCustomer = isErrand(order) && ['confirm', 'delivery'].includes(order.status)
  // Exactly 1000 is shown as "1000 米", 1500 as "1.5 公里".
  const text = metres > 1000 ? `${(metres / 1000).toFixed(1)} 公里` : `${metres} 米`
  return `${isToCustomer ? '商家距离顾客' : '距离门店'} ${text}`
}

function riderDistance(order: OrderDetail, { is_dispatch, distance = '' }: DeliveryTrail) {
  // Errands go by the status alone and ignore `is_dispatch`, which decides for the other orders.
  if (isErrand(order)) return `骑手距离${order.status === 'pickup' ? '顾客' : '商家'}${distance}`
  return `${above0(is_dispatch) ? '距离顾客' : '距离门店'}  ${distance}`
}

/** The markers on an order's map: customer and shop, and the courier once the position is known. */
export function mapMarks(order: OrderDetail, at: Locate, trail?: DeliveryTrail): MapMark[] {
  // The order record itself carries the customer's coordinates, so it is passed as a place.
  const [customer, shop] = [at(order), at(order.shop)]
  const shopMark = { icon: shopIcon, zIndex: 100 }
  // Comes before the check of the customer's place, because someone who picks the order up needs
  // only the shop on the map.
  if (above0(order.is_picker)) return isKnown(shop) ? [{ ...shop, ...shopMark, label: '到店自提' }] : []
  if (!isKnown(customer)) return []
  if (!isOnRoad(order)) {
    // The customer lies above the shop here, but at 99 below both shop and courier once the order
    // is on the road.
    const mark = { ...customer, icon: customerIcon, zIndex: 101 }
    return isKnown(shop)
      ? [
          { ...mark, label: shopDistance(order) },
          { ...shop, ...shopMark },
        ]
      : [mark]
  }
  const mark = { ...customer, icon: waitingIcon, zIndex: 99 }
  // Until the trail has arrived, the customer stands alone. Afterwards the shop's mark uses the
  // sender's place from the trail, not `order.shop`.
  if (!trail) return [mark]
  return [
    mark,
    { ...at(trail.dispatcher), icon: riderIcon, zIndex: 101, label: riderDistance(order, trail) },
    { ...at(trail.sender), ...shopMark },
  ]
}
