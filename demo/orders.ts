import type { Order, OrderPhoto, OrderStatus } from '@/types/order'
import type { PushPayload } from '@/types/push'
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import { refuse } from './reply'
import { accessShops } from './rights'
import { ownDelivery, providerName } from './seed/logistics'
import { seedRemarks } from './seed/remarks'
import { seconds } from './time'
import type { Merchant } from './world'

/** Fields that `showOrder` calculates for every reply. */
type ShownField =
  | 'tips'
  | 'delivery'
  | 'goods_total'
  | 'is_remark'
  | 'is_remind'
  | 'show_track'
  | 'show_courier_photo'
  | 'is_location_tip'
  | 'tip'
  | 'is_tips'
  | 'has_tip'
  | 'is_diff_tip'
  | 'able_claim'
  | 'meal_btn_show'
  | 'show_meal_confirm'
  | 'media_btn_show'
  | 'cancel_disabled'
  | 'send_disabled'

/** An order as the service stores it: nothing is masked, and all that happened to it is kept. */
export interface DemoOrder extends Omit<Order, ShownField> {
  shop_id: number
  /** The online shop. */
  channel_id: number
  /** The oldest first. */
  deliveries: DemoDelivery[]
  log: { time: number; text: string }[]
  /** The status before the customer asked to cancel. */
  former?: OrderStatus
  /** The end of the delivery period, if there is one. Unix seconds. */
  delivery_end?: number
  /** The merchant should send photos of the goods before a courier takes them. */
  wants_photos: boolean
  /** The code that the customer needs to collect the order. */
  pickup_code?: string
  /** How often its labels were printed. */
  label_print_count?: number
  /** Only in a merged order: the orders that it consists of. They aren't in any list themselves. */
  parts?: DemoOrder[]
}

export interface DemoDelivery {
  /** Ids of the second back end keep their "e". */
  id: string
  logistic_tag: string
  logistic_name: string
  delivery_name: string
  delivery_phone: string
  status: number
  track: string
  ctime: number
  /** Fen. */
  send_fee: number
  /** Fen. */
  tip: number
  /** The way for which the courier was called: the order's shop may have moved since then. */
  metres: number
  tracks: { time: number; title: string }[]
  /** What staff asked for when they called the courier. */
  wishes: DeliveryWishes
  /** The key of the wallet that pays for the delivery. The merchant's own people cost nothing. */
  wallet?: string
  /** The id of the merchant's own rider who takes the order. */
  rider?: number
  /** What staff were told that it costs to call the courier off, in fen. */
  toldPenalty?: number
  /** What it cost to call the courier off, in fen. */
  penalty?: number
}

/** An extra or a service package of a delivery, with its price in yuan. */
export interface BookedService {
  title: string
  fee: number
}

interface DeliveryWishes {
  remark?: string
  /** Kilograms. */
  weight?: number
  /** For a reserved dispatch: its time, in Unix seconds. */
  time?: number
  /** Yuan for which the goods are insured. */
  insured?: number
  services?: BookedService[]
  /** Fen that the courier company took off the price. */
  coupon?: number
}

/** States of a delivery. Below 50 its courier is still on the way. */
export const WAITING = 1
export const ACCEPTED = 20
export const UNDERWAY = 30
export const ARRIVED = 50
export const RETURNING = 53
export const CANCELLED = 60

const states: Record<OrderStatus, string> = {
  created: '待确认',
  confirm: '待配送',
  delivery: '待骑手接单',
  pickup: '待取货',
  delivering: '配送中',
  expect: '配送异常',
  cancel: '正在申请取消',
  remind: '待回复催单',
  edit: '修改中',
  delete: '已删除',
  done: '已完成',
}

/** These orders have a courier, or wait for one. */
const sent: OrderStatus[] = ['delivery', 'pickup', 'delivering']
const open: OrderStatus[] = ['created', 'confirm', ...sent, 'expect']

