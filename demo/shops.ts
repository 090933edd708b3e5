import type { AccountInfo } from '@/types/account'
import { platforms, type OnlineShop } from './seed/channels'
import type { Merchant } from './world'

/** The shops that a staff member works for. */
export function accessShops(merchant: Merchant, account: AccountInfo) {
  const own = (account.shop_id || '0').split(',')
  return own.includes('0') ? merchant.shops : merchant.shops.filter(({ id }) => own.includes(String(id)))
}

/** What staff call an online shop: by the shop that serves it and by its platform. */
export const onlineName = ({ shops }: Merchant, { shop_id, tag }: OnlineShop) =>
  `${shops.find(({ id }) => id === shop_id)!.title_simple}·${platforms[tag]}`
