import { logisticService } from '@/lib/const/logistic'
import type { DeliveryFeeDetail, DeliveryQuote, DispatchEntry, Extra, ServicePackage } from '@/types/delivery'
import * as life from './orders'
import { needNotices, sendNotice } from './paidServices'
import { createRandom } from './random'
import { refuse } from './reply'
import { providers, seedWallets } from './seed/logistics'
import { fullName, mobile } from './seed/people'
import { riderPay } from './riderPrices'
import { seedRiderWork } from './seed/riders'
import type { Fields } from './service'
import { seconds, wait } from './time'
import { accountOf, balanceOf, chargeOf } from './wallets'
import type { Merchant } from './world'

/** The error code for too little money in a shop's account with a courier company. */
export const ACCOUNT_EMPTY = 8100

/** How a courier company works. Tests change this to make a company slow, expensive or unwilling. */
export interface Terms {
  /** Fen, for the first three kilometres. */
  fee: number
  /** Milliseconds until the company names its price. */
  delay: number
  /** Fen that are taken off the price. */
  coupon?: number
  kilometres?: number
  kilograms?: number
  /** A price is valid for so many seconds. */
  validFor?: number
  /** Without a tip of so many yuan the company refuses an order. */
  minTip?: number
  /** Without a tip of so many fen no courier accepts the order, although the company has. */
  comesFor?: number
  offers?: Partial<DispatchEntry>
  packages?: ServicePackage[]
  compensation?: string
}

/** What the courier company pays at most for insured goods, in yuan. */
const INSURED = 500
const insured: ServicePackage = { type: 'is_insure', title: '保价', desc: `最高赔付${INSURED}元`, fee: 1 }
const direct: ServicePackage = { type: 'is_special', title: '优质配送', desc: '专职骑手优先接单', fee: 2 }
const atDoor: ServicePackage = { type: 'is_to_door', title: '上门送件', desc: '送到顾客门口', fee: 0.5 }

export const usual = { is_tips: 1, is_subscribe: 3, is_remark: 1 }

const own: Record<string, Omit<Terms, 'fee'>> = {
  dada: { delay: 180, coupon: 150, offers: { is_appoint: 1, is_scan_appoint: 1 } },
  shunfeng: {
    delay: 260,
    offers: { is_direct: 1, is_appoint: 1, is_insure: 1, is_special: 1 },
    packages: [insured, direct],
    compensation: '取件超时10分钟，最高赔付20元',
  },
  bingex: { delay: 420, kilograms: 20, offers: { is_direct: 1, is_subscribe: 1, is_appoint: 1 } },
  uupt: { delay: 350, minTip: 2, offers: { is_appoint: 1 } },
  fengniao: { delay: 300, kilometres: 3, offers: { is_special: 1 }, packages: [direct] },
  vmzb: { delay: 240, coupon: 80, offers: { is_subscribe: 0 } },
  caosong: { delay: 700, validFor: 20, offers: { is_appoint: 1, is_cake: 1 } },
  gdps: { delay: 220, offers: { is_to_door: 2 }, packages: [atDoor] },
  ddks: { delay: 2600 },
  jdps: { delay: 480 },
  vmbs: { delay: 320 },
  huolala: { delay: 560, offers: { is_car: 2 } },
}

/** How each courier company works for the merchant, by tag. */
export const seedTerms = (): Record<string, Terms> =>
  Object.fromEntries(providers.map(({ tag, fee }) => [tag, { ...(own[tag] ?? { delay: 300 }), fee }]))

/** Prices that courier companies have promised, in fen, by the `preId` that the client sends when it calls one. */
const seedPromises = () => new Map<string, { price: number; until: number }>()

/** Yuan. */
const extraFees = { direct: 3, car: 0, cake: 2, priority: 1.5 }
const requestNames: Partial<Record<Extra, string>> = {
  from_door: 'fromDoor',
  to_door: 'toDoor',
  door_service: 'doorService',
}

/** The balance of a shop's account with a courier company, in fen. Without an account an intermediary pays. */
export function moneyFor(merchant: Merchant, shopId: number, tag: string) {
  const account = accountOf(merchant, shopId, tag)
  return account ? balanceOf(merchant, account.wallet) : Infinity
}