/** Refuses what the order's status doesn't allow. The client may still show an older status. */
export function allow(order: DemoOrder, action: string, statuses: OrderStatus[]) {
  if (!statuses.includes(order.status)) throw refuse(`订单${states[order.status]}，不能${action}`)
}

/** After so many days an order can't be dispatched again, nor sent back to an earlier state. */
const EXPIRY = 7
const DAY = 24 * 3600

/** 0, or the limit in days if the order is older than that. */
export function expiredDays({ status, ctime }: DemoOrder) {
  return ['done', 'cancel'].includes(status) && seconds() - ctime > EXPIRY * DAY ? EXPIRY : 0
}

function refuseOld(order: DemoOrder, action: string) {
  const days = expiredDays(order)
  if (days) throw refuse(`订单已超出${days}天，不能${action}`)
}

/** The shop's number of an order, or the platform's own where the merchant wants that. */
export const serialOf = ({ setting }: Merchant, { sn, source_sn }: DemoOrder) =>
  (Number(setting.show_sn) > 0 && source_sn) || sn

export const orderTitle = (merchant: Merchant, order: DemoOrder) =>
  `${order.is_hand ? '手工' : (CHANNEL_NAME_MAP[order.channel_tag] ?? '')}${serialOf(merchant, order)}号订单`

/** These functions are called for every event of an order, except for past events that the seed makes. */
export const followers = new Set<(merchant: Merchant, order: DemoOrder, event: string) => void>()

function follow(merchant: Merchant, order: DemoOrder, event: string, at: number) {
  if (seconds() - at < 5) for (const react of followers) react(merchant, order, event)
}

/** Sends a push to the phones of staff who work for the order's shop, or for the `former` one that it has just left. */
const push = (merchant: Merchant, order: DemoOrder, payload: PushPayload, former = order.shop_id) =>
  merchant.push({ ...payload, id: order.id }, ({ account }) =>
    accessShops(merchant, account).some(({ id }) => id === order.shop_id || id === former),
  )

/** Writes down what happened to the order and tells the phones, which read `spoken` aloud. */
function tell(
  merchant: Merchant,
  order: DemoOrder,
  event: string,
  text: string,
  at: number,
  spoken: string | false = `${orderTitle(merchant, order)}${text}`,
  former?: number,
) {
  order.log.push({ time: at, text })
  push(merchant, order, { type: 'notify', event, msg: spoken || '' }, former)
  follow(merchant, order, event, at)
}

function track(delivery: DemoDelivery, status: number, title: string, at: number) {
  Object.assign(delivery, { status, track: title })
  delivery.tracks.push({ time: at, title })
}

/** The delivery that counts: the latest that was not called off. */
export const currentDelivery = (order: DemoOrder) =>
  order.deliveries.findLast(({ status }) => status !== CANCELLED)

/** What the merchant pays for calling off a courier who has already set out, in fen. */
const PENALTY = 200

export const isOnTheWay = ({ status }: DemoDelivery) => [ACCEPTED, UNDERWAY].includes(status)

/** Tells staff what it costs now to call the courier off, in fen. Who hasn't been told pays nothing. */
export function tellPenalty(delivery: DemoDelivery) {
  delivery.toldPenalty = isOnTheWay(delivery) ? Math.min(PENALTY, delivery.send_fee + delivery.tip) : 0
  return delivery.toldPenalty
}

/** Calls off a courier. One who already has the goods brings them back. */
function callOff(delivery: DemoDelivery, at: number, penalty = 0) {
  delivery.penalty = penalty
  const title = penalty ? `配送已取消，扣除违约金${penalty / 100}元` : '配送已取消'
  const hasGoods = delivery.status === UNDERWAY && !isOwnDelivery(delivery)
  if (hasGoods) track(delivery, RETURNING, `${title}，骑手正将物品送回`, at)
  else track(delivery, CANCELLED, title, at)
}

function endDeliveries(order: DemoOrder, at: number, keep?: DemoDelivery) {
  for (const delivery of order.deliveries) {
    if (delivery !== keep && delivery.status < ARRIVED) callOff(delivery, at)
  }
}

