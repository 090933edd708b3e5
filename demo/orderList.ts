import dayjs from 'dayjs'
import type { AccountInfo } from '@/types/account'
import type { Order } from '@/types/order'
import {
  awaitsAnswer,
  currentDelivery,
  EDITED,
  everyOrder,
  isOwnDelivery,
  serialOf,
  UNDERWAY,
  wholeOf,
  type DemoOrder,
} from './orders'
import { found, orNone } from './reply'
import { accessShops } from './rights'
import type { Call } from './service'
import { clock, dayName, seconds } from './time'
import type { Merchant } from './world'

const isSecond = ({ id }: DemoOrder) => id.startsWith('e')

/** Who asks for an order, and on which back end. */
type Asker = Pick<Call, 'merchant' | 'account' | 'root'>

/** All orders of the shops that a staff member works for, with those that merged orders consist of. */
export function ownOrders({ merchant, account }: Pick<Call, 'merchant' | 'account'>) {
  const shops = accessShops(merchant, account).map(({ id }) => id)
  return everyOrder(merchant).filter(({ shop_id }) => shops.includes(shop_id))
}

/**
 * The order with this id, which may be one of a merged order's. Calls to the second back end leave out the "e" of its
 * ids. Calls to the main one keep it, since some go there for the orders of both.
 */
export function singleOrderOf(call: Asker, id = '') {
  const full = call.root === 'eleme' && !id.startsWith('e') ? `e${id}` : id
  return found(
    ownOrders(call).find((order) => order.id === full),
    '订单不存在',
  )
}

/**
 * The order that a call is about. One of a merged order's stands for the merged order: they share their state and their
 * couriers. Only what each of them has for itself, such as its customer, is asked of `singleOrderOf`.
 */
export const orderOf = (call: Asker, id?: string) => wholeOf(call.merchant, singleOrderOf(call, id))

/** A delivery with its order. On the second back end the delivery's id may come without its "e". */
export function deliveryOf(call: Asker, id = '') {
  const full = call.root === 'eleme' && !id.startsWith('e') ? `e${id}` : id
  const order = ownOrders(call).find(({ deliveries }) => deliveries.some((each) => each.id === full))
  return {
    order: found(order, '配送单不存在'),
    delivery: order!.deliveries.find((each) => each.id === full)!,
  }
}

const isOn = (merchant: Merchant, key: string) => Number(merchant.setting[key]) > 0

/** Whether staff may report the order as ready now (出餐), and whether they may send photos of the goods. */
function offers(merchant: Merchant, order: DemoOrder) {
  const isCooking = ['confirm', 'delivery', 'pickup', 'expect'].includes(order.status)
  // Shops that pick goods instead of cooking report this to one platform only, and only if they want to.
  const isPicking = Number(merchant.setting.show_meal_type) === 2
  const reported = isPicking
    ? isOn(merchant, 'show_meal')
      ? ['swiftbuy']
      : []
    : ['velmora', 'swiftbuy', 'eleme']
  const meal = isCooking && order.delivery_type !== 9 && reported.includes(order.channel_tag)
  const photos = order.wants_photos && (isCooking || order.status === 'created')
  return { meal, photos: photos && isOn(merchant, 'show_media') }
}

const isReserved = (merchant: Merchant, order: DemoOrder) =>
  order.is_subscribe > 0 && isOn(merchant, 'show_subscribe')

/** With the setting `show_delivery_order` the list of new orders leaves out orders for another day. */
const isForLater = (merchant: Merchant, order: DemoOrder) =>
  isOn(merchant, 'show_delivery_order') && dayjs.unix(order.delivery_time).isAfter(dayjs(), 'day')

/** Whether the merchant has nothing left to do for the order. */
const isOver = (order: DemoOrder) =>
  ['done', 'delete'].includes(order.status) || (order.status === 'cancel' && !awaitsAnswer(order))

type Rule = (order: DemoOrder, merchant: Merchant) => boolean
const inStatus =
  (status: string): Rule =>
  (order) =>
    order.status === status

