import dayjs from 'dayjs'
import type { OrderGoods, OrderTag } from '@/types/order'
import type { ShopDetail } from '@/types/shop'
import * as life from '../orders'
import type { DemoOrder } from '../orders'
import type { Random } from '../random'
import { found } from '../reply'
import { riderPay } from '../riderPrices'
import { seconds, stamp } from '../time'
import { accountOf, accountsOf, fillProviderAccounts } from '../wallets'
import type { Merchant } from '../world'
import { goodsOf, goodsPicture, priceOf, type GoodsSeed } from './goods'
import { AGGREGATED, brandDelivery } from './logistics'
import { customerName, fullName, mobile } from './people'
import { distance, places, position, type Place } from './places'
import { seedRiders, type DemoRider } from './riders'

const MINUTE = 60
const HOUR = 3600

const tag = (abbr: string, colour: string): OrderTag => ({
  abbr,
  color: colour,
  border_color: colour,
  bg_color: '#ffffff',
})
const tags = [tag('新客', '#ff7326'), tag('会员', '#2daed6'), tag('老客', '#0f7d54'), tag('发票', '#6a58d8')]

const remarks = [
  '到了放门口就行，不用打电话',
  '请在蛋糕上写“生日快乐，小满”，字用粉色',
  '少冰，餐具两份',
  '送到前台，联系分机 8012',
  '孩子对坚果过敏，请务必分开包装',
  '请 <b>准时</b> 送到，谢谢',
  '麻烦多放一把小刀和五个盘子，我们一共七个人，蛋糕盒子请绑紧一点，上次送来的时候有点歪了',
]
const greetings = ['生日快乐，天天开心', '祝外婆福如东海，寿比南山', '一周年快乐 ♥', '小橙子两岁啦']
const cards = ['愿你被世界温柔以待。——小林', '感谢老师一直以来的陪伴', '新店开业，生意兴隆！', '爱你每一天']

/** What the customer asks for. Some things can only be asked of a cake, others only of a courier. */
function remarkFor(isCake: boolean, isPicker: boolean, random: Random) {
  const remark = random.chance(0.45) ? random.pick(remarks) : ''
  const isOdd = (!isCake && remark.includes('蛋糕')) || (isPicker && /送|门口/.test(remark))
  return isOdd ? '' : remark
}

/** What the merchant receives for goods at this price: a sales platform keeps its share. */
export const takingsOf = (total: number, isByHand: boolean) => (isByHand ? total : Math.round(total * 0.82))

/** Picks tags for a customer. A new customer is no regular, and before the merchant's first order nobody is. */
function tagsFor({ orders }: Merchant, random: Random) {
  const chosen = random.some(tags, random.pick([0, 0, 1, 1, 2]))
  const isNew = !orders.length || chosen.some(({ abbr }) => abbr === '新客')
  return isNew ? chosen.filter(({ abbr }) => abbr !== '老客') : chosen
}

/** The sales platforms of new orders, in turn. The busiest stand here several times. */
const usualPlatforms = [
  'velmora',
  'eleme',
  'velmora',
  'swiftbuy',
  'eleme',
  'velmora',
  'tiktok',
  'applet',
  'daojia',
]

/** Both back ends count from the same number, so that "e880012" and "880012" are two orders. */
const seedCounters = () => ({ main: 880_000, eleme: 880_000, serials: new Map<string, number>() })

/** The next number of a series, such as a day's orders. */
function nextSerial(serials: Map<string, number>, series: string) {
  const serial = (serials.get(series) ?? 0) + 1
  serials.set(series, serial)
  return String(serial)
}

/** Sales platforms number the orders of each online shop by themselves, every day from 1. */
const platformSeries = (channel: number, at: number) => `${channel} ${stamp(at).slice(0, 10)}`

/** For orders that are entered by hand while the merchant has no online shop. */
const noOnlineShop = { id: 0, tag: 'applet', name: '', shop_id: 0 }

