/*
 * Turns the deliveries of an order into records for display, and answers requests about
 * cancelling, appointing a courier, and the history of a customer's requests. The status of a
 * delivery steers most of it: it decides the buttons in actionsOf, the penalty, and whether a
 * courier can still be appointed. Display data is built from the order's tracks and log, while
 * changes go through the functions in life. Fees on a delivery are in fen and become yuan text in
 * the cancel notice.
 */
import type { CancelNotice, DeliveryAction, DeliveryRecord, DeliveryStep, OrderEvent } from '@/types/delivery'
import { deliveryOf, orderOf } from '../orderList'
import * as life from '../orders'
import { refuse } from '../reply'
import { couriersOf } from '../seed/riders'
import { area, type Call } from '../service'
import { clock, dayName, stamp } from '../time'

/** Providers that ask why a courier is called off. */
const reasons: Record<string, string[]> = {
  dada: ['顾客取消订单', '商品未备好', '联系不上骑手', '骑手距离太远', '改用其他配送'],
  uupt: ['顾客取消订单', '骑手迟迟未到店', '信息填写有误'],
}

/** Providers that let a merchant choose the courier. */
const appointing = ['dada', 'shunfeng', 'bingex']

/** What the merchant pays for a courier who has set out already. Fen. */
const PENALTY = 200
/**
 * Fen, like the penalty. It is added on top of the fee paid to show a price before discount.
 */
const DISCOUNT = 150

/**
 * True from the moment a courier accepts until the goods arrive or are on their way back; waiting
 * for a courier doesn't count.
 */
const isOnTheWay = ({ status }: life.DemoDelivery) => [life.ACCEPTED, life.UNDERWAY].includes(status)

/**
 * Picks the buttons for one delivery by who delivers and how far it has come. The order of the
 * list is the order in the record.
 */
function actionsOf(delivery: life.DemoDelivery): DeliveryAction[] {
  const { status, logistic_tag } = delivery
  const cancel = { text: '取消配送', icon: 'order-delivery-cancel-all', callback: 'cancelDelivery' }
  const call = { text: '联系骑手', icon: 'phone', callback: 'callPhone' }
  // Tested first, so that own deliveries never reach the courier cases below. They can be
  // cancelled or finished until they arrive.
  if (life.isOwnDelivery(delivery)) {
    const finish = { text: '完成配送', icon: 'order-delivery-done', callback: 'doneOrder' }
    return status < life.ARRIVED ? [cancel, finish] : []
  }
  // With no courier yet there is nobody to phone. A waiting 'dada' delivery gets three buttons, a
  // waiting 'uupt' delivery just cancel and tip.
  if (status === life.WAITING) {
    const appoint = { text: '追加配送员', icon: 'rider', callback: 'bindAppoint', request: 1, hidden: 1 }
    const tip = { text: '加小费', icon: 'wallet-o', callback: 'addTip' }
    // First, so that the others keep their place when it appears.
    return [...(appointing.includes(logistic_tag) ? [appoint] : []), cancel, tip]
  }
  if (isOnTheWay(delivery)) {
    return [cancel, { text: '续重加价', icon: 'product', callback: 'addWeightFee' }, call]
  }
  // Goods on their way back can't be cancelled any more, so what remains is to phone the courier
  // or confirm the return.
  if (status === life.RETURNING) {
    return [call, { text: '物品送回', icon: 'return', callback: 'deliveryGoodsReturn' }]
  }
  // A courier's delivery in any other state, such as arrived, offers nothing.
  return []
}

/**
 * Metres to kilometres with one decimal: 1540 gives '1.5km'.
 */
const kilometres = ({ delivery_distance }: life.DemoOrder) => `${(delivery_distance / 1000).toFixed(1)}km`

