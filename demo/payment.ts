import { refuse } from './reply'
import type { Wallet } from './seed/logistics'
import { pendingMessages } from './seed/messages'
import type { Call } from './service'
import { seconds } from './time'
import { fenOf } from './wallets'
import type { Merchant, World } from './world'

/** A page that recharges one wallet, once. Its address has a ticket, so no login is needed. */
export interface PayPage {
  merchant: Merchant
  wallet: Wallet
  /** In fen. Without an amount the page offers some. */
  amount?: number
  platform: string
  /** In fen; 0 if the merchant has cancelled; undefined while the page has no answer yet. */
  paid?: number
}

/** The most that can be recharged at once, in yuan. */
const MOST = 1_000_000

/** An amount to be paid, in fen. */
export function payable(yuan?: string) {
  const fen = fenOf(yuan)
  if (!fen) throw refuse('请输入正确金额')
  if (fen > MOST * 100) throw refuse('充值最大限额100万')
  return fen
}

/** Creates a pay page and returns its address. */
export function openPayPage(
  { payPages }: World,
  { merchant, origin }: Call,
  wallet: Wallet,
  { amount, platform = '微信支付' }: Partial<PayPage> = {},
) {
  const ticket = crypto.randomUUID()
  payPages.set(ticket, { merchant, wallet, amount, platform })
  return `${origin}/demo/site/pay/?ticket=${ticket}`
}

/** Only the first answer counts: paying again, or after a cancel, takes no money. */
export function answerPayPage(page: PayPage, paid: number) {
  if (page.paid !== undefined) return
  page.paid = paid
  if (!paid) return
  const { merchant, wallet, platform } = page
  const time = seconds()
  const no = `4200${time}${String(wallet.recharges.length).padStart(3, '0')}`
  wallet.recharges.unshift({ time, amount: paid, platform, no })
  pendingMessages(merchant)
}