const stages: Record<number, OrderStatus> = {
  [WAITING]: 'delivery',
  [ACCEPTED]: 'pickup',
  [UNDERWAY]: 'delivering',
}

/** The status of an order that a courier has left: that of the latest of the others, or `none` if there are none. */
function statusWithout(order: DemoOrder, none: OrderStatus) {
  const other = order.deliveries.findLast(({ status }) => status in stages)
  return other ? stages[other.status]! : none
}

// Each of these functions moves an order on, or refuses. The seed uses `at` to make orders of the past.

export function receiveOrder(merchant: Merchant, order: DemoOrder, at = seconds()) {
  merchant.orders.unshift(order)
  order.log.push({ time: at, text: '顾客下单' })
  const msg = `您有新的${orderTitle(merchant, order)}，请及时处理`
  follow(merchant, order, 'created', at)
  const { auto_order, auto_confirm } = merchant.setting
  // One push only: a phone drops what comes while it speaks.
  if (Number(auto_order) > 0 || Number(auto_confirm) > 0) confirmOrder(merchant, order, at, msg)
  else push(merchant, order, { type: 'notify', event: 'created', msg })
}

/** `spoken`: what phones say of a new order that is confirmed as it comes in. */
export function confirmOrder(merchant: Merchant, order: DemoOrder, at = seconds(), spoken?: string) {
  allow(order, '确认', ['created'])
  order.status = 'confirm'
  order.confirm_timeout = 0
  order.meal_countdown_time = at + 600
  tell(merchant, order, 'confirm', spoken ? '已自动接单' : '已确认', at, spoken)
}

/** The meal is ready, or the goods are picked. */
export function reportMeal(merchant: Merchant, order: DemoOrder, at = seconds()) {
  allow(order, '出餐', ['confirm', 'delivery', 'pickup', 'expect'])
  if (Number(order.meal_status) > 0) throw refuse('订单已出餐，不能重复出餐')
  if (order.meal_countdown_time > at) throw refuse('未到出餐时间')
  order.meal_status = 1
  tell(merchant, order, 'edit', '已出餐', at, false)
}

/** Photos of the goods go to the customer. */
export function sendPhotos(
  merchant: Merchant,
  order: DemoOrder,
  photos: (string | OrderPhoto)[],
  at = seconds(),
) {
  allow(order, '返图', open)
  if (order.media_update_times >= 3) throw refuse('最多可返图3次')
  order.media_images = photos
  order.media_update_times += 1
  if (order.order_transfer) order.order_transfer.media_confirm_status = 1
  tell(merchant, order, 'edit', '已返图', at, false)
}

/** The merchant who passed the order on accepts the photos. */
export function approvePhotos(merchant: Merchant, order: DemoOrder, at = seconds()) {
  if (order.order_transfer?.media_confirm_status !== 1) throw refuse('没有待确认的返图')
  order.order_transfer.media_confirm_status = 2
  tell(merchant, order, 'edit', '返图已确认', at, false)
}

export interface CourierCall {
  /** A courier company's tag, or "oneself" or "other": own people, who set out at once. */
  tag: string
  /** Fen. */
  fee?: number
  tip?: number
  courier?: { name: string; phone: string }
  wishes?: DeliveryWishes
  /** Key of the wallet that pays. */
  wallet?: string
}