/** The extras and service packages that a call asks for, with their prices in yuan. */
function servicesOf({ packages = [] }: Terms, fields: Fields): life.BookedService[] {
  const isOn = (name: string) => Number(fields[name]) > 0
  const extras = Object.entries(extraFees).filter(([name]) => isOn(name))
  const booked = packages.filter(({ type }) => {
    const extra = type.slice(3) as Extra
    return isOn(requestNames[extra] ?? extra)
  })
  return [
    ...extras.map(([name, fee]) => ({
      title: logisticService(name, fields.logisticTag ?? '').title ?? name,
      fee,
    })),
    ...booked.map(({ title, fee }) => ({ title, fee: Number(fee) })),
  ]
}

/** What services cost, in fen. */
const costOf = (services: life.BookedService[]) => services.reduce((sum, { fee }) => sum + fee * 100, 0)

/** What a delivery costs in fen, with everything that was asked for and the tip. */
function priceOf(terms: Terms, order: life.DemoOrder, fields: Fields) {
  const { fee, coupon = 0 } = terms
  const kilometres = Math.ceil(Math.max(order.delivery_distance / 1000 - 3, 0))
  const kilograms = Math.max(Number(fields.weight || 1) - 5, 0)
  const tip = Number(fields.tip || 0) * 100
  const services = costOf(servicesOf(terms, fields))
  return Math.round(fee + kilometres * 100 + kilograms * 50 + services + tip - coupon)
}

/** How the fee of a delivery is made up. */
export function feeDetail(delivery: life.DemoDelivery): DeliveryFeeDetail {
  const { send_fee, tip, wishes } = delivery
  const { services = [], coupon = 0 } = wishes
  const { amount, type } = chargeOf(delivery)
  const line = (title: string, fen: number) => (fen ? [{ title, fee: fen / 100 }] : [])
  if (type === 'penalty') {
    return { origin_fee: 0, discount_fee: 0, service_pkg: line('取消违约金', amount), send_fee: amount }
  }
  return {
    origin_fee: send_fee + coupon - costOf(services),
    discount_fee: coupon,
    service_pkg: [...services, ...line('小费', tip)],
    send_fee: amount,
  }
}

const failed = (code: number, message: string, error_tips = '') => ({ code, message, error_tips })

/** Why a courier company doesn't deliver the order at all. */
function objection(terms: Terms, order: life.DemoOrder, fields: Fields) {
  const { kilometres = 100, kilograms = 100 } = terms
  if (order.delivery_distance > kilometres * 1000) {
    return failed(5011, '超出配送范围', `该配送最远可送${kilometres}公里，请选择其他配送`)
  }
  if (Number(fields.weight) > kilograms) {
    return failed(5011, '超出重量限制', `该配送最重可送${kilograms}千克，请选择其他配送`)
  }
}

/** For own riders. 1: staff needn't choose one, because the riders decide who takes an order. */
export const dispatchTypeOf = (merchant: Merchant) =>
  Number(merchant.part(seedRiderWork).setting.dispatch_type) > 0 ? 1 : 0

/** What a courier company charges for an order now, or why it refuses. */
export function quote(merchant: Merchant, order: life.DemoOrder, fields: Fields): Partial<DeliveryQuote> {
  const tag = fields.logisticTag ?? ''
  const distance = Number((order.delivery_distance / 1000).toFixed(1))
  const way = { distance, distance_fmt: `${distance}km` }
  if (tag === 'rider') {
    const fee = riderPay(merchant, order, fields.weight)
    return { ...way, amount: fee / 100, fee, coupon: 0, dispatch_type: dispatchTypeOf(merchant) }
  }

  const terms = merchant.part(seedTerms)[tag]
  if (!terms) throw refuse('配送平台不存在')
  const no = objection(terms, order, fields)
  if (no) return no
  const price = priceOf(terms, order, fields)
  const promises = merchant.part(seedPromises)
  const preId = String(promises.size + 1)
  promises.set(preId, { price, until: seconds() + (terms.validFor ?? 600) })
  return {
    ...way,
    amount: price / 100,
    fee: price,
    coupon: (terms.coupon ?? 0) / 100,
    preId,
    label: '',
    logistic_label: '',
    ...(moneyFor(merchant, order.shop_id, tag) < price && failed(ACCOUNT_EMPTY, '账号余额不足')),
    ...(terms.packages && { service_pkg_list: structuredClone(terms.packages) }),
    ...(terms.compensation && {
      compensation_explain: { pickup_over: terms.compensation },
      compensation_info: {
        compensation_desc: {
          timeout_name: '取件超时',
          timeout_label_desc: '骑手未在承诺时间内到店取件，每超时10分钟赔付5元，最高20元。',
          delivery_delay_name: '送达超时',
          delivery_delay_desc: '骑手未在承诺时间内送达，按配送费的50%赔付，直接退回账户。',
        },
      },
    }),
  }
}

