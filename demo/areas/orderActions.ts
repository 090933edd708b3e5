/*
 * Carries out staff actions on a single order: answering a cancellation, cancelling, tipping or
 * finishing a delivery, and reading customer, goods and courier photos. A request names either an
 * order or one of its deliveries, and the matching lookup gives the handler both where it needs
 * them. Changes go through the order functions, after the handler's own checks have passed. One
 * further route adds a delivery company to the merchant's wallets.
 */
import { deliveryOf, orderOf, realCustomer } from '../orderList'
import * as life from '../orders'
import { found, refuse } from '../reply'
import { providers, seedWallets } from '../seed/logistics'
import { area } from '../service'

const REFUSE = '2'
const REFUND_ONLY = '3'

/** A provider whose couriers bring what they have picked up. */
const KEEPS_GOODS = 'bingex'

/** What a staff member does with one order, wherever it lives. */
export default area(({ main, orders }) => {
  orders.post('/cancel/submit/', (call) => {
    const { id, status, content, refund_id } = call.fields
    const order = orderOf(call, id)
    // The refund id is optional, but one that is sent must be the order's current one, so an
    // answer to an outdated request is turned down.
    if (refund_id && refund_id !== order.source_cancel_id) throw refuse('退款单不存在')
    // Every status except REFUSE agrees to the cancellation, and '3' limits it to the refund. Only
    // a refusal needs a reason, so the content is checked after this.
    if (status !== REFUSE)
      return life.agreeCancel(call.merchant, order, { onlyRefund: status === REFUND_ONLY })
    if (!content) throw refuse('请填写拒绝原因')
    life.refuseCancel(call.merchant, order, content)
  })

  orders.post('/delivery/cancel/', (call) => {
    const { id, order_id } = call.fields
    // With an id one delivery is meant. Without it the whole order is, and `delivery` stays
    // undefined all the way to cancelDeliveries.
    const { order, delivery } = id
      ? deliveryOf(call, id)
      : { order: orderOf(call, order_id), delivery: undefined }
    // An order may have no current delivery; the empty object then leaves both values undefined
    // and the check below lets the call through.
    const { logistic_tag, status } = delivery ?? life.currentDelivery(order) ?? {}
    if (logistic_tag === KEEPS_GOODS && status === life.UNDERWAY) {
      return { code: 1, error_tips: '骑手已取货，闪送不支持取消，请联系骑手处理' }
    }
    life.cancelDeliveries(call.merchant, order, delivery)
  })

  orders.post('/delivery/tips/', (call) => {
    const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
    life.addTip(call.merchant, order, Number(call.fields.tips), delivery)
  })

  orders.post('/delivery/finish/', (call) => {
    const { order, delivery } = deliveryOf(call, call.fields.id)
    if (!life.isOwnDelivery(delivery)) throw refuse('骑手配送中，不能手动完成')
    life.finishOrder(call.merchant, order)
    const { longitude, latitude } = call.fields
    if (longitude && latitude) {
      // The position takes the time of the last log entry, which must exist. Since finishOrder has
      // already run, the position follows whatever that call logged.
      order.log.push({ time: order.log.at(-1)!.time, text: `完成位置 ${longitude},${latitude}` })
    }
  })

  orders.get('/order/getRealUserInfo/', (call) => realCustomer(orderOf(call, call.fields.id)))

  orders.get('/order/getOrderGoods/', (call) => {
    const { goods, extra, is_group, sn, id } = orderOf(call, call.fields.id)
    if (is_group === 1) {
      // Lines without an order_id belong to the order itself. The set keeps first-seen order,
      // which numbers the parts: sn 12 gives 12-1, 12-2 and so on.
      const ids = [...new Set(goods.map((line) => line.order_id ?? id))]
      const part = (order: number | string, index: number) => [
        order,
        { sn: `${sn}-${index + 1}`, goods: goods.filter((line) => (line.order_id ?? id) === order) },
      ]
      return Object.fromEntries(ids.map(part))
    }
    const goods_copy = goods.map((line) => `${line.goods_name} x${line.number}`).join('\n')
    // The first two entries of `extra` are not gifts, and empty entries are dropped.
    return { goods, goods_copy, gift: extra.slice(2).filter(Boolean) }
  })

  orders.post('/delivery/courierPhoto/', (call) => {
    const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
    // The goods' own pictures stand in for courier photos. Pickup photos appear from UNDERWAY
    // upwards, so the status numbers must rise with progress.
    const photos = order.goods.map(({ thumb }) => thumb)
    return {
      courier_pickup_photos: delivery.status >= life.UNDERWAY ? photos : [],
      courier_delivery_photos: delivery.status === life.ARRIVED ? photos.slice(0, 1) : [],
    }
  })

  main.post('/logistic/juhe/', ({ fields, merchant }) => {
    if (fields.agree_juhe_protocol !== '1') throw refuse('请先同意《聚合配送服务协议》')
    const { tag, name } = found(
      providers.find((provider) => provider.tag === fields.channel),
      '配送平台不存在',
    )
    const wallets = merchant.part(seedWallets)
    const shop_id = Number(fields.shop_id)
    // The new id is one above the highest, so 3 and 7 lead to 8. This needs at least one account
    // in the list, because the maximum of nothing is -Infinity.
    const id = Math.max(...wallets.providers.map((provider) => provider.id)) + 1
    wallets.providers.push({ id, shop_id, tag, name, balance: 0 })
    return { logistic_id: id }
  })
})
