import { $api } from '@/api'
import type { DateRange } from '@/components/kit/calendar'
import type { JournalRecharge, Settlement, WalletRecharge } from '@/types/wallet'
import { listOf } from '@/utils/data'
import { toYuan } from '@/utils/money'

/** A wallet as its journals name it: the product wallet, for aggregated and for brand delivery. */
export type WalletName = 'qvr' | 'juhe' | 'pps'

export type Recharge = JournalRecharge & WalletRecharge

interface Question extends DateRange {
  page: number
  count: number
}

/** The product wallet counts in fen, and names the date otherwise. */
interface ProductSettlement extends Settlement {
  balance_date?: string
}

interface WithTotal {
  data?: Recharge[]
  /** Of the whole period, in yuan. */
  total?: { amount?: string | number }
}

const settlePaths = { qvr: '/service/list/', juhe: '/service/settle/', pps: '/service/ppsSettle/' }
const rechargePaths = { ...settlePaths, juhe: '/service/settleRecharge/' }

/** One page of what a wallet has paid. */
export async function getSettlements(wallet: WalletName, question: Question): Promise<Settlement[]> {
  const fields = { type: 'balance', ...question }
  const { data } = await $api.call<ProductSettlement[]>(settlePaths[wallet], fields, 'get')
  if (wallet !== 'qvr') return listOf(data)
  return listOf(data).map((entry) => ({ ...entry, amount: toYuan(entry.amount), cdate: entry.balance_date }))
}

/** One page of how it was filled. */
export async function getRecharges(wallet: WalletName, question: Question) {
  const fields = { type: wallet === 'juhe' ? '' : 'recharge', ...question }
  const { data } = await $api.call<Recharge[] | WithTotal>(rechargePaths[wallet], fields, 'get')
  if (Array.isArray(data)) return { rows: data }
  return { rows: listOf(data?.data), total: data?.total?.amount }
}
