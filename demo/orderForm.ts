import type { OrderGoods } from '@/types/order'
import { SELF_PICKUP, TAKE_GOODS, type GoodsLine } from '@/types/orderForm'
import { printMoved } from './autoPrint'
import { readExtra, showDetail } from './orderDetail'
import { singleOrderOf } from './orderList'
import { confirmOrder, editOrder, receiveOrder, wholeOf, type DemoOrder } from './orders'
import { createRandom } from './random'
import { found, refuse } from './reply'
import { accessShops } from './rights'
import { newOrder, takingsOf } from './seed/orders'
import { distance, position } from './seed/places'
import type { Call, Fields } from './service'
import { seconds } from './time'
import type { Merchant } from './world'

/** How far away a customer can be, in metres. */
const REACH = 10_000
const HOUR = 3600

/** A line of an order, with what the order form knows of the goods. */
type Line = OrderGoods & Partial<GoodsLine>

/** An order as the order form takes it. */
export function editDetail(merchant: Merchant, order: DemoOrder) {
  const shown = showDetail(merchant, order)
  const { shop_id, real_name, goods, is_picker, delivery_type, delivery_end = 0 } = order
  const shop = merchant.shops.find(({ id }) => id === shop_id)!
  return {
    ...shown,
    real_name,
    // In this reply a comma stands before the phone extension.
    phone: shown.phone && shown.phone.replace('_', ','),
    delivery_type: delivery_type === TAKE_GOODS ? TAKE_GOODS : is_picker ? SELF_PICKUP : 0,
    delivery_end,
    is_group: wholeOf(merchant, order).is_group,
    shop: { ...shop, name: shop.title },
    goods: goods.map((line) => ({ sku_id: 0, source_id: 0, goods_id: 0, sku_code: '', ...line })),
  }
}

/** The customer's data. A field that comes back masked, as staff have seen it, keeps its real value. */
function customerOf(merchant: Merchant, fields: Fields, order?: DemoOrder) {
  const shown = order && showDetail(merchant, order)
  const read = (field: 'phone' | 'phone_extend' | 'map_address' | 'address') => {
    const text = fields[field] ?? ''
    if (order && text === shown![field]) return order[field] ?? ''
    if (text.includes('*')) throw refuse('请填写完整的顾客电话和地址')
    return text
  }
  const phone = read('phone')
  if (!fields.real_name) throw refuse('请填写顾客姓名')
  if (!/^\d[\d-]{4,}(_\d+)?$/.test(phone)) throw refuse('顾客电话不正确')
  return {
    real_name: fields.real_name,
    phone,
    phone_extend: read('phone_extend'),
    map_address: read('map_address'),
    address: read('address'),
  }
}

function goodsOf({ goods = '[]', total_price }: Fields, order?: DemoOrder) {
  const lines = JSON.parse(goods) as GoodsLine[]
  const isRight = ({ name, number, goods_price }: GoodsLine) =>
    name && Number(number) >= 1 && Number(goods_price) >= 0
  if (!lines.every(isRight)) throw refuse('商品信息不正确')
  const total = lines.reduce((sum, line) => sum + Number(line.number) * Number(line.goods_price), 0)
  if (Math.round(total) !== Number(total_price)) throw refuse('商品总价不正确')
  const taken = Math.max(0, ...(order?.goods ?? []).map(({ id }) => Number(id) || 0))
  return lines.map((line, index): Line => ({
    ...order?.goods.find(({ id }) => Number(line.id) && String(id) === String(line.id)),
    ...line,
    id: Number(line.id) || taken + index + 1,
    goods_name: line.name.trim(),
  }))
}

/** Where the order goes, and the shop that sends it: the nearest one, unless the call names a shop. */
function wayOf(call: Call, isPickup: boolean) {
  const { fields, merchant, account } = call
  const [lng, lat] = [Number(fields.gcj02_longitude), Number(fields.gcj02_latitude)]
  const place = position(lng || 0, lat || 0)
  const shops = accessShops(merchant, account)
  const nearest = () => shops.toSorted((a, b) => distance(a, place) - distance(b, place))[0]
  const isNamed = Number(fields.shop_id) > 0
  const shop = found(
    isNamed ? shops.find(({ id }) => String(id) === fields.shop_id) : isPickup ? shops[0] : nearest(),
    '发货门店不存在',
  )
  if (isPickup) return { shop_id: shop.id, delivery_distance: 0, ...(lng && lat ? place : {}) }
  if (!fields.map_address || !lng || !lat) throw refuse('请选择顾客地址')
  const delivery_distance = distance(shop, place)
  if (delivery_distance > REACH) {
    const [far, reach] = [delivery_distance, REACH].map((metres) => (metres / 1000).toFixed())
    throw refuse(`顾客地址距${shop.title_simple}${far}公里，超出${reach}公里的配送范围`)
  }
  return { shop_id: shop.id, ...place, delivery_distance }
}

