import type { DeliveryTrail } from '@/types/orderDetail'
import { courierWay, isOnTheRoad, wayText } from '../deliveryTrail'
import { deliveryOf } from '../orderList'
import { isOwnDelivery } from '../orders'
import { refuse } from '../reply'
import { area } from '../service'

export default area(({ orders }) => {
  orders.get('/delivery/trail/', (call): DeliveryTrail => {
    const { order, delivery } = deliveryOf(call, call.fields.id)
    // The merchant's own riders can be followed like couriers. Anybody else who delivers for the shop can't.
    const isFollowed = delivery.logistic_tag === 'rider' || !isOwnDelivery(delivery)
    if (!isFollowed || !isOnTheRoad(delivery)) throw refuse('暂无骑手位置信息', 7098)
    const { at, shop, hasGoods, left } = courierWay(call.merchant, order, delivery)
    return { dispatcher: at, sender: shop, distance: wayText(left), is_dispatch: hasGoods ? 1 : 0 }
  })
})
