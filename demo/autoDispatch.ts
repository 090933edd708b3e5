import {
  MODE_AT_ONCE,
  MODE_IN_TURN,
  MULTI_OPTION_ALL,
  MULTI_OPTION_FIRST,
  type SendModeType,
} from '@/lib/const/setting_delivery'
import type { LogisticFlag, LogisticShop } from '@/types/logistic'
import { ACCOUNT_EMPTY, callProvider, needMoney, quote } from './deliveryPrices'
import { bindingId, firstBinding } from './logisticBinding'
import * as life from './orders'
import { Refusal, refuse } from './reply'
import { ownDelivery, seedWallets } from './seed/logistics'
import { ridersOf, sendRider, takerOf } from './riders'
import { seconds, wait } from './time'
import { accountsOf } from './wallets'
import type { Merchant } from './world'

/*
 * The service calls couriers by itself, as the merchant's delivery settings say: when an order is confirmed,
 * when no courier accepts it, and when its courier gives up.
 */

/** The value of one of the merchant's delivery settings; 0 if it isn't set. */
const ruleOf = ({ setting }: Merchant, field: string) => Number(setting[field] || 0)

// Courier companies and own riders that the merchant has chosen for a `LogisticFlag`, such as calls with one tap

const ownId = (shopId: number, tag: string) => shopId * 100 + (tag === 'rider' ? 98 : 99)

/**
 * The ids of the companies and riders chosen for each flag, at first only for `is_quick`. They stay valid when a shop
 * binds another account with the same company.
 */
const seedChosen = (merchant: Merchant) => {
  const quick = merchant
    .part(seedWallets)
    .providers.filter(({ tag }) => ['dada', 'fengniao', 'gdps'].includes(tag))
  return new Map<string, number[]>([['is_quick', quick.map(bindingId).map(firstBinding)]])
}

export const chosenFor = (merchant: Merchant, flag: LogisticFlag) => merchant.part(seedChosen).get(flag) ?? []

/** Replaces the choice for a flag, in all shops. */
export function choose(merchant: Merchant, flag: string, ids: number[]) {
  merchant.part(seedChosen).set(flag, ids.map(firstBinding))
}

export const flags: LogisticFlag[] = ['is_default', 'is_erp', 'is_quick', 'is_sync_weight']

/** Every shop with the courier companies and people who can deliver its orders. */
export const logisticShops = (merchant: Merchant): LogisticShop[] =>
  merchant.shops.map((shop) => {
    const hasRiders = ridersOf(merchant, [shop.id]).length > 0
    const own = ['oneself', ...(hasRiders ? ['rider'] : [])]
    const entries = [
      ...accountsOf(merchant, shop.id).map((account) => ({ ...account, id: bindingId(account) })),
      ...own.map((tag) => ({ id: ownId(shop.id, tag), tag, name: ownDelivery[tag]! })),
    ]
    return {
      name: shop.title,
      logistic: entries.map(({ id, tag, name }) => ({
        id,
        tag,
        name,
        icon_name: tag,
        ...Object.fromEntries(
          flags.map((flag) => [flag, chosenFor(merchant, flag).includes(firstBinding(id)) ? 1 : 0]),
        ),
      })),
    }
  })

// Calling several courier companies

/** Calls a courier company for an order. If the company refuses, the reason is returned or thrown. */
type CourierCall = (isLater?: boolean) => unknown

function objectionOf(call: CourierCall, isLater?: boolean) {
  try {
    return call(isLater)
  } catch (error) {
    if (error instanceof Refusal) return error
    throw error
  }
}

async function callInTurn(merchant: Merchant, order: life.DemoOrder, calls: CourierCall[], minutes: number) {
  for (const call of calls) {
    await wait(merchant, minutes)
    if (order.status !== 'delivery') return
    objectionOf(call, true)
  }
}

/** Calls courier companies at once or in turn, as `mode` says. Refusals are reported only if all of them refuse. */
export function callSeveral(
  merchant: Merchant,
  order: life.DemoOrder,
  calls: CourierCall[],
  { mode, minutes }: { mode: number; minutes: number },
) {
  const left = [...calls]
  const objections: unknown[] = []
  let isCalled = false
  while (left.length && (!isCalled || mode === MODE_AT_ONCE)) {
    const objection = objectionOf(left.shift()!)
    if (objection) objections.push(objection)
    else isCalled = true
  }
  if (isCalled) {
    if (mode === MODE_IN_TURN) void callInTurn(merchant, order, left, minutes)
    return
  }
  const [first] = objections
  if (first instanceof Refusal) throw first
  return first
}

export const sendMode = (merchant: Merchant, type: SendModeType) => ({
  mode: ruleOf(merchant, `${type}_mode`),
  minutes: ruleOf(merchant, `${type}_interval_time`),
})

