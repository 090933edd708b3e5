import type { AccountInfo } from '@/types/account'
import { hasAccess } from '@/utils/access'
import { refuse } from './reply'

/** Says no to a staff member who lacks what the access id unlocks. */
export function needAccess(account: AccountInfo, id: number) {
  if (!hasAccess(account, id)) throw refuse('您没有该操作的权限')
}

/** Who binds providers to the merchant's shops, and changes what is bound. */
export const needProviders = (account: AccountInfo) => needAccess(account, 52)

/** Who sees what orders amount to. */
export function needAmounts({ other_access }: AccountInfo) {
  if (!other_access?.query_order_fee) throw refuse('您没有查看金额的权限')
}

/** What an account may know of the merchant's wallets and do with them. */
export const maySeeBills = ({ other_access }: AccountInfo) => !!other_access?.wallet_query_balance
export const mayRecharge = ({ other_access }: AccountInfo) => !!other_access?.wallet_juhe_recharge

export function needRecharge(account: AccountInfo) {
  if (!mayRecharge(account)) throw refuse('您没有该操作的权限')
}
