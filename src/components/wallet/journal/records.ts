import { $api } from '@/api'
import type { DateRange } from '@/components/kit/calendar'
import type { JournalRecharge, Settlement, WalletRecharge } from '@/types/wallet'
import { listOf } from '@/utils/data'
import { toYuan } from '@/utils/money'

/** The product wallet (for services paid by use), and the wallets of aggregated and of brand delivery. */
export type WalletName = 'qvr' | 'juhe' | 'pps'

export type Recharge = JournalRecharge & WalletRecharge

interface Question extends DateRange {
  page: number
  count: number
}

/** Payments of the product wallet come in fen, and with the date in another field. */
interface ProductSettlement extends Settlement {
  balance_date?: string
}

interface WithTotal {
  data?: Recharge[]
  /** The total of the whole period, in yuan. */
  total?: { amount?: string | number }
}

const settlePaths = { qvr: '/service/list/', juhe: '/service/settle/', pps: '/service/ppsSettle/' }
const rechargePaths = { ...settlePaths, juhe: '/service/settleRecharge/' }

/** Loads some rows of the list of what a wallet has paid. */
export async function getSettlements(wallet: WalletName, question: Question): Promise<Settlement[]> {
  const fields = { type: 'balance', ...question }
  const { data } = await $api.call<ProductSettlement[]>(settlePaths[wallet], fields, 'get')
  return listOf(data).map((entry) => {
    const own = wallet === 'qvr' ? { amount: toYuan(entry.amount), cdate: entry.balance_date } : entry
    return { ...entry, ...own, id: JSON.stringify(entry) }
  })
}

/** Loads some rows of the list of a wallet's recharges. */
export async function getRecharges(wallet: WalletName, question: Question) {
  const fields = { type: wallet === 'juhe' ? '' : 'recharge', ...question }
  const { data } = await $api.call<Recharge[] | WithTotal>(rechargePaths[wallet], fields, 'get')
  if (Array.isArray(data)) return { rows: data }
  return { rows: listOf(data?.data), total: data?.total?.amount }
}