/**
 * Calls a courier company. If it refuses, the reason is returned and goes to the client as a successful reply. `fields`
 * are those of a dispatch, with `tip` in yuan. A promised price holds, and the client can't name one itself. All orders
 * with the same `trip` have the same courier.
 */
export function callProvider(merchant: Merchant, order: life.DemoOrder, fields: Fields, trip?: string) {
  const tag = fields.logisticTag ?? ''
  const tip = Number(fields.tip || 0) * 100
  const terms = merchant.part(seedTerms)[tag]
  if (!terms) throw refuse('配送平台不存在')
  if (!(tip >= 0)) throw refuse('小费金额不正确')
  const no = objection(terms, order, fields)
  if (no) return no
  const promise = merchant.part(seedPromises).get(fields.preId ?? '')
  if (promise && (promise.until < seconds() || promise.price !== priceOf(terms, order, fields))) {
    return failed(5012, '价格已变化', '配送费已变化，请重新打开发单页面，确认价格后再发单')
  }
  if (tip < (terms.minTip ?? 0) * 100) {
    return failed(5013, '暂无骑手', `附近骑手较少，加${terms.minTip}元小费后可发单，或选择其他配送`)
  }
  const price = promise?.price ?? priceOf(terms, order, fields)
  if (moneyFor(merchant, order.shop_id, tag) < price) throw refuse('账号余额不足', ACCOUNT_EMPTY)
  needNotices(merchant)
  const { remark, weight, deliveryTime } = fields
  const wishes = {
    remark,
    weight: Number(weight || 1),
    time: Number(deliveryTime || 0),
    insured: Number(fields.insure) > 0 ? INSURED : 0,
    services: servicesOf(terms, fields),
    coupon: terms.coupon,
  }
  const wallet = accountOf(merchant, order.shop_id, tag)?.wallet.key
  const delivery = life.dispatchOrder(merchant, order, { tag, fee: price - tip, tip, wishes, wallet })
  sendNotice(merchant, `发单通知 ${life.serialOf(merchant, order)}号订单`)
  void deliver(merchant, order, delivery, trip)
}

/** Refuses if the account that pays a delivery can't pay so much more. In fen. */
export function needMoney(merchant: Merchant, delivery: life.DemoDelivery | undefined, more: number) {
  const account = merchant.part(seedWallets).providers.find(({ wallet }) => wallet.key === delivery?.wallet)
  if (account && balanceOf(merchant, account.wallet) < more) throw refuse('账号余额不足', ACCOUNT_EMPTY)
}

/** A courier accepts, collects and delivers the order, unless another one does or it is called off. */
async function deliver(
  merchant: Merchant,
  order: life.DemoOrder,
  delivery: life.DemoDelivery,
  trip = delivery.id,
) {
  const random = createRandom(trip)
  const pass = (minutes: number) => wait(merchant, minutes)
  const { comesFor = 0 } = merchant.part(seedTerms)[delivery.logistic_tag] ?? {}
  try {
    await pass(random.int(1, 3))
    while (delivery.tip < comesFor && delivery.status === life.WAITING) await pass(1)
    life.acceptDelivery(merchant, order, { name: fullName(random), phone: mobile(random) }, delivery)
    await bring(merchant, order, delivery)
  } catch {
    // The delivery was called off meanwhile.
  }
}

/** A courier who has accepted the order collects and delivers it. */
export async function bring(merchant: Merchant, order: life.DemoOrder, delivery: life.DemoDelivery) {
  const random = createRandom(`${delivery.id}way`)
  try {
    await wait(merchant, random.int(3, 6))
    if (life.currentDelivery(order) === delivery) life.pickUpOrder(merchant, order)
    await wait(merchant, random.int(5, 12))
    if (life.currentDelivery(order) === delivery) life.finishOrder(merchant, order)
  } catch {
    // The delivery was called off meanwhile.
  }
}