function recordOf(order: life.DemoOrder, delivery: life.DemoDelivery, origin: string): DeliveryRecord {
  const { id, logistic_tag, logistic_name, delivery_name, delivery_phone, status, track } = delivery
  // Wishes may be left out. A time of 0 means no chosen time and leaves delay_time_fmt empty.
  const { remark = '', weight = 1, time = 0 } = delivery.wishes
  const isOwn = life.isOwnDelivery(delivery)
  const steps = delivery.tracks.map(({ time: at, title }, index): DeliveryStep => {
    // The index counts from the oldest track, before the list is reversed below. That step alone
    // carries the delivery number and the provider's service link, and own deliveries have
    // neither.
    const isFirst = index === 0 && !isOwn
    // Recognised by how the title begins, so the text written to the tracks has to keep this
    // beginning or the courier's name and phone disappear.
    const hasCourier = title.startsWith('骑手已接单')
    return {
      ctime: stamp(at).slice(5, 16),
      title,
      description: hasCourier ? `骑手 <b>${delivery_name}</b> ${delivery_phone}` : '',
      tail: hasCourier && isOnTheWay(delivery) ? 1 : 0,
      ...(isFirst && {
        delivery_no: `QS${id.replace('e', '')}`,
        logistic_kefu: { name: `${logistic_name}客服`, link: `${origin}/demo/site/help/page/?id=56` },
      }),
    }
  })
  // Reversing touches just the steps built above, not the tracks of the delivery. A delivery
  // number comes from its id without the first 'e': 'e12' became 'QS12'.
  return {
    id,
    order_id: order.id,
    logistic_tag,
    logistic_name,
    delivery_phone,
    status,
    track,
    ctime: stamp(delivery.ctime),
    send_fee: delivery.send_fee,
    tip: delivery.tip,
    delay_time: time,
    delay_time_fmt: time ? `${dayName(time)} ${clock(time)}` : '',
    remark,
    distance: kilometres(order),
    weight,
    is_cancel_reason: logistic_tag in reasons ? 1 : 0,
    is_pre_cancel: !isOwn && isOnTheWay(delivery) ? 1 : 0,
    // The latest first.
    tracks: steps.reverse(),
    actions: actionsOf(delivery),
  }
}

/**
 * Always two decimals: 250 gives '2.50'.
 */
const yuan = (fen: number) => (fen / 100).toFixed(2)

/** What happened to an order since a customer asked for something. */
function eventsSince(order: life.DemoOrder, request: string) {
  // Searches from the end, so after two requests only the later one and what followed it are
  // returned. The request itself comes first in the result; without a match the result is empty.
  const first = order.log.findLastIndex(({ text }) => text.startsWith(request))
  const entries = first < 0 ? [] : order.log.slice(first)
  return entries.map(({ time, text }): OrderEvent => ({ ctime: stamp(time), title: text }))
}