/** Calls a courier. There may already be others who were called for the same order. */
export function dispatchOrder(merchant: Merchant, order: DemoOrder, call: CourierCall, at = seconds()) {
  allow(order, '发配送', ['confirm', ...sent, 'expect', 'done'])
  refuseOld(order, '发配送')
  const { tag, fee = 0, tip = 0, courier, wishes = {}, wallet } = call
  // Only who calls by hand can change the usual remark, or leave it out.
  const { remark = merchant.part(seedRemarks).usual } = wishes
  const delivery: DemoDelivery = {
    id: `${order.id}${String(order.deliveries.length + 1).padStart(2, '0')}`,
    logistic_tag: tag,
    logistic_name: providerName(tag),
    delivery_name: courier?.name ?? '',
    delivery_phone: courier?.phone ?? '',
    status: WAITING,
    track: '',
    ctime: at,
    send_fee: fee,
    tip,
    metres: order.delivery_distance,
    tracks: [],
    wishes: { ...wishes, remark },
    wallet,
  }
  order.deliveries.push(delivery)
  order.delivery_ctime = at
  order.error = undefined
  if (tag === 'oneself' || tag === 'other') {
    track(delivery, UNDERWAY, '商家配送中', at)
    order.status = 'delivering'
    tell(merchant, order, 'delivering', '开始配送', at)
  } else {
    track(delivery, WAITING, '等待骑手接单', at)
    order.status = 'delivery'
    tell(merchant, order, 'delivery', '已发配送', at)
  }
  return delivery
}

/** A courier accepts the order. All others who were called are called off. */
export function acceptDelivery(
  merchant: Merchant,
  order: DemoOrder,
  courier: { name: string; phone: string },
  delivery = currentDelivery(order),
  at = seconds(),
) {
  allow(order, '接单', ['delivery'])
  if (delivery?.status !== WAITING) throw refuse('配送已取消')
  endDeliveries(order, at, delivery)
  Object.assign(delivery, { delivery_name: courier.name, delivery_phone: courier.phone })
  track(delivery, ACCEPTED, '骑手已接单，正赶往门店', at)
  order.confirm_time = at
  order.status = 'pickup'
  tell(merchant, order, 'pickup', '骑手已接单', at)
}

export function pickUpOrder(merchant: Merchant, order: DemoOrder, at = seconds()) {
  allow(order, '取货', ['pickup'])
  track(currentDelivery(order)!, UNDERWAY, '骑手已取货，配送中', at)
  order.status = 'delivering'
  order.pickup_time = at
  tell(merchant, order, 'delivering', '骑手已取货', at)
}

/** The order has reached the customer. */
export function finishOrder(merchant: Merchant, order: DemoOrder, at = seconds()) {
  allow(order, '完成', ['delivering'])
  track(currentDelivery(order)!, ARRIVED, '已送达', at)
  order.status = 'done'
  tell(merchant, order, 'done', '已送达', at)
}

/** The courier gives up the order: the one who has accepted it, else the last who was called. Others still come. */
export function failDelivery(merchant: Merchant, order: DemoOrder, reason: string, at = seconds()) {
  allow(order, '上报异常', sent)
  const delivery = order.deliveries.findLast(isOnTheWay) ?? currentDelivery(order)!
  callOff(delivery, at)
  order.status = statusWithout(order, 'expect')
  if (order.status !== 'expect')
    return tell(merchant, order, 'edit', `${delivery.logistic_name}已取消：${reason}`, at, false)
  order.error = { type: 1, tips: reason }
  tell(merchant, order, 'expect', `配送异常：${reason}`, at)
  push(merchant, order, { type: 'expect', msg: `${orderTitle(merchant, order)}配送异常，请及时处理` })
}

/** Calls off one courier, or all. When nobody is left, the order waits for the next dispatch. */
export function cancelDeliveries(merchant: Merchant, order: DemoOrder, only?: DemoDelivery, at = seconds()) {
  allow(order, '取消配送', sent)
  if (only && only.status >= ARRIVED) throw refuse('该配送已结束')
  if (only) callOff(only, at, only.toldPenalty)
  else endDeliveries(order, at)
  order.status = statusWithout(order, 'confirm')
  tell(merchant, order, order.status, '已取消配送', at, false)
}

/** The goods of a delivery that was called off are back in the shop. */
export function returnGoods(merchant: Merchant, order: DemoOrder, delivery: DemoDelivery, at = seconds()) {
  if (delivery.status !== RETURNING) throw refuse('没有待送回的物品')
  track(delivery, CANCELLED, '物品已送回门店', at)
  tell(merchant, order, 'edit', '物品已送回门店', at, false)
}