/** Where the customer orders: in one of the merchant's online shops, on the named platform or any. */
function pickOnlineShop(
  { channels }: Merchant,
  random: Random,
  { channel_tag, is_hand }: Partial<DemoOrder>,
) {
  if (is_hand && !channels.length) return noOnlineShop
  const bound = [...new Set(channels.map(({ tag }) => tag))]
  const usual = usualPlatforms.filter((tag) => bound.includes(tag))
  const others = bound.filter((tag) => !usual.includes(tag))
  const platform = channel_tag ?? random.pick([...usual, ...others])
  const online = channels.filter(({ tag }) => tag === platform)
  // An order that is entered by hand can belong to any shop.
  return found(random.pick(online.length || !is_hand ? online : channels), '该平台没有已绑定的店铺')
}

/** An order as a customer places it now, or placed it `at` some time. */
export function newOrder(
  merchant: Merchant,
  random: Random,
  own: Partial<DemoOrder> = {},
  at = seconds(),
): DemoOrder {
  const counters = merchant.part(seedCounters)
  const channel = pickOnlineShop(merchant, random, own)
  const shop = found(
    merchant.shops.find(({ id }) => id === channel.shop_id) ?? random.pick(merchant.shops),
    '商户还没有门店',
  )
  const place = customerPlace(shop, random)
  const goods = pickGoods(merchant, random)
  const total = (own.goods ?? goods).reduce((sum, line) => sum + line.goods_price! * Number(line.number), 0)
  const isCake = goods.some(({ goods_name }) => goods_name.includes('蛋糕'))
  const isFlower = merchant.info.category === 'xianhua'
  const mayBook = random.chance(isCake || isFlower ? 0.3 : 0.08)
  const isSubscribe = own.is_subscribe === undefined ? mayBook : own.is_subscribe > 0
  const deliveryTime = roundTime(
    isSubscribe ? byDay(at + random.int(5, 40) * HOUR) : at + random.int(45, 90) * MINUTE,
  )
  const room = `${random.int(1, 18)}幢${random.int(1, 4)}单元${random.int(2, 24)}0${random.int(1, 4)}`
  const isEleme = channel.tag === 'eleme' && !own.is_hand
  const isByDelivery = Number(merchant.setting.order_sn) === 2
  const day = stamp(isByDelivery ? deliveryTime : at).slice(0, 10)
  const pickup_code = String(random.int(1000, 9999))
  const order_tags = tagsFor(merchant, random)
  const mayCollect = random.chance(0.05)
  const is_picker = own.is_picker ?? (mayCollect ? 1 : 0)

  return {
    id: isEleme ? `e${++counters.eleme}` : String(++counters.main),
    sn: nextSerial(counters.serials, day),
    source_sn: own.is_hand ? '' : nextSerial(counters.serials, platformSeries(channel.id, at)),
    shop_id: shop.id,
    source_tag: '',
    channel: { name: channel.name, status: 1 },
    channel_id: channel.id,
    channel_name: channel.name,
    origin_tag_name: '',
    is_hand: 0,
    order_tags,
    delivery_type: 1,
    origin_delivery_type: 1,
    is_subscribe: isSubscribe ? 1 : 0,
    is_picker,
    need_pickup_code: 0,
    pickup_code,
    is_group: 0,
    pid: 0,
    status: 'created',
    other_type: '',
    is_audit: 0,
    confirm_timeout: random.chance(0.5) ? at + random.int(5, 15) * MINUTE : 0,
    ctime: at,
    order_time: at,
    send_time: deliveryTime - 40 * MINUTE,
    delivery_time: deliveryTime,
    delivery_ctime: 0,
    confirm_time: 0,
    pickup_time: 0,
    real_name: customerName(random),
    nick_name: '',
    phone: random.chance(0.3) ? `${mobile(random)}_${random.digits(4)}` : mobile(random),
    phone_extend: '',
    backup_phone: random.chance(0.15) ? mobile(random) : '',
    secret_phone: '',
    map_address: `${place.name}${room}`,
    address: random.chance(0.2)
      ? `${place.city}${place.address}${place.name}${room}`
      : `${place.name}${room}`,
    delivery_distance: is_picker ? 0 : distance(shop, place),
    longitude: place.longitude,
    latitude: place.latitude,
    gcj02_longitude: place.gcj02_longitude,
    gcj02_latitude: place.gcj02_latitude,
    user_remark: remarkFor(isCake, is_picker > 0, random),
    extra: [
      isCake && random.chance(0.4) ? random.pick(greetings) : '',
      (isCake || isFlower) && random.chance(0.25) ? random.pick(cards) : '',
      isCake && random.chance(0.3) ? '数字蜡烛 3、0' : '',
      isCake && random.chance(0.2) ? '餐具 5 份' : '',
    ],
    system_remark: random.chance(0.06) ? '附赠一块曲奇' : '',
    card: '',
    goods,
    flower_cabinet: {},
    balance_price: takingsOf(total, !!own.is_hand),
    print_num: 0,
    cancel: {},
    after_service_type: 0,
    cancel_status: 0,
    source_cancel_id: '',
    remind: [],
    meal_status: 0,
    meal_countdown_time: 0,
    meal_warning_time: 0,
    media_update_times: 0,
    media_images: [],
    wants_photos: (isCake || isFlower) && random.chance(0.3),
    deliveries: [],
    log: [],
    ...own,
    channel_tag: channel.tag,
  }
}