/** Calls those who are chosen for this flag: the merchant's own people, or the cheapest companies. */
export function callChosen(
  merchant: Merchant,
  order: life.DemoOrder,
  flag: LogisticFlag,
  type: SendModeType,
) {
  const ids = chosenFor(merchant, flag)
  const { shop_id } = order
  if (ids.includes(ownId(shop_id, 'oneself'))) {
    return void life.dispatchOrder(merchant, order, { tag: 'oneself' })
  }
  if (ids.includes(ownId(shop_id, 'rider'))) {
    return sendRider(merchant, [order], String(takerOf(merchant, shop_id).id))
  }

  const isWaitedFor = (tag: string) =>
    order.deliveries.some(({ logistic_tag, status }) => logistic_tag === tag && status === life.WAITING)
  const accounts = accountsOf(merchant, shop_id).filter(
    (account) =>
      account.status && ids.includes(firstBinding(bindingId(account))) && !isWaitedFor(account.tag),
  )
  if (!accounts.length) throw refuse('没有可呼叫的配送，请先在配送设置中选择')
  const quotes = accounts.map(({ tag }) => ({ tag, ...quote(merchant, order, { logisticTag: tag }) }))
  const willing = quotes.filter(({ code }) => !code)
  if (!willing.length) {
    const [{ code, message = '', error_tips }] = quotes as [(typeof quotes)[0]]
    if (code === ACCOUNT_EMPTY) throw refuse(message, ACCOUNT_EMPTY)
    return { code, message, error_tips }
  }
  const checked = ruleOf(merchant, `${type}_checked`) || MULTI_OPTION_FIRST
  const { mode, minutes } = sendMode(merchant, type)
  const isLimited = mode > 1 && checked !== MULTI_OPTION_ALL
  const calls = willing
    .toSorted((a, b) => Number(a.fee) - Number(b.fee))
    .slice(0, isLimited ? checked : undefined)
    .map(
      ({ tag }) =>
        () =>
          callProvider(merchant, order, { logisticTag: tag }),
    )
  return callSeveral(merchant, order, calls, { mode, minutes })
}

// When the service acts by itself

/** Calls those chosen for `flag`. Failures go into the order's log, because no client waits for a reply. */
export function callByRule(
  merchant: Merchant,
  order: life.DemoOrder,
  flag: LogisticFlag,
  type: SendModeType,
) {
  try {
    const objection = callChosen(merchant, order, flag, type) as { message?: string } | undefined
    if (objection) throw refuse(objection.message ?? '')
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    order.log.push({ time: seconds(), text: `自动发单失败：${error.message}` })
  }
}

/** Minutes until couriers are called for an order. */
function leadOf(merchant: Merchant, { is_subscribe, ctime, delivery_time, send_time }: life.DemoOrder) {
  const before = ruleOf(merchant, 'auto_subscribe_time') * 60
  const booked = before ? delivery_time - before : send_time
  const due = is_subscribe ? booked : ctime + ruleOf(merchant, 'auto_delivery_time') * 60
  return Math.max(due - seconds(), 0) / 60
}

async function callWhenDue(merchant: Merchant, order: life.DemoOrder) {
  if (order.deliveries.length || order.is_picker) return
  await wait(merchant, leadOf(merchant, order))
  const isOn = ruleOf(merchant, order.is_subscribe ? 'auto_subscribe' : 'auto_delivery') === 1
  // One courier is enough: staff may have called somebody by hand meanwhile.
  if (isOn && order.status === 'confirm' && !order.deliveries.length) {
    callByRule(merchant, order, 'is_default', 'auto')
  }
}

async function callOthers(merchant: Merchant, order: life.DemoOrder, delivery: life.DemoDelivery) {
  await wait(merchant, ruleOf(merchant, 'auto_other_time'))
  if (ruleOf(merchant, 'auto_delivery_other') !== 1 || delivery.status !== life.WAITING) return
  if (chosenFor(merchant, 'is_erp').length) callByRule(merchant, order, 'is_erp', 'other')
}

async function addTip(merchant: Merchant, order: life.DemoOrder, delivery: life.DemoDelivery) {
  await wait(merchant, ruleOf(merchant, 'auto_tips_time'))
  if (ruleOf(merchant, 'auto_delivery_tips') !== 1 || delivery.status !== life.WAITING) return
  const yuan = ruleOf(merchant, 'auto_tips_amount')
  const pay = () => {
    needMoney(merchant, delivery, yuan * 100)
    life.addTip(merchant, order, yuan, delivery)
  }
  const objection = objectionOf(pay) as Refusal | undefined
  if (objection) order.log.push({ time: seconds(), text: `自动加小费失败：${objection.message}` })
}

async function replaceCourier(merchant: Merchant, order: life.DemoOrder) {
  const isOn = ['auto_delivery_other', 'rider_cancel_resend_other'].every(
    (field) => ruleOf(merchant, field) === 1,
  )
  if (!isOn || !chosenFor(merchant, 'is_erp').length || !order.error?.tips?.startsWith('骑手取消')) return
  await wait(merchant, 0)
  if (order.status === 'expect') callByRule(merchant, order, 'is_erp', 'other')
}

/** Starts what the service does by itself after an event of an order. */
export function automate(merchant: Merchant, order: life.DemoOrder, event: string) {
  if (event === 'confirm') void callWhenDue(merchant, order)
  if (event === 'expect') void replaceCourier(merchant, order)
  const delivery = order.deliveries.at(-1)
  if (event === 'delivery' && delivery && !life.isOwnDelivery(delivery)) {
    void callOthers(merchant, order, delivery)
    void addTip(merchant, order, delivery)
  }
}