/** Adds a tip, in yuan, for a courier who hasn't accepted the order yet. */
export function addTip(
  merchant: Merchant,
  order: DemoOrder,
  yuan: number,
  delivery = currentDelivery(order),
  at = seconds(),
) {
  allow(order, '加小费', ['delivery'])
  if (delivery?.status !== WAITING) throw refuse('配送已取消')
  if (!(yuan >= 0)) throw refuse('小费金额不正确')
  delivery.tip += Math.round(yuan * 100)
  tell(merchant, order, 'edit', `已加小费${yuan}元`, at, false)
}

/** The merchant doesn't deliver the order: it counts as done and leaves the list. */
export function ignoreOrder(merchant: Merchant, order: DemoOrder, at = seconds()) {
  allow(order, '忽略配送', ['confirm', 'expect'])
  order.status = 'done'
  tell(merchant, order, 'done', '已忽略配送', at)
}

/** The customer has come for the order. */
export function collectOrder(merchant: Merchant, order: DemoOrder, code = '', at = seconds()) {
  allow(order, '自提', ['confirm'])
  if (!order.is_picker) throw refuse('订单不是自提订单')
  if (order.need_pickup_code && code !== order.pickup_code) throw refuse('自提码错误')
  order.status = 'done'
  tell(merchant, order, 'done', '已自提', at)
}

/** The customer asks to cancel, or for a refund. `type` is a code of `after_service_type`. */
export function requestCancel(
  merchant: Merchant,
  order: DemoOrder,
  { reason, type = 0 }: { reason: string; type?: number },
  at = seconds(),
) {
  allow(order, '申请取消', [...open, 'done'])
  Object.assign(order, {
    former: order.status,
    status: 'cancel',
    cancel: { reason, status: 0 },
    after_service_type: type,
    cancel_status: 0,
    // The log grows, so each request has an id of its own.
    source_cancel_id: `r${order.id}-${order.log.length}`,
  })
  tell(merchant, order, 'cancel', type ? '顾客申请退款' : '顾客申请取消', at)
}

/** Whether a cancel or refund request waits for the merchant. */
export const awaitsAnswer = ({ status, cancel_status }: Pick<DemoOrder, 'status' | 'cancel_status'>) =>
  status === 'cancel' && [0, 20].includes(cancel_status)

function allowAnswer(order: DemoOrder) {
  if (!awaitsAnswer(order)) throw refuse('该申请已处理，请刷新后查看')
}

/** If the customer returns goods, the money follows once they have come back. `onlyRefund`: the customer keeps them. */
export function agreeCancel(
  merchant: Merchant,
  order: DemoOrder,
  { onlyRefund = false } = {},
  at = seconds(),
) {
  allowAnswer(order)
  const comesBack = order.after_service_type > 1 && order.cancel_status === 0 && !onlyRefund
  order.cancel.status = 1
  order.cancel_status = comesBack ? 20 : 10
  endDeliveries(order, at)
  tell(merchant, order, 'cancel', comesBack ? '同意退货，等待退回商品' : '已同意取消', at, false)
}

export function refuseCancel(merchant: Merchant, order: DemoOrder, reason: string, at = seconds()) {
  allowAnswer(order)
  order.cancel.status = 2
  order.cancel_status = 30
  order.status = order.former ?? 'confirm'
  tell(merchant, order, 'cancel', `已拒绝取消：${reason}`, at, false)
}

/** The customer asks where the order is. */
export function remindOrder(merchant: Merchant, order: DemoOrder, at = seconds()) {
  allow(order, '催单', open)
  order.remind.push({ id: `${order.id}${order.remind.length + 1}`, status: 0, content: '' })
  tell(merchant, order, 'remind', '顾客催单', at)
}

export function answerRemind(merchant: Merchant, order: DemoOrder, content: string, at = seconds()) {
  const remind = order.remind.at(-1)
  if (!remind || remind.status === 1) throw refuse('没有待回复的催单')
  Object.assign(remind, { status: 1, content })
  tell(merchant, order, 'remind', '已回复催单', at, false)
}