/** Where a customer of the shop lives. */
function customerPlace(shop: ShopDetail, random: Random): Place {
  const near = places.filter((each) => distance(each, shop) < 6000)
  if (near.length) return random.pick(near)
  // The demo knows no places near this shop, so the customer lives beside it.
  const lng = Number(shop.gcj02_longitude) + (random() - 0.5) * 0.02
  const lat = Number(shop.gcj02_latitude) + (random() - 0.5) * 0.02
  return { name: `${shop.address}旁`, address: '', city: '', province: '', ...position(lng, lat) }
}

/** Moves a time from the night into the same day: nobody buys a cake at three o'clock in the morning. */
function byDay(time: number) {
  const hour = dayjs.unix(time).hour()
  return time + (hour < 9 ? 9 : hour > 20 ? -3 : 0) * HOUR
}

const roundTime = (time: number) => Math.ceil(time / (10 * MINUTE)) * 10 * MINUTE

function pickGoods(merchant: Merchant, random: Random): OrderGoods[] {
  return random
    .some(goodsOf(merchant), random.pick([1, 1, 2, 2, 3, 4]))
    .map((goods) => goodsLine(goods, random))
}

function goodsLine(goods: GoodsSeed, random: Random): OrderGoods {
  const picture = goodsPicture(goods)
  const number = goods.price < 5000 ? random.pick([1, 1, 2, 3]) : 1
  const size = goods.sku && random.pick(goods.sku)
  return {
    id: goods.id,
    goods_name: goods.name,
    number,
    goods_price: priceOf(goods.price, size ? goods.sku!.indexOf(size) : 0),
    thumb: picture,
    thumbnail: picture,
    sku_code: `QH${goods.id}`,
    sku_attributes: size ? [{ name: size, number: 1 }] : [],
  }
}

/** How many orders each status has when the service starts, for every five shops. */
const amounts = {
  created: 16,
  confirm: 34,
  delivery: 14,
  pickup: 12,
  delivering: 22,
  expect: 5,
  cancel: 9,
  done: 260,
  delete: 6,
}
type Target = keyof typeof amounts

/** How many minutes ago the orders of each status were placed. */
const ages: Record<Target, [from: number, to: number]> = {
  created: [0, 4],
  confirm: [5, 60],
  delivery: [15, 70],
  pickup: [25, 80],
  delivering: [35, 90],
  expect: [30, 90],
  cancel: [10, 120],
  done: [100, 14 * 24 * 60],
  delete: [60, 3 * 24 * 60],
}

