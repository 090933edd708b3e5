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

/** What a delivery costs by now: who is called off, no more than the penalty. */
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

/**
 * What was taken from a wallet, the newest first. Deliveries count with what they cost by now: money that comes back needs no
 * booking of its own.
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

/** Fen: what was paid in less what was taken. */
export const balanceOf = (merchant: Merchant, wallet: Wallet) =>
  sumOf(wallet.recharges) - sumOf(chargesOf(merchant, wallet))

/** A shop's accounts with providers. */
export const accountsOf = (merchant: Merchant, shopId: number) =>
  merchant.part(seedWallets).providers.filter(({ shop_id }) => shop_id === shopId)

export const accountOf = (merchant: Merchant, shopId: number, tag: string) =>
  accountsOf(merchant, shopId).find((each) => each.tag === tag)

/** Fen that the provider's couriers have cost the shop in the last week. */
export function weekCost(merchant: Merchant, { shop_id, tag }: ProviderAccount) {
  const since = seconds() - 7 * 24 * 3600
  const deliveries = everyOrder(merchant).flatMap((order) =>
    order.shop_id === shop_id ? order.deliveries : [],
  )
  return sumOf(deliveries.filter((each) => each.logistic_tag === tag && each.ctime >= since).map(chargeOf))
}

/** An amount in fen as people read it. */
export const yuan = (fen: number) => (fen / 100).toFixed(2)

/** Fen of an amount in yuan, as a form sends it; 0 when it is none. */
export function fenOf(yuan = '') {
  const fen = Number(yuan) * 100
  const whole = Math.round(fen)
  return whole > 0 && Math.abs(fen - whole) < 1e-6 ? whole : 0
}

/** Whether something falls into the days that a call names; without any into this month. */
export function inPeriod({ start_time, end_time }: Fields) {
  const from = start_time ? dayjs(start_time) : dayjs().startOf('month')
  const to = (end_time ? dayjs(end_time) : dayjs()).endOf('day')
  return ({ time }: { time: number }) => time >= from.unix() && time <= to.unix()
}

export const dayOf = ({ time }: { time: number }) => dayjs.unix(time).format('YYYY-MM-DD')

/** What was taken for one kind of thing on one day, the newest first. */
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

/** Books what makes a wallet hold so much. Fen. */
export function setBalance(merchant: Merchant, wallet: Wallet, balance: number) {
  const time = seconds()
  const amount = balance - balanceOf(merchant, wallet)
  if (amount > 0) wallet.recharges.unshift({ time, amount, platform: '银行转账', no: '' })
  if (amount < 0) wallet.charges.push({ time, amount: -amount, type: 'other', text: '余额调整' })
}

/** Nobody comes for what is left in these accounts. */
const POOR = 'jdps'

/** Lets the accounts with providers have been filled up for what their orders have cost so far. */
export function fillProviderAccounts(merchant: Merchant) {
  for (const account of merchant.part(seedWallets).providers) {
    const { tag, fee, wallet } = account
    if (!isJuhe(account)) setBalance(merchant, wallet, tag === POOR ? 320 : fee * 25)
  }
}
