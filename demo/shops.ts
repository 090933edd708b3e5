import type { AccountInfo } from '@/types/account'
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { DemoShop } from './seed/channels'
import type { Merchant } from './world'

/** The shops that a staff member works for. */
export function accessShops(merchant: Merchant, account: AccountInfo) {
  const own = (account.shop_id || '0').split(',')
  return own.includes('0') ? merchant.shops : merchant.shops.filter(({ id }) => own.includes(String(id)))
}

/** What staff call an online shop, with its platform. One that is called like the shop that serves it is so for short. */
export const onlineName = ({ shops }: Merchant, { shop_id, tag, name }: DemoShop) =>
  `${shops.find(({ id, title }) => id === shop_id && title === name)?.title_simple ?? name}·${CHANNEL_NAME_MAP[tag]}`