/** The first orders. Each one goes through all the steps that lead to its status. */
export function seedOrders(merchant: Merchant, random: Random) {
  if (!merchant.channels.length) return
  const now = seconds()
  const today = dayjs().startOf('day').unix()
  const share = merchant.shops.length / 5
  const platforms = usualPlatforms.filter((tag) => merchant.channels.some((shop) => shop.tag === tag))
  const plan = Object.entries(amounts).flatMap(([target, amount]) =>
    Array.from({ length: Math.ceil(amount * share) }, (_none, index) => {
      const [from, to] = ages[target as Target]
      const channel_tag = platforms[index % platforms.length]!
      const at = now - random.int(from * MINUTE, to * MINUTE)
      const isPast = target === 'done' && at < today
      return { target: target as Target, channel_tag, at: isPast ? byDay(at) : at }
    }),
  )
  // The oldest first, so that serial numbers rise with time.
  for (const { target, channel_tag, at } of plan.sort((a, b) => a.at - b.at)) {
    play(merchant, random, target, channel_tag, at)
  }
  addRareOrders(merchant, random)
  merchant.orders.sort((a, b) => b.ctime - a.ctime)
  numberOrders(merchant)
  fillProviderAccounts(merchant)
}

/** Numbers the orders of each day again, as they came: rare ones were added last. */
function numberOrders(merchant: Merchant) {
  const { serials } = merchant.part(seedCounters)
  serials.clear()
  for (const order of life.everyOrder(merchant).sort((a, b) => a.ctime - b.ctime)) {
    order.sn = nextSerial(serials, stamp(order.ctime).slice(0, 10))
    if (!order.is_hand) order.source_sn = nextSerial(serials, platformSeries(order.channel_id, order.ctime))
  }
}

/**
 * Who brought an order of the past, by turns: own riders, 聚合送, brand delivery, or else one of the shop's own accounts.
 * Reports, wallets and the riders' pay all count these deliveries.
 */
function otherCourier(
  merchant: Merchant,
  order: DemoOrder,
): (life.CourierCall & { rider?: DemoRider }) | undefined {
  const number = Number(order.id.replace('e', ''))
  const turn = number % 10
  const riders = merchant.part(seedRiders).filter(({ shops }) => shops.includes(order.shop_id))
  const account = accountOf(merchant, order.shop_id, AGGREGATED)
  if (turn < 3 && riders.length) {
    // The first rider works more than the others.
    const rider = riders[Math.floor(number / 10) % (riders.length + 2)] ?? riders[0]!
    return { tag: 'rider', fee: riderPay(merchant, order, 1, order.ctime), rider }
  }
  if (turn < 6 && account)
    return { tag: AGGREGATED, fee: account.fee + (number % 7) * 50, wallet: account.wallet.key }
  if (turn === 6)
    return { tag: brandDelivery.tag, fee: brandDelivery.fee + (number % 7) * 50, wallet: brandDelivery.tag }
}

