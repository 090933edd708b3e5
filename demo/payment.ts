import { refuse } from './reply'
import type { Wallet } from './seed/logistics'
import type { Call } from './service'
import { seconds } from './time'
import { fenOf } from './wallets'
import type { World } from './world'

/** A page that fills one wallet, once: whoever has its ticket needs no login. */
export interface PayPage {
  wallet: Wallet
  /** Fen; without it the page offers some. */
  amount?: number
  platform: string
  /** Fen that were paid, 0 when nothing is to be; missing while nobody has answered. */
  paid?: number
}

/** Yuan. */
const MOST = 1_000_000

/** An amount to be paid, in fen. */
export function payable(yuan?: string) {
  const fen = fenOf(yuan)
  if (!fen) throw refuse('请输入正确金额')
  if (fen > MOST * 100) throw refuse('充值最大限额100万')
  return fen
}

/** The page's address. */
export function openPayPage(
  { payPages }: World,
  { origin }: Call,
  wallet: Wallet,
  { amount, platform = '微信支付' }: Partial<PayPage> = {},
) {
  const ticket = crypto.randomUUID()
  payPages.set(ticket, { wallet, amount, platform })
  return `${origin}/demo/site/pay/?ticket=${ticket}`
}

/** The first answer counts: paying again, or after all, takes nothing. */
export function answerPayPage(page: PayPage, paid: number) {
  if (page.paid !== undefined) return
  page.paid = paid
  const { wallet, platform } = page
  const time = seconds()
  const no = `4200${time}${String(wallet.recharges.length).padStart(3, '0')}`
  if (paid) wallet.recharges.unshift({ time, amount: paid, platform, no })
}
