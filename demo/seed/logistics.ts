import type { Merchant } from '../world'

export interface ProviderSeed {
  tag: string
  name: string
  /** Fen, for the first three kilometres. */
  fee: number
}

/** The couriers that a merchant can call. */
export const providers: ProviderSeed[] = [
  { tag: 'dada', name: '达达秒送', fee: 780 },
  { tag: 'shunfeng', name: '顺丰同城', fee: 920 },
  { tag: 'bingex', name: '闪送', fee: 1600 },
  { tag: 'uupt', name: 'UU跑腿', fee: 890 },
  { tag: 'fengniao', name: '蜂鸟配送', fee: 830 },
  { tag: 'vmzb', name: '维墨跑腿', fee: 860 },
  { tag: 'caosong', name: '曹操送', fee: 950 },
  { tag: 'gdps', name: '高德配送', fee: 810 },
  { tag: 'ddks', name: '滴滴快送', fee: 840 },
  { tag: 'jdps', name: '京东配送', fee: 880 },
  { tag: 'vmbs', name: '维墨帮送', fee: 870 },
  { tag: 'huolala', name: '货拉拉', fee: 2600 },
]

/** Without a provider: the merchant's own people, or somebody whom they called themselves. */
export const ownDelivery: Record<string, string> = { rider: '自有骑手', oneself: '自配送', other: '其他配送' }

export const providerName = (tag: string) =>
  ownDelivery[tag] ?? providers.find((provider) => provider.tag === tag)?.name ?? tag

/** The accounts that pay for deliveries and services. Balances in fen. */
export const seedWallets = ({ shops }: Merchant) => ({
  product: { balance: 52_680 },
  juhe: { balance: 138_450 },
  pps: { balance: 26_000 },
  providers: shops.flatMap((shop, index) =>
    providers
      .filter(({ tag }, at) => tag !== 'vmbs' && (at + index) % 6 !== 3)
      .map(({ tag, name }, at) => ({
        id: shop.id * 100 + at,
        shop_id: shop.id,
        tag,
        name,
        balance: 8_000 + at * 3_150,
      })),
  ),
})
