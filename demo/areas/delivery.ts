/*
 * Answers the requests around delivering an order: quotes, calling a courier, tips, cancelling,
 * extra weight, and saved remarks and riders. A handler typically looks up the order or delivery
 * named in the request fields, checks rights, state or money, and then makes the change, so the
 * checks have to stay first. Remarks and frequent riders are kept per merchant and reached through
 * merchant.part, so what one handler saves another one reads. Tips and weight fees arrive in yuan,
 * while send_fee and tip on a delivery are in fen.
 */
import type { BatchQuote, BatchSendGroup, CancelNotice } from '@/types/delivery'
import { dispatchTypeOf, feeDetail, needMoney, quote, seedTerms } from '../deliveryPrices'
import { reasons, recordOf } from '../deliveryRecords'
import { callChosen } from '../autoDispatch'
import { contextOf, send, sendSeveral } from '../dispatch'
import { each } from '../orderBatch'
import { deliveryOf, orderOf, showOrder } from '../orderList'
import * as life from '../orders'
import { refuse } from '../reply'
import { ridersOf } from '../riders'
import { needAccess } from '../rights'
import { ownDelivery } from '../seed/logistics'
import { pendingMessages } from '../seed/messages'
import { seedRemarks } from '../seed/remarks'
import { seedFrequentRiders } from '../seed/riders'
import { area, type Call } from '../service'
import { accountsOf, yuan } from '../wallets'

/**
 * Ids of '12,15' give two lookups in that order. Without ids the split still yields one empty
 * string, so orderOf runs once with an empty id.
 */
const ordersOf = (call: Call) => (call.fields.ids ?? '').split(',').map((id) => orderOf(call, id))

/** With this courier company a delivery can't be cancelled once the courier has the goods. */
const KEEPS_GOODS = 'bingex'

/** The price in yuan for `weight` extra kilograms. */
function weightFee(weight = '') {
  // Written as a negation so that text that isn't a number is turned down too: NaN > 0 is false. A
  // missing weight counts as 0.
  if (!(Number(weight) > 0)) return { amount: 0, error_tips: '请选择重量' }
  if (Number(weight) > 30) return { amount: 0, error_tips: '最多可加30千克' }
  // Two yuan per kilogram: '3' gives 6, and the highest weight allowed, 30, gives 60. No
  // error_tips here, which is how payAddWeightFee tells a valid weight.
  return { amount: Number(weight) * 2 }
}

/** Adds a tip for the courier, if the account that pays the delivery has the money for it. */
function addTip({ merchant, fields }: Call, order: life.DemoOrder, delivery = life.currentDelivery(order)) {
  const tips = Number(fields.tips)
  // The tip is in yuan but needMoney takes fen, so a tip of 5 is checked as 500. The check has to
  // precede the booking below.
  needMoney(merchant, delivery, tips * 100)
  life.addTip(merchant, order, tips, delivery)
}

