import { CANCELLED, RETURNING, type DemoDelivery } from './orders'
import { seedWallets, type Charge, type Wallet } from './seed/logistics'
import type { Merchant } from './world'

/** Fen. Who is called off costs no more than the penalty. */
const costOf = ({ status, send_fee, tip, penalty = 0 }: DemoDelivery) =>
  [RETURNING, CANCELLED].includes(status) ? penalty : send_fee + tip

/**
 * What was taken from a wallet, the newest first. Deliveries count with what they cost by now: money that comes back needs no
 * booking of its own.
 */
export function chargesOf(merchant: Merchant, wallet: Wallet): Charge[] {
  const deliveries = merchant.orders.flatMap((order) => order.deliveries)
  return [
    ...wallet.charges,
    ...deliveries
      .filter((delivery) => delivery.wallet === wallet.key)
      .map((delivery) => ({
        time: delivery.ctime,
        amount: costOf(delivery),
        type: 'delivery',
        text: `${delivery.logistic_name} ${delivery.id}`,
      })),
  ]
    .filter(({ amount }) => amount > 0)
    .sort((a, b) => b.time - a.time)
}

const sum = (entries: { amount: number }[]) => entries.reduce((total, { amount }) => total + amount, 0)

/** Fen: what was paid in less what was taken. */
export const balanceOf = (merchant: Merchant, wallet: Wallet) =>
  sum(wallet.recharges) - sum(chargesOf(merchant, wallet))

/** A shop's account with a provider. */
export const accountOf = (merchant: Merchant, shopId: number, tag: string) =>
  merchant.part(seedWallets).providers.find((each) => each.shop_id === shopId && each.tag === tag)