function play(merchant: Merchant, random: Random, target: Target, channel_tag: string, placed: number) {
  const needsCourier = !['created', 'confirm', 'cancel', 'delete'].includes(target)
  const order = newOrder(
    merchant,
    random,
    { channel_tag, ...(needsCourier && { is_picker: 0, is_subscribe: 0 }) },
    placed,
  )
  const wait = Math.min((seconds() - placed) / 7, 9 * MINUTE)
  let step = 0
  const next = () => Math.floor(placed + wait * ++step)

  life.receiveOrder(merchant, order, placed)
  if (order.status === 'created') {
    if (target === 'created') return
    life.confirmOrder(merchant, order, next())
  }
  order.print_num = 1
  if (target === 'created') return
  if (target === 'delete') return life.deleteOrder(merchant, order, next())
  if (target === 'cancel') {
    const type = random.pick([0, 0, 1, 2])
    const reason = random.pick(['临时有事，不需要了', '地址填错了', '等待时间太长', '商品与描述不符'])
    life.requestCancel(merchant, order, { reason, type }, next())
    if (type === 2 && random.chance(0.5)) life.agreeCancel(merchant, order, {}, next())
    return
  }
  if (target === 'confirm') return

  // Nobody sends a cake by van.
  const companies = accountsOf(merchant, order.shop_id).filter((account) => account.tag !== 'huolala')
  const { tag, fee, wallet } = random.pick(companies)
  const courier = { name: fullName(random), phone: mobile(random) }
  if (target === 'delivering' && random.chance(0.2)) {
    life.dispatchOrder(merchant, order, { tag: 'oneself', courier }, next())
    return
  }
  const price = fee + random.int(0, 8) * 50
  const other = target === 'done' ? otherCourier(merchant, order) : undefined
  const call = other ?? { tag, fee: price, wallet: wallet.key }
  life.dispatchOrder(merchant, order, call, next()).rider = other?.rider?.id
  if (target === 'delivery') return
  if (target === 'expect') {
    const reason = random.pick(['骑手取消：车辆故障', '骑手取消：顾客电话无法接通', '长时间无骑手接单'])
    return life.failDelivery(merchant, order, reason, next())
  }
  life.acceptDelivery(merchant, order, other?.rider ?? courier, undefined, next())
  if (target === 'pickup') return
  order.meal_status = 1
  life.pickUpOrder(merchant, order, next())
  if (target === 'delivering') return
  life.finishOrder(merchant, order, next())
}

/** Kinds of order that a merchant sees now and then, one of each. */
function addRareOrders(merchant: Merchant, random: Random) {
  const add = (own: Partial<DemoOrder>, minutes: number) => {
    const order = newOrder(
      merchant,
      random,
      { is_subscribe: 0, is_picker: 0, ...own },
      seconds() - minutes * MINUTE,
    )
    life.receiveOrder(merchant, order, order.ctime)
    return order
  }
  const confirmed = (own: Partial<DemoOrder>, minutes: number) => {
    const order = add(own, minutes)
    if (order.status === 'created') life.confirmOrder(merchant, order, order.ctime + MINUTE)
    return order
  }
  const transfer = { confirm_time: seconds() - MINUTE, is_order_media: 1, media_confirm_status: 0 }
  const extra = { delivery_type: 16, origin_delivery_type: 16, wants_photos: true, order_transfer: transfer }

  add({ ...extra, order_transfer: { ...transfer, is_order_media: 0 } }, 3)
  confirmed({ ...extra, phone_extend: mobile(random) }, 12)
  confirmed({ delivery_type: 9 }, 14)
  confirmed({ is_hand: 1, channel_tag: 'applet' }, 16)
  confirmed({ is_picker: 1, need_pickup_code: 1, phone: '' }, 18)
  confirmed({ flower_cabinet: { storage_code: '6-1208' } }, 20)
  confirmed({ is_group: 2, pid: 0, order_group: { appointment_num: 3, total_num: 4 } }, 22)
  confirmed({ other_type: 'audit', is_audit: 0 }, 24)
  // Only orders of one online shop are merged.
  const channel_tag = merchant.channels[0]!.tag
  const parts = [26, 27, 28].map((minutes) =>
    newOrder(merchant, random, { channel_tag, is_picker: 0 }, seconds() - minutes * MINUTE),
  )
  const merged = confirmed({ channel_tag, is_group: 1, ...life.bundle(parts), parts, extra: [] }, 26)
  const { channel, channel_id, channel_name } = merged
  for (const part of parts) {
    Object.assign(part, life.commonOf(merged), { channel, channel_id, channel_name })
  }
  for (const order of merchant.orders.filter(({ status }) => status === 'delivering').slice(0, 4)) {
    life.remindOrder(merchant, order, seconds() - random.int(1, 9) * MINUTE)
  }
}
