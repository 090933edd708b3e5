import dayjs from 'dayjs'
import { CANCELLED, everyOrder, RETURNING, type DemoDelivery } from './orders'
import {
  CHARGES,
  isJuhe,
  seedWallets,
  type Charge,
  type ProviderAccount,
  type Wallet,
} from './seed/logistics'
import type { Fields } from './service'
import { seconds } from './time'
import type { Merchant } from './world'

/** What a delivery costs now. If its courier was called off, only the penalty is left. */
export function chargeOf({
  ctime,
  id,
  logistic_name,
  status,
  send_fee,
  tip,
  penalty = 0,
}: DemoDelivery): Charge {
  const isCalledOff = [RETURNING, CANCELLED].includes(status)
  return {
    time: ctime,
    amount: isCalledOff ? penalty : send_fee + tip,
    type: isCalledOff ? 'penalty' : 'delivery',
    text: `${logistic_name} ${id}`,
  }
}

/** What a delivery costs now, with the tip beside the fee. A courier who was called off gets no tip. */
export function feeOf(delivery: DemoDelivery) {
  const { amount, type } = chargeOf(delivery)
  const tip = type === 'penalty' ? 0 : delivery.tip
  return { send_fee: amount - tip, tip }
}

/**
 * What was taken from a wallet, the newest first. Deliveries count with their present cost, so money that
 * comes back needs no entry of its own.
 */
export function chargesOf(merchant: Merchant, wallet: Wallet): Charge[] {
  const deliveries = everyOrder(merchant).flatMap((order) => order.deliveries)
  const own = deliveries.filter((delivery) => delivery.wallet === wallet.key)
  return [...wallet.charges, ...own.map(chargeOf)]
    .filter(({ amount }) => amount > 0)
    .sort((a, b) => b.time - a.time)
}

export const sumOf = (entries: { amount: number }[]) =>
  entries.reduce((total, { amount }) => total + amount, 0)

/** Tells the balance of each wallet in fen: what was paid in, less what was taken. */
export function readBalances(merchant: Merchant) {
  const fees = new Map<string, number>()
  for (const delivery of everyOrder(merchant).flatMap(({ deliveries }) => deliveries)) {
    const { wallet = '' } = delivery
    fees.set(wallet, (fees.get(wallet) ?? 0) + chargeOf(delivery).amount)
  }
  return ({ key, recharges, charges }: Wallet) => sumOf(recharges) - sumOf(charges) - (fees.get(key) ?? 0)
}
export const balanceOf = (merchant: Merchant, wallet: Wallet) => readBalances(merchant)(wallet)

/** A shop's accounts with courier companies. */
export const accountsOf = (merchant: Merchant, shopId: number) =>
  merchant.part(seedWallets).providers.filter(({ shop_id }) => shop_id === shopId)

export const accountOf = (merchant: Merchant, shopId: number, tag: string) =>
  accountsOf(merchant, shopId).find((each) => each.tag === tag)

/** What the couriers of this company have cost the shop in the last week, in fen. */
export function weekCost(merchant: Merchant, { shop_id, tag }: ProviderAccount) {
  const since = seconds() - 7 * 24 * 3600
  const deliveries = everyOrder(merchant).flatMap((order) =>
    order.shop_id === shop_id ? order.deliveries : [],
  )
  return sumOf(deliveries.filter((each) => each.logistic_tag === tag && each.ctime >= since).map(chargeOf))
}

/** An amount in fen, as text in yuan. */
export const yuan = (fen: number) => (fen / 100).toFixed(2)

/** An amount in yuan from a form, in fen. 0 if the text isn't a valid amount. */
export function fenOf(yuan = '') {
  const fen = Number(yuan) * 100
  const whole = Math.round(fen)
  return whole > 0 && Math.abs(fen - whole) < 1e-6 ? whole : 0
}

/** Tests whether something lies in the days that a call names, by default in this month. */
export function inPeriod({ start_time, end_time }: Fields) {
  const from = start_time ? dayjs(start_time) : dayjs().startOf('month')
  const to = (end_time ? dayjs(end_time) : dayjs()).endOf('day')
  return ({ time }: { time: number }) => time >= from.unix() && time <= to.unix()
}

export const dayOf = ({ time }: { time: number }) => dayjs.unix(time).format('YYYY-MM-DD')

/** Adds up charges by day and kind, the newest first. */
export function settlementsOf(charges: Charge[]) {
  const settlements = new Map<string, { date: string; type: string; charges: Charge[] }>()
  for (const charge of charges) {
    const date = dayOf(charge)
    const { type } = charge
    const settlement = settlements.get(date + type) ?? { date, type, charges: [] }
    settlement.charges.push(charge)
    settlements.set(date + type, settlement)
  }
  return [...settlements.values()].map(({ date, type, charges: own }) => ({
    date,
    type,
    type_str: CHARGES[type]!,
    day: dayjs(date).date(),
    month: dayjs(date).month() + 1,
    remark: `共${own.length}笔`,
    amount: sumOf(own),
  }))
}

/** Sets a wallet's balance, in fen, by adding a recharge or a charge. */
export function setBalance(merchant: Merchant, wallet: Wallet, balance: number) {
  const time = seconds()
  const amount = balance - balanceOf(merchant, wallet)
  if (amount > 0) wallet.recharges.unshift({ time, amount, platform: '银行转账', no: '' })
  if (amount < 0) wallet.charges.push({ time, amount: -amount, type: 'other', text: '余额调整' })
}

/** Accounts with this company hold too little money to call a courier. */
const POOR = 'jdps'

/** Recharges the accounts with courier companies, because the orders of the seed have used them up. */
export function fillProviderAccounts(merchant: Merchant) {
  for (const account of merchant.part(seedWallets).providers) {
    const { tag, fee, wallet } = account
    if (!isJuhe(account)) setBalance(merchant, wallet, tag === POOR ? 320 : fee * 25)
  }
}
