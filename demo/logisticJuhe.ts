import type { ShopDetail } from '@/types/shop'
import { bindProvider, nextAccountId } from './logisticBinding'
import { isAggregated, isJuhe, providers, seedWallets, type ProviderSeed } from './seed/logistics'
import { accountOf } from './wallets'
import type { Merchant } from './world'

interface Refusal {
  msg: string
  /** The merchant can solve this by changing the shop's address. */
  modify?: boolean
}

/** Shops that a courier company refuses in aggregated delivery. Companies not listed here take every shop. */
const refusals: Record<string, ((shop: ShopDetail) => Refusal | undefined) | undefined> = {
  ddks: ({ address_detail }) =>
    /楼|层|室|幢/.test(address_detail)
      ? undefined
      : { msg: '门店地址没有楼层或门牌，骑手找不到取货点', modify: true },
  huolala: () => ({ msg: '货车配送需人工审核后开通' }),
}

export const refusalOf = (shop: ShopDetail, { tag }: ProviderSeed) => refusals[tag]?.(shop)

/** The courier companies that a shop can still open in aggregated delivery (聚合送). */
export const openable = (merchant: Merchant, shop: ShopDetail) =>
  providers.filter((provider) => isAggregated(provider) && !accountOf(merchant, shop.id, provider.tag))

/**
 * Opens a courier company for a shop in aggregated delivery. Orders then go to it through Quelvor's own
 * account, which all shops share, and no longer through an account of the merchant's own.
 */
export function openJuhe(merchant: Merchant, shop_id: number, tag: string) {
  const current = accountOf(merchant, shop_id, tag)
  if (current && isJuhe(current)) return current
  const { juhe, providers: accounts } = merchant.part(seedWallets)
  const opened = accounts.find((account) => account.tag === tag && isJuhe(account))
  return bindProvider(merchant, shop_id, tag, { id: opened?.id ?? nextAccountId(merchant), wallet: juhe })
}
