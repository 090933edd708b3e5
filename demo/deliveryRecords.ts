/*
 * Turns a delivery and its order into the record that the client shows, with texts, a timeline and
 * the buttons for the current state. `recordOf` builds the record and lets `actionsOf` choose the
 * buttons; both depend on the status and on whether it is an own delivery. `eventsSince` reads the
 * order's log instead. Nothing here changes an order or a delivery.
 */
import type { DeliveryAction, DeliveryRecord, DeliveryStep, OrderEvent } from '@/types/delivery'
import * as life from './orders'
import { clock, dayName, stamp } from './time'
import { feeOf } from './wallets'

/** Courier companies that ask why a courier is called off, with the reasons to choose from. */
export const reasons: Record<string, string[]> = {
  dada: ['顾客取消订单', '商品未备好', '联系不上骑手', '骑手距离太远', '改用其他配送'],
  uupt: ['顾客取消订单', '骑手迟迟未到店', '信息填写有误'],
}

/** Courier companies that let a merchant choose the courier. */
export const appointing = ['dada', 'shunfeng', 'bingex']

/**
 * Own deliveries return early and never reach the courier companies' cases. A status that no
 * branch covers leaves the record without buttons.
 */
function actionsOf(delivery: life.DemoDelivery): DeliveryAction[] {
  const { status, logistic_tag } = delivery
  const cancel = { text: '取消配送', icon: 'order-delivery-cancel-all', callback: 'cancelDelivery' }
  const call = { text: '联系骑手', icon: 'phone', callback: 'callPhone' }
  if (life.isOwnDelivery(delivery)) {
    const finish = { text: '完成配送', icon: 'order-delivery-done', callback: 'doneOrder' }
    if (status === life.UNDERWAY) return [cancel, finish]
    // Statuses are compared as numbers, so only those below `ARRIVED` can still be cancelled.
    return status < life.ARRIVED ? [cancel] : []
  }
  if (status === life.WAITING) {
    const appoint = { text: '追加配送员', icon: 'rider', callback: 'bindAppoint', request: 1, hidden: 1 }
    const tip = { text: '加小费', icon: 'wallet-o', callback: 'addTip' }
    // The buttons are right-aligned: with `appoint` first, the others keep their places when it appears.
    return [...(appointing.includes(logistic_tag) ? [appoint] : []), cancel, tip]
  }
  if (life.isOnTheWay(delivery)) {
    return [cancel, { text: '续重加价', icon: 'product', callback: 'addWeightFee' }, call]
  }
  if (status === life.RETURNING) {
    return [call, { text: '物品送回', icon: 'return', callback: 'deliveryGoodsReturn' }]
  }
  return []
}

export function recordOf(order: life.DemoOrder, delivery: life.DemoDelivery, origin: string): DeliveryRecord {
  const { id, logistic_tag, logistic_name, delivery_name, delivery_phone, status, track } = delivery
  const { remark = '', weight = 1, time = 0 } = delivery.wishes
  const isOwn = life.isOwnDelivery(delivery)
  const steps = delivery.tracks.map(({ time: at, title }, index): DeliveryStep => {
    // Counted before the list is reversed, so this is the first entry of `tracks`. Own deliveries
    // get neither number nor contact.
    const isFirst = index === 0 && !isOwn
    // The step is recognised by how its title begins; another wording there would lose the
    // courier's name and phone.
    const hasCourier = title.startsWith('骑手已接单')
    return {
      ctime: stamp(at).slice(5, 16),
      title,
      description: hasCourier ? `骑手 <b>${delivery_name}</b> ${delivery_phone}` : '',
      tail: hasCourier && life.isOnTheWay(delivery) ? 1 : 0,
      ...(isFirst && {
        delivery_no: `QS${id.replace('e', '')}`,
        logistic_kefu: { name: `${logistic_name}客服`, link: `${origin}/demo/site/help/page/?id=56` },
      }),
    }
  })
  // `map` made `steps` a new array, so reversing it leaves `delivery.tracks` in order. 1234 metres
  // become `1.2km`.
  return {
    id,
    order_id: order.id,
    logistic_tag,
    logistic_name,
    delivery_phone,
    status,
    track,
    ctime: stamp(delivery.ctime),
    ...feeOf(delivery),
    delay_time: time,
    delay_time_fmt: time ? `${dayName(time)} ${clock(time)}` : '',
    remark,
    distance: `${(delivery.metres / 1000).toFixed(1)}km`,
    weight,
    is_cancel_reason: logistic_tag in reasons ? 1 : 0,
    is_pre_cancel: !isOwn && life.isOnTheWay(delivery) ? 1 : 0,
    // The latest first.
    tracks: steps.reverse(),
    actions: actionsOf(delivery),
  }
}

/** The order's events since the customer's last request, whose log entry begins with `request`. */
export function eventsSince(order: life.DemoOrder, request: string) {
  // Only the latest request counts, and its own entry is included: with matches at 2 and 5 among 8
  // entries, 5 to 7 are returned. Without a match the list is empty.
  const first = order.log.findLastIndex(({ text }) => text.startsWith(request))
  const entries = first < 0 ? [] : order.log.slice(first)
  return entries.map(({ time, text }): OrderEvent => ({ ctime: stamp(time), title: text }))
}