/** By how many minutes customers who want their order changed (改单) ask to have it later. */
export const ASKED_DELAY = 30

/** The merchant answers a customer who wants the order changed. */
export function answerChange(merchant: Merchant, order: DemoOrder, isAgreed: boolean, at = seconds()) {
  if (order.other_type !== 'audit' || order.is_audit) throw refuse('该申请已处理，请刷新后查看')
  order.is_audit = isAgreed ? 1 : 2
  if (isAgreed) {
    order.send_time += ASKED_DELAY * 60
    order.delivery_time += ASKED_DELAY * 60
    if (order.delivery_end) order.delivery_end += ASKED_DELAY * 60
  }
  tell(merchant, order, 'edit', isAgreed ? '已同意改单' : '已拒绝改单', at, false)
}

/** All orders, with those that merged orders consist of. */
export const everyOrder = ({ orders }: Pick<Merchant, 'orders'>) =>
  orders.flatMap((order) => [order, ...(order.parts ?? [])])

/** The merged order that an order belongs to, else the order itself. */
export const wholeOf = ({ orders }: Pick<Merchant, 'orders'>, order: DemoOrder) =>
  orders.find(({ parts }) => parts?.includes(order)) ?? order

/** What a merged order shows of its orders: the first one's customer, all goods with their order's id, all takings. */
export function bundle(parts: DemoOrder[]) {
  const { real_name, phone, phone_extend, backup_phone } = parts[0]!
  return {
    real_name,
    phone,
    phone_extend,
    backup_phone,
    goods: parts.flatMap(({ id, goods }) => goods.map((line) => ({ ...line, order_id: id }))),
    balance_price: parts.reduce((sum, part) => sum + part.balance_price, 0),
  }
}

/** What the orders in a merged order have in common: they go from one shop to one place at one time. */
const together = [
  'shop_id',
  'delivery_distance',
  'map_address',
  'address',
  'longitude',
  'latitude',
  'gcj02_longitude',
  'gcj02_latitude',
  'send_time',
  'delivery_time',
  'delivery_end',
] as const

export const commonOf = (order: Partial<DemoOrder>): Partial<DemoOrder> =>
  Object.fromEntries(together.filter((field) => field in order).map((field) => [field, order[field]]))

/** Stands in the log of an order that staff have changed by hand. */
export const EDITED = '订单信息已修改'

/** Changes an order. If it belongs to a merged order, the others move with it. */
export function editOrder(merchant: Merchant, order: DemoOrder, changes: Partial<DemoOrder>, at = seconds()) {
  const whole = wholeOf(merchant, order)
  const former = whole.shop_id
  allow(whole, '修改', [...open, 'done'])
  Object.assign(order, changes)
  if (whole.parts) {
    for (const each of [whole, ...whole.parts]) Object.assign(each, commonOf(changes))
    Object.assign(whole, bundle(whole.parts))
  }
  tell(merchant, whole, 'edit', EDITED, at, false, former)
}

/** Sends an order back to wait for a courier. If it already waits for one, it must be confirmed again. */
export function rollbackOrder(merchant: Merchant, order: DemoOrder, at = seconds()) {
  refuseOld(order, '撤回')
  // The customer has the money back, or will get it.
  if (order.cancel.status === 1) throw refuse('订单已取消，不能撤回')
  allow(order, '撤回', ['confirm', ...sent, 'expect', 'done', 'delete'])
  endDeliveries(order, at)
  order.status = order.status === 'confirm' ? 'created' : 'confirm'
  order.cancel = {}
  order.error = undefined
  tell(merchant, order, 'rollback', '已撤回', at)
}

export function deleteOrder(merchant: Merchant, order: DemoOrder, at = seconds()) {
  allow(order, '删除', [...open, 'cancel', 'done'])
  endDeliveries(order, at)
  order.status = 'delete'
  tell(merchant, order, 'delete', '已删除', at)
}

/** Whether the merchant's own people deliver the order. */
export const isOwnDelivery = (delivery?: DemoDelivery) => !!delivery && delivery.logistic_tag in ownDelivery