/** What can be done about a courier who was called, wherever the order lives. */
export default area(({ main, orders }) => {
  orders.get('/delivery/list/', (call) => {
    const order = orderOf(call, call.fields.id)
    return order.deliveries.map((delivery) => recordOf(order, delivery, call.origin))
  })

  // The number sent back for a reason is its place in the list, starting at 1. Providers without
  // reasons get an empty list.
  orders.post('/delivery/cancelReason/', ({ fields }) =>
    (reasons[fields.tag ?? ''] ?? []).map((name, index) => ({ name, value: index + 1 })),
  )

  orders.post('/delivery/preCancel/', (call): CancelNotice[] => {
    const { delivery } = deliveryOf(call, call.fields.id)
    // Nothing is charged while no courier has accepted. Afterwards a fee of 800 fen without a tip
    // shows a penalty of 2.00 and 6.00 back.
    const penalty = isOnTheWay(delivery) ? PENALTY : 0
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

  orders.get('/delivery/getOrderDeliveryFeeDetail/', (call) => {
    const { send_fee, logistic_tag } = deliveryOf(call, call.fields.id).delivery
    // A delivery that cost nothing gets zeros; otherwise the discount would make up an original
    // price.
    if (!send_fee) return { origin_fee: 0, discount_fee: 0, service_pkg: [], send_fee }
    const insured = logistic_tag === 'bingex' ? 1 : 0
    // The parts add up to the fee paid. An insured delivery of 800 fen shows 850 as origin: 850
    // less 150 discount plus 100 insurance is 800. The insurance is listed in yuan, hence the
    // factor of 100 above.
    return {
      origin_fee: send_fee + DISCOUNT - insured * 100,
      discount_fee: DISCOUNT,
      service_pkg: [
        ...(insured ? [{ title: '保价服务', fee: insured }] : []),
        { title: '保温箱', fee: 0 },
        { title: '送货上门', fee: 0 },
      ],
      send_fee,
    }
  })

  // Uses the same two conditions as the appoint button in actionsOf, so the two should change
  // together.
  orders.post('/appoint/rights/', (call) => {
    const { delivery } = deliveryOf(call, call.fields.delivery_id)
    return delivery.status === life.WAITING && appointing.includes(delivery.logistic_tag)
  })

  const couriersFor = (call: Call) => {
    const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
    return couriersOf(delivery.logistic_tag, String(order.shop_id))
  }

  /** A scanned code belongs to one of them. */
  orders.get('/appoint/dispatcher/', (call) => {
    const { code } = call.fields
    const couriers = couriersFor(call)
    // The length of the code picks the courier, so the same code finds the same one while the list
    // is unchanged: 5 characters among 3 couriers give index 2.
    return code ? [couriers[code.length % couriers.length]] : couriers
  })

  orders.post('/dispatcher/post/', (call) => {
    const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
    // Checked first, since a courier who has accepted must not be replaced by a later choice.
    if (delivery.status !== life.WAITING) throw refuse('骑手已接单，不能指派配送员')
    const courier = couriersFor(call).find(({ id }) => id === call.fields.dispatcher_id)
    // An unknown id is refused when it is a number other than 0. A missing, empty or 0 id appoints
    // nobody and ends without an error.
    if (courier) life.acceptDelivery(call.merchant, order, courier, delivery)
    else if (Number(call.fields.dispatcher_id)) throw refuse('该配送员已下线，请重新选择')
  })

  orders.get('/cancel/detail/', (call): OrderEvent[] => {
    const order = orderOf(call, call.fields.id)
    const { id, source_cancel_id, after_service_type, cancel_status } = order
    // The first entry is the customer's request, the rest are what followed. Without a request the
    // answer is an empty list.
    const [request, ...answers] = eventsSince(order, '顾客申请')
    if (!request) return []
    // The status is included just while an answer is still due.
    const waits = life.awaitsAnswer(order) ? { cancel_status } : {}
    // The last event alone gets the ids and the type of service. If nothing followed the request,
    // that is the request itself, with its reason as description.
    return [{ ...request, description: order.cancel.reason }, ...answers].map((event, index, { length }) =>
      index === length - 1
        ? { ...event, ...waits, id, order_id: id, source_cancel_id, after_service_type }
        : event,
    )
  })

  orders.get('/OrderAudit/detail/', (call): OrderEvent[] => {
    const order = orderOf(call, call.fields.id)
    const request = {
      ctime: stamp(order.ctime),
      title: '顾客申请改单',
      description: '送达时间推迟 <b>30 分钟</b>',
    }
    // The request is made up from the order's own time and always leads. Agreed changes come
    // before refused ones, whatever their times.
    return [request, ...eventsSince(order, '已同意改单'), ...eventsSince(order, '已拒绝改单')]
  })

  main.post('/order/saveOrderMedia/', (call) => {
    // Photos arrive as JSON text; a missing field counts as an empty list.
    const photos = JSON.parse(call.fields.images ?? '[]')
    life.sendPhotos(call.merchant, orderOf(call, call.fields.id), photos)
  })
})