/** Which orders each tab of the order list holds. */
const tabs: Record<string, Rule> = {
  created: (order, merchant) =>
    order.status === 'created' && !isReserved(merchant, order) && !isForLater(merchant, order),
  confirm: (order, merchant) =>
    order.status === 'confirm' &&
    !isReserved(merchant, order) &&
    // With automatic confirmation new orders come here, so this tab leaves out those for another day instead.
    !(isOn(merchant, 'auto_confirm') && isForLater(merchant, order)),
  subscribe: (order) => order.is_subscribe > 0 && ['created', 'confirm'].includes(order.status),
  delivery: inStatus('delivery'),
  pickup: inStatus('pickup'),
  delivering: inStatus('delivering'),
  expect: inStatus('expect'),
  cancel: awaitsAnswer,
  remind: (order) => order.remind.at(-1)?.status === 0 && !isOver(order),
  meal: (order, merchant) => offers(merchant, order).meal && !order.meal_status,
  media: (order, merchant) => offers(merchant, order).photos && order.media_update_times === 0,
  card: (order) => !!order.extra[1] && ['created', 'confirm'].includes(order.status),
  audit: (order) => order.other_type === 'audit' && !order.is_audit && !isOver(order),
  done: inStatus('done'),
  delete: inStatus('delete'),
}

/** The field and direction of every sort code. */
const sorts: Record<string, [field: keyof DemoOrder, direction: 1 | -1]> = {
  1: ['ctime', -1],
  6: ['ctime', 1],
  2: ['send_time', 1],
  3: ['delivery_time', 1],
  4: ['delivery_ctime', 1],
  5: ['delivery_ctime', -1],
  7: ['cancel_status', 1],
  12: ['confirm_time', -1],
  13: ['confirm_time', 1],
  14: ['pickup_time', -1],
  15: ['pickup_time', 1],
  16: ['balance_price', 1],
  17: ['balance_price', -1],
}

export interface OrderFilterFields {
  source?: string
  city?: string
  shop_id?: string
  /** 1: without a courier, 2: with one. */
  dispatch_status?: string
  order?: string
}

/** The orders of one back end that a staff member may see and that match the filter. */
export function visibleOrders(
  merchant: Merchant,
  account: AccountInfo,
  second: boolean,
  fields: OrderFilterFields,
) {
  const { source, city, shop_id = '', dispatch_status } = fields
  const asked = shop_id.split(',').filter((id) => Number(id) > 0)
  const shops = accessShops(merchant, account)
    .filter((shop) => (!asked.length || asked.includes(String(shop.id))) && (!city || shop.city === city))
    .map(({ id }) => id)

  return merchant.orders.filter(
    (order) =>
      isSecond(order) === second &&
      shops.includes(order.shop_id) &&
      (!source || order.channel_tag === source) &&
      (!Number(dispatch_status) || !!currentDelivery(order) === (Number(dispatch_status) === 2)),
  )
}

export function sortOrders(orders: DemoOrder[], code = '') {
  const [field, direction] = sorts[code] ?? ['order_time', -1]
  return orders.toSorted((a, b) => direction * (Number(a[field]) - Number(b[field])) || b.ctime - a.ctime)
}

export function tabOrders(merchant: Merchant, orders: DemoOrder[], tab: string, code?: string) {
  const rule = tabs[tab] ?? (() => false)
  return sortOrders(
    orders.filter((order) => rule(order, merchant)),
    code,
  )
}

export function countTabs(merchant: Merchant, orders: DemoOrder[]) {
  const shown = Object.keys(tabs).filter((tab) => !['done', 'delete'].includes(tab))
  return {
    count: Object.fromEntries(shown.map((tab) => [tab, tabOrders(merchant, orders, tab).length])),
    total: orders.filter(({ status }) => !['done', 'delete'].includes(status)).length,
  }
}

const maskPhone = (phone = '') => phone.replace(/^(\d{3})\d{4}(\d{4})(?=_|$)/, '$1****$2')
const maskRoom = (address: string) => address.replace(/\d+$/, '***')

/** The customer's data, partly masked, as order cards show them until staff ask for the unmasked data. */
const maskCustomer = (order: DemoOrder) => ({
  phone: maskPhone(order.phone),
  phone_extend: maskPhone(order.phone_extend),
  backup_phone: maskPhone(order.backup_phone),
  real_name: order.real_name.replace(/^(.)(?!.*(先生|女士)).*/, '$1**'),
  address: maskRoom(order.address),
  map_address: maskRoom(order.map_address),
})

/** If another merchant passed the order on: what must be done before the customer's number can be seen. */
function phoneHint({ delivery_type, status, order_transfer }: DemoOrder) {
  if (delivery_type !== 16) return ''
  if (order_transfer?.is_order_media) return order_transfer.media_confirm_status === 2 ? '' : '返图后可见'
  return status === 'created' ? '接单后可见' : ''
}

