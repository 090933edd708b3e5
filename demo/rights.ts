import type { AccountInfo } from '@/types/account'
import { hasAccess } from '@/utils/access'
import { refuse } from './reply'
import type { Merchant } from './world'

/** Refuses if the staff member doesn't have the right with this access id. */
export function needAccess(account: AccountInfo, id: number) {
  if (!hasAccess(account, id)) throw refuse('您没有该操作的权限')
}

/** The right to bind courier companies to shops, and to change what is bound. */
export const needProviders = (account: AccountInfo) => needAccess(account, 52)

/** The right to see the amounts of orders. */
export function needAmounts({ other_access }: AccountInfo) {
  if (!other_access?.query_order_fee) throw refuse('您没有查看金额的权限')
}

/** Whether an account may see the merchant's balances and bills, and whether it may recharge wallets. */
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
