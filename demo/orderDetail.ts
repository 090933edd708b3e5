import { orderState } from '@/lib/const/order'
import type { OrderDetail } from '@/types/orderDetail'
import { confirmOrder, currentDelivery, expiredDays, receiveOrder, wholeOf, type DemoOrder } from './orders'
import { showOrder } from './orderList'
import { createRandom } from './random'
import { refuse } from './reply'
import { newOrder } from './seed/orders'
import { distance, position } from './seed/places'
import type { Fields } from './service'
import { clock, dayName, stamp } from './time'
import { feeOf } from './wallets'
import type { Merchant } from './world'

/** The order's number on the sales platform. */
export const sourceId = ({ channel_tag, ctime, id }: DemoOrder) =>
  `${channel_tag.slice(0, 2).toUpperCase()}${ctime}${id.replace('e', '')}`

/** An order with the state that it shares with the others of its merged order, if it belongs to one. */
function withState(merchant: Merchant, order: DemoOrder): DemoOrder {
  const { status, deliveries, media_images, log } = wholeOf(merchant, order)
  return { ...order, status, deliveries, media_images, log }
}

/** When a finished order was finished. It may have been changed since. */
const finishedAt = ({ log, ctime }: DemoOrder) =>
  log.findLast(({ text }) => ['已送达', '已自提', '已忽略配送'].includes(text))?.time ?? ctime

/** What the sales platform adds to an order for free. */
export const giftsOf = ({ extra }: DemoOrder) => extra.slice(2).filter(Boolean)

/** The order with all that its page shows. */
export function showDetail(merchant: Merchant, single: DemoOrder): OrderDetail {
  const order = withState(merchant, single)
  const shop = merchant.shops.find(({ id }) => id === order.shop_id)!
  const [tablet = '', card = '', candle = '', parts = ''] = order.extra
  const delivery = currentDelivery(order)
  const total_price = order.goods.reduce((sum, line) => sum + line.goods_price! * Number(line.number), 0)
  const isPicker = order.is_picker > 0
  const isByHand = order.is_hand > 0
  const wantsInvoice = !isByHand && order.order_tags.some(({ abbr }) => abbr === '发票')
  const isPassedOn = order.delivery_type === 16
  return {
    ...showOrder(merchant, order),
    source_id: sourceId(order),
    status_tips: { status: orderState(order) },
    shop_name: shop.title,
    shop,
    goods_copy: order.goods.map((line) => `${line.goods_name} x${line.number}`).join('\n'),
    label_print_count: order.label_print_count ?? 0,
    tablet,
    card,
    candle,
    parts,
    total_price,
    // Only orders from sales platforms have fees, gifts, invoices and regular customers.
    fee: isByHand
      ? { user_fee: order.balance_price }
      : {
          send_fee: 500,
          package_fee: 200,
          user_fee: Math.round(total_price * 0.9) + 700,
          coupon_fee: Math.round(total_price * 0.1),
          gift: giftsOf(order),
        },
    invoice_title: wantsInvoice ? '杭州青云信息技术有限公司' : '',
    taxer_id: wantsInvoice ? '91330108MA2AX7XX0K' : '',
    user_tags: isByHand || order.ctime % 3 ? [] : [{ text: '常客' }],
    color: '#ff7326',
    border_color: '#ff7326',
    bg_color: '#ffffff',
    order_time_format: stamp(order.order_time),
    delivery_time_format: `${dayName(order.delivery_time)} ${clock(order.delivery_time)}`,
    finished_time: order.status === 'done' ? stamp(finishedAt(order)) : '',
    picker_time: isPicker ? order.delivery_time : 0,
    delivery: delivery ? { ...showOrder(merchant, order).delivery, ...feeOf(delivery) } : {},
    delivery_num: order.deliveries.length,
    call_im_button: { is_show: ['velmora', 'eleme'].includes(order.channel_tag) ? 1 : 0, button_jump: '' },
    flower_cabinet: order.flower_cabinet?.storage_code
      ? { ...order.flower_cabinet, guide_url: '/demo/site/help/page/?id=72' }
      : {},
    expired_days: expiredDays(order),
    // If another merchant passed the order on, only `getRealUserInfo` gives the customer's unmasked data.
    ...(!isPassedOn && {
      unencrypted_phone: order.phone,
      unencrypted_phone_extend: order.phone_extend,
      unencrypted_map_address: order.map_address,
      unencrypted_address: order.address,
    }),
    ...(order.parts && {
      group_list: Object.fromEntries(order.parts.map((part) => [part.id, showDetail(merchant, part)])),
    }),
  }
}

/** Greeting, card, candles and accessories: JSON text or, from the order form, with commas between. */
export const readExtra = (text = ''): string[] => (text.startsWith('[') ? JSON.parse(text) : text.split(','))

const copied = [
  'shop_id',
  'real_name',
  'user_remark',
  'longitude',
  'latitude',
  'gcj02_longitude',
  'gcj02_latitude',
] as const

/**
 * Copies an old order, with the phone number, address, goods and extras that the client sends. Like all orders that are
 * entered by hand, the copy is on the main back end.
 */
export function copyOrder(merchant: Merchant, original: DemoOrder, sent: Fields) {
  const { phone = '', phone_extend = '', map_address = '', address = '' } = sent
  if (!/^\d[\d-]{4,}/.test(phone)) throw refuse('顾客电话不正确')
  if (!map_address) throw refuse('请填写顾客地址')
  const shop = merchant.shops.find(({ id }) => id === original.shop_id)!
  const place = position(Number(original.gcj02_longitude), Number(original.gcj02_latitude))
  const copy = newOrder(merchant, createRandom(`copy ${original.id}`), {
    ...Object.fromEntries(copied.map((field) => [field, original[field]])),
    // The customer may have collected the original.
    delivery_distance: distance(shop, place),
    channel_tag: 'applet',
    is_hand: 1,
    is_subscribe: 0,
    is_picker: 0,
    phone,
    phone_extend,
    backup_phone: '',
    map_address,
    address,
    goods: JSON.parse(sent.goods ?? '[]'),
    extra: readExtra(sent.extra),
  })
  receiveOrder(merchant, copy)
  if (copy.status === 'created') confirmOrder(merchant, copy)
  return copy
}