/** The customer's unmasked data. The number stays hidden until the merchant has done what `phoneHint` says. */
export function realCustomer(order: DemoOrder) {
  const { phone, phone_extend, backup_phone, real_name, nick_name, address, map_address } = order
  return {
    phone: phoneHint(order) || phone,
    phone_extend,
    backup_phone,
    real_name,
    nick_name,
    address,
    map_address,
  }
}

/** An order as the client gets it. */
export function showOrder(merchant: Merchant, order: DemoOrder): Order {
  const {
    deliveries,
    log: _log,
    former: _former,
    pickup_code: _code,
    wants_photos: _wants,
    parts: _parts,
    ...shown
  } = order
  const delivery = currentDelivery(order)
  const isOwn = isOwnDelivery(delivery)
  const { meal, photos } = offers(merchant, order)
  const hint = phoneHint(order)
  const isMealDue = meal && !order.meal_status && order.channel_tag === 'swiftbuy'
  const isEdited = isOn(merchant, 'check_order_edit') && order.log.some(({ text }) => text === EDITED)
  const customer = isOn(merchant, 'encrypt_user_info') ? maskCustomer(order) : order

  return {
    ...shown,
    phone: orNone(hint || customer.phone),
    phone_extend: orNone(customer.phone_extend),
    backup_phone: orNone(customer.backup_phone),
    real_name: customer.real_name,
    address: customer.address,
    map_address: customer.map_address,
    user_remark: orNone(order.user_remark),
    system_remark: orNone(order.system_remark),
    extra: orNone(order.extra.some(Boolean) ? order.extra : []),
    order_tags: orNone(order.order_tags, ''),
    media_images: orNone(order.media_images, ''),
    remind: orNone(order.remind),
    cancel: orNone(order.cancel),
    flower_cabinet: orNone(order.flower_cabinet),
    sn: serialOf(merchant, order),
    tips: timeTips(merchant, order),
    ...(isEdited &&
      !order.error && { error: {}, monitor_remind: { content: '订单内容已修改', color: '#ff7326' } }),
    confirm_timeout:
      order.status === 'created' && order.confirm_timeout > seconds() ? order.confirm_timeout : 0,
    goods_total: order.goods.reduce((sum, line) => sum + Number(line.number), 0),
    is_remark: order.user_remark || order.extra.some(Boolean) ? 1 : 0,
    is_remind: order.remind.at(-1)?.status === 0 ? 1 : 0,
    delivery: delivery
      ? {
          id: delivery.id,
          logistic_tag: delivery.logistic_tag,
          logistic_name: delivery.logistic_name,
          delivery_name: delivery.delivery_name,
          delivery_phone: delivery.delivery_phone,
          track: delivery.track,
          status: delivery.status,
        }
      : orNone({}),
    show_track: deliveries.length ? 1 : 0,
    show_courier_photo: delivery && !isOwn && delivery.status >= UNDERWAY ? 1 : 0,
    is_location_tip: delivery && ['oneself', 'other'].includes(delivery.logistic_tag) ? 1 : 0,
    tip: (delivery?.tip ?? 0) / 100,
    is_tips: order.status === 'delivery' && !isOwn ? 1 : 0,
    has_tip: delivery?.tip ? 1 : 0,
    is_diff_tip: 1,
    able_claim: order.status === 'done' && delivery && !isOwn ? 1 : 0,
    meal_btn_show: meal ? 1 : 0,
    show_meal_confirm: isMealDue ? 1 : 0,
    media_btn_show: photos ? 1 : 0,
    cancel_disabled: ['delivery', 'pickup', 'delivering'].includes(order.status) ? 0 : 1,
    send_disabled: ['confirm', 'expect'].includes(order.status) ? 0 : 1,
  }
}

/** When the order should arrive or leave, or how long ago it was placed: a setting decides which is shown. */
function timeTips({ setting }: Merchant, order: DemoOrder) {
  if (['done', 'delete', 'cancel'].includes(order.status)) return ''
  const { delivery_time, delivery_end, send_time, ctime } = order
  const end = delivery_end || delivery_time + 1800
  const until = Number(setting.time_interval) > 0 ? `-${clock(end)}` : ''
  const arrival = `${dayName(delivery_time)} <b>${clock(delivery_time)}${until}</b> ${order.is_picker > 0 ? '自提' : '送达'}`
  const departure = `预计 <b>${clock(send_time)}</b> 发货`
  const type = Number(setting.list_delivery_time_type)
  if (type === 1 || !['created', 'confirm'].includes(order.status)) return arrival
  if (type === 0) return `${arrival}<br>${departure}`
  return order.is_subscribe ? departure : `已下单 <b>${Math.floor((seconds() - ctime) / 60)}</b> 分钟`
}