export default area(({ main, orders }, world) => {
  // Sorts the wanted orders by shop and offers each shop its own accounts followed by the
  // merchant's own ways to deliver. Shops with none of the wanted orders are dropped at the end.
  orders.post('/delivery/getsOrderSendInfo/', (call): BatchSendGroup[] => {
    const wanted = ordersOf(call)
    const { rider, other } = ownDelivery
    const own = Object.entries({ rider, other }).map(([tag, name]) => ({ id: 0, tag, name: name! }))
    return call.merchant.shops
      .map((shop) => ({
        shop: { title: shop.title },
        orders: wanted.filter(({ shop_id }) => shop_id === shop.id).map(({ id }) => ({ id })),
        logistic: [
          ...accountsOf(call.merchant, shop.id).map(({ id, tag, name }) => ({ id, tag, name })),
          ...own,
        ],
      }))
      .filter((group) => group.orders.length)
  })

  orders.post('/delivery/multiAmount/', async (call): Promise<BatchQuote> => {
    const { merchant, fields } = call
    const logisticTag = fields.logistic_tag ?? ''
    // A provider without terms answers without a delay of its own, as the fallback is 0
    // milliseconds.
    const { delay = 0 } = merchant.part(seedTerms)[logisticTag] ?? {}
    await new Promise((resolve) => setTimeout(resolve, delay))
    const quotes = ordersOf(call).map((order) => {
      const { amount, fee, coupon, preId, distance, distance_fmt, message } = quote(merchant, order, {
        logisticTag,
      })
      // One order without a price refuses the whole batch, so the totals below never cover just a
      // part of it.
      if (amount === undefined) throw refuse(`${life.serialOf(merchant, order)}号订单${message}`)
      return { order_id: order.id, amount, fee, coupon, preId, distance, distance_fmt }
    })
    // A quote without the field counts as 0, and Number lets the field be text.
    const total = (field: 'fee' | 'coupon') => quotes.reduce((sum, each) => sum + Number(each[field] ?? 0), 0)
    // The coupon total is multiplied by 100, the fee total isn't: coupons of 1.5 and 0.5 give 200.
    // Rounding removes fractions left by decimal sums. The rows leave out fee and coupon, which
    // are reported as totals.
    return {
      total_fee: total('fee'),
      total_coupon: Math.round(total('coupon') * 100),
      orders: quotes.map(({ fee: _fee, coupon: _coupon, ...row }) => row),
    }
  })

  orders.post('/delivery/getSendInfo/', (call) => ({
    ...contextOf(world, call),
    delivery_remark: call.merchant.part(seedRemarks).usual,
  }))

  // Both paths share one handler, so they can't quote different prices for the same fields.
  for (const path of ['/delivery/price/', '/delivery/ckPrice/']) {
    orders.post(path, async (call) => {
      const { delay = 0 } = call.merchant.part(seedTerms)[call.fields.logisticTag ?? ''] ?? {}
      await new Promise((resolve) => setTimeout(resolve, delay))
      return quote(call.merchant, orderOf(call, call.fields.id), call.fields)
    })
  }

  orders.post('/delivery/submit/', (call) => {
    needAccess(call.account, 4)
    return send(call, orderOf(call, call.fields.id), call.fields)
  })

  orders.post('/delivery/multiSubmit/', (call) => {
    needAccess(call.account, 4)
    // Takes a single order id; sendSeveral gets the whole call for the rest of the fields.
    return sendSeveral(call, orderOf(call, call.fields.id))
  })

  orders.get('/delivery/list/', (call) => {
    const order = orderOf(call, call.fields.id)
    return order.deliveries.map((delivery) => recordOf(order, delivery, call.origin))
  })

  // Values count from 1 in list order, so reordering a provider's reasons changes what a value
  // means. An unknown tag gives an empty list.
  orders.post('/delivery/cancelReason/', ({ fields }) =>
    (reasons[fields.tag ?? ''] ?? []).map((name, index) => ({ name, value: index + 1 })),
  )

  // Works in fen and shows yuan: a fee of 800 and a tip of 200 with a penalty of 200 show as 10.00
  // paid, 2.00 penalty and 8.00 back.
  orders.post('/delivery/preCancel/', (call): CancelNotice[] => {
    const { delivery } = deliveryOf(call, call.fields.id)
    const penalty = life.tellPenalty(delivery)
    const line = (title: string, fen: number, color = '') => ({
      title,
      content: { value: yuan(fen), unit: '元', color },
    })
    return [
      { title: '配送状态', content: { value: delivery.track } },
      line('已付配送费', delivery.send_fee + delivery.tip),
      line('取消违约金', penalty, '#fd4801'),
      line('预计退款', delivery.send_fee + delivery.tip - penalty, '#ff7326'),
    ]
  })

  orders.post('/delivery/confirmGoodsReturn/', (call) => {
    const { order, delivery } = deliveryOf(call, call.fields.id)
    life.returnGoods(call.merchant, order, delivery)
  })

  orders.get('/delivery/getOrderDeliveryFeeDetail/', (call) =>
    feeDetail(deliveryOf(call, call.fields.id).delivery),
  )

  orders.post('/delivery/cancel/', (call) => {
    const { id, order_id } = call.fields
    // With an id one delivery is meant. With just an order_id, delivery stays undefined and
    // cancelDeliveries gets the order alone.
    const { order, delivery } = id
      ? deliveryOf(call, id)
      : { order: orderOf(call, order_id), delivery: undefined }
    // For a whole order the check below looks at the current delivery. An order without one gives
    // an empty object, which passes the check.
    const { logistic_tag, status } = delivery ?? life.currentDelivery(order) ?? {}
    // Answered with a code and a text, not thrown as a refusal. Returning here keeps
    // cancelDeliveries from running.
    if (logistic_tag === KEEPS_GOODS && status === life.UNDERWAY) {
      return { code: 1, error_tips: '骑手已取货，闪送不支持取消，请联系骑手处理' }
    }
    life.cancelDeliveries(call.merchant, order, delivery)
  })

  orders.post('/delivery/tips/', (call) => {
    const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
    addTip(call, order, delivery)
  })

  orders.post('/delivery/finish/', (call) => {
    const { order, delivery } = deliveryOf(call, call.fields.id)
    // Staff may finish just what the shop delivers itself; a courier's delivery is turned down
    // before the order changes.
    if (!life.isOwnDelivery(delivery)) throw refuse('骑手配送中，不能手动完成')
    life.finishOrder(call.merchant, order)
    const { longitude, latitude } = call.fields
    if (longitude && latitude) {
      // Runs after finishOrder and borrows the time of the newest log entry, so the place carries
      // the same time as the entry before it. The log must not be empty here.
      order.log.push({ time: order.log.at(-1)!.time, text: `完成位置 ${longitude},${latitude}` })
    }
  })

  // Shows the goods' thumbnails as the courier's photos. Pickup photos depend on status numbers
  // growing as a delivery proceeds; the delivery photo, one at most, needs exactly ARRIVED.
  orders.post('/delivery/courierPhoto/', (call) => {
    const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
    const photos = order.goods.map(({ thumb }) => thumb)
    return {
      courier_pickup_photos: delivery.status >= life.UNDERWAY ? photos : [],
      courier_delivery_photos: delivery.status === life.ARRIVED ? photos.slice(0, 1) : [],
    }
  })

  // No delivery is passed to addTip, so the tip goes to the current delivery of each order.
  main.post('/delivery/multiTips/', (call) => each(call, (order) => addTip(call, order)))

  orders.post('/delivery/tipsMulti/', (call) => {
    const order = orderOf(call, call.fields.order_id)
    addTip(call, order)
    // Read after addTip, so that the answer includes the new tip.
    const { tip, has_tip } = showOrder(call.merchant, order)
    return { tip, has_tip }
  })

  orders.post('/delivery/quickSend/', (call) => {
    needAccess(call.account, 4)
    return callChosen(call.merchant, orderOf(call, call.fields.id), 'is_quick', 'quick')
  })

  /** A shop with its own riders sends one of them; in other shops staff type who delivers the order. */
  orders.post('/delivery/getSelfSendConfig/', (call) => {
    const { shop_id } = orderOf(call, call.fields.order_id)
    // Just the riders of the order's own shop count, not those of the merchant's other shops.
    if (!ridersOf(call.merchant, [shop_id]).length) {
      return {
        title: '自配送',
        is_rider: 0,
        tips: { content: '填写骑手信息后，<b>顾客可以看到配送进度</b>' },
      }
    }
    const params = { id: 1, name: '自有骑手', tag: 'rider', shop_id, cur_tab: 'rider' }
    return {
      title: '自有骑手',
      is_rider: 1,
      is_open: 1,
      price: { amount: 0, dispatch_type: dispatchTypeOf(call.merchant) },
      params,
    }
  })

  orders.post('/delivery/getSendInfoByTag/', ({ account }) => ({
    delivery_name: account.real_name,
    delivery_phone: account.mobile,
  }))

  orders.post('/delivery/oneselfSend/', (call) => {
    needAccess(call.account, 4)
    const { id, delivery_name: name = '', delivery_phone: phone = '' } = call.fields
    // Missing fields become empty text, so an order can be sent without naming who delivers it.
    life.dispatchOrder(call.merchant, orderOf(call, id), { tag: 'oneself', courier: { name, phone } })
  })

  main.post('/delivery/remark/', ({ merchant }) => merchant.part(seedRemarks).saved)

  main.post('/delivery/saveRemark/', ({ fields, merchant }) => {
    // Empty text is handled apart because splitting it would save one blank remark. A comma always
    // separates: 'a,b' is saved as two remarks.
    merchant.part(seedRemarks).saved = fields.remarks ? fields.remarks.split(',') : []
    return {}
  })

  main.get('/delivery/defRemark/', ({ merchant }) => merchant.part(seedRemarks).usual)

  main.post('/delivery/saveDefRemark/', ({ fields, merchant }) => {
    // This is the remark that getSendInfo hands out as delivery_remark. A missing field clears it.
    merchant.part(seedRemarks).usual = fields.remark ?? ''
    return {}
  })

  // Request fields are text, so the shop's id is turned into text before comparing.
  main.post('/delivery/getRiders/', ({ fields, merchant }) =>
    merchant.part(seedFrequentRiders).filter(({ shop_id }) => String(shop_id) === fields.shop_id),
  )

  main.post('/delivery/clearRiders/', ({ fields, merchant }) => {
    const riders = merchant.part(seedFrequentRiders)
    // Without ids every rider is listed here, and so the whole list is cleared.
    const ids = fields.ids ? fields.ids.split(',') : riders.map(({ id }) => String(id))
    // Changes the stored array in place, because a new array would not reach the merchant's data.
    // The filter runs before splice empties it: riders 1, 2 and 3 with ids '2' leave 1 and 3.
    riders.splice(0, riders.length, ...riders.filter(({ id }) => !ids.includes(String(id))))
    return {}
  })

  orders.post('/delivery/getAddWeightFee/', (call) => {
    deliveryOf(call, call.fields.delivery_id)
    return weightFee(call.fields.weight)
  })

  orders.post('/delivery/payAddWeightFee/', (call) => {
    const { delivery } = deliveryOf(call, call.fields.delivery_id)
    const { amount, error_tips } = weightFee(call.fields.weight)
    // The fee is worked out again and must match the amount the customer saw. A bad weight has an
    // error text of its own; a mere mismatch falls back to the text about a changed price.
    if (!amount || amount !== Number(call.fields.amount)) throw refuse(error_tips ?? '价格已变化，请重新选择')
    if (!life.isOnTheWay(delivery)) throw refuse('骑手未在配送中，不能加价')
    needMoney(call.merchant, delivery, amount * 100)
    // Three extra kilograms cost 6 yuan and add 600 fen here, while the service entry below keeps
    // the fee as 6 yuan.
    delivery.send_fee += amount * 100
    // A delivery without a stated weight starts at 1, so 3 extra kilograms make it 4. Earlier
    // services are kept and the new one goes last.
    const { services = [], weight = 1 } = delivery.wishes
    delivery.wishes.services = [...services, { title: '续重加价', fee: amount }]
    delivery.wishes.weight = weight + Number(call.fields.weight)
    pendingMessages(call.merchant)
  })
})