function timesOf({ delivery_time, delivery_end }: Fields) {
  const [start, end] = [Number(delivery_time), Number(delivery_end)]
  if (!(start >= 0) || !(end >= 0) || (end && end < start)) throw refuse('送达时间不正确')
  // What is wanted at once leaves at once, not some time ago.
  const send_time = Math.max(start - 40 * 60, Math.min(start, seconds()))
  return { delivery_time: start, delivery_end: end, send_time }
}

function channelFields({ channels }: Merchant, id = '', order?: DemoOrder) {
  if (order && String(order.channel_id) === id) return {}
  if (!channels.length && !Number(id)) return {}
  const channel = found(
    Number(id) ? channels.find((each) => String(each.id) === id) : channels[0],
    '线上店铺不存在',
  )
  const { id: channel_id, tag, name } = channel
  return { channel_id, channel_tag: tag, channel_name: name, channel: { name, status: 1 } }
}

/** The order form that the client has sent, as fields of a stored order. */
function changesOf(call: Call, order?: DemoOrder): Partial<DemoOrder> {
  const { fields, merchant } = call
  const type = Number(fields.delivery_type)
  if (![0, SELF_PICKUP, TAKE_GOODS].includes(type)) throw refuse('配送方式不正确')
  const { user_remark = '', system_remark = '', extra, tablet, card, candle, parts } = fields
  const carried = readExtra(extra)
  const times = timesOf(fields)
  const isByHand = !order || order.is_hand > 0
  return {
    ...customerOf(merchant, fields, order),
    ...wayOf(call, type === SELF_PICKUP),
    ...times,
    ...channelFields(merchant, fields.channel_id, order),
    // An order that another merchant passed on keeps its type, 16.
    delivery_type: type === TAKE_GOODS ? TAKE_GOODS : order?.delivery_type === 16 ? 16 : 1,
    is_picker: type === SELF_PICKUP ? 1 : 0,
    user_remark,
    system_remark: system_remark === '0' ? '' : system_remark,
    extra: [tablet, card, candle, parts].map((text, index) => text ?? carried[index] ?? ''),
    goods: goodsOf(fields, order),
    balance_price: takingsOf(Number(fields.total_price), isByHand),
    // The sales platform decides whether an order of its own is a reservation.
    ...(isByHand && { is_subscribe: times.delivery_time > seconds() + 2 * HOUR ? 1 : 0 }),
  }
}

function createOrder(merchant: Merchant, changes: Partial<DemoOrder>) {
  // Orders that are entered by hand are on the main back end, whatever shop they belong to.
  const order = newOrder(merchant, createRandom(`form ${merchant.orders.length}`), {
    channel_tag: 'applet',
    is_hand: 1,
  })
  Object.assign(order, {
    ...changes,
    order_tags: [],
    backup_phone: '',
    confirm_timeout: 0,
    wants_photos: false,
  })
  receiveOrder(merchant, order)
  return order
}

/** A merged order was changed as a whole: its customer is the first order's, and each line of goods belongs to one. */
function changeParts(parts: DemoOrder[], { real_name, phone, phone_extend, goods = [] }: Partial<DemoOrder>) {
  Object.assign(parts[0]!, { real_name, phone, phone_extend })
  for (const [index, part] of parts.entries()) {
    part.goods = goods.filter(({ order_id }) => (order_id ? String(order_id) === part.id : !index))
    const total = part.goods.reduce((sum, line) => sum + Number(line.goods_price) * Number(line.number), 0)
    part.balance_price = takingsOf(total, part.is_hand > 0)
  }
}

/** Changes an order, or creates one. New orders always begin on the main back end. */
export function saveOrder(call: Call) {
  const { fields, merchant, root } = call
  const { id = '' } = fields
  if (!/^\d+$/.test(id)) throw refuse('订单不存在')
  const isNew = root === 'main' && id === '0'
  const former = isNew ? undefined : singleOrderOf(call, id)
  const changes = changesOf(call, former)
  const shop = former?.shop_id
  if (former?.parts) changeParts(former.parts, changes)
  if (former) editOrder(merchant, former, changes)
  const order = former ?? createOrder(merchant, changes)
  const whole = wholeOf(merchant, order)
  if (fields.auto_confirm === '1' && whole.status === 'created') confirmOrder(merchant, whole)
  if (former && former.shop_id !== shop) printMoved(merchant, whole)
  return editDetail(merchant, order)
}
