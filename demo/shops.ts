import type { AccountInfo } from '@/types/account'
import type { Merchant } from './world'

/** The shops that a staff member works for. */
export function accessShops(merchant: Merchant, account: AccountInfo) {
  const own = (account.shop_id || '0').split(',')
  return own.includes('0') ? merchant.shops : merchant.shops.filter(({ id }) => own.includes(String(id)))
}
