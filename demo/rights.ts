import type { AccountInfo } from '@/types/account'
import { hasAccess } from '@/utils/access'
import { refuse } from './reply'
import type { Merchant } from './world'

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

/** The shops that a staff member works for. */
export function accessShops(merchant: Merchant, account: AccountInfo) {
  const own = (account.shop_id || '0').split(',')
  return own.includes('0') ? merchant.shops : merchant.shops.filter(({ id }) => own.includes(String(id)))
}

/** Whether a staff member has access to all shops. */
export const seesAll = (merchant: Merchant, account: AccountInfo) =>
  accessShops(merchant, account).length === merchant.shops.length
