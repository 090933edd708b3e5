import { seconds } from '../time'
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

/** Money that was taken. */
export interface Charge {
  /** Unix seconds. */
  time: number
  /** Fen. */
  amount: number
  /** What for: "delivery", "sms" ... */
  type: string
  text: string
}

export interface Recharge {
  /** Unix seconds. */
  time: number
  /** Fen. */
  amount: number
  platform: string
  /** The payment's number on that platform. */
  no: string
}

export interface Wallet {
  /** Names it in the deliveries that it pays. */
  key: string
  recharges: Recharge[]
  /** But for deliveries, which know themselves what they cost. */
  charges: Charge[]
}

const DAY = 24 * 3600

/** The wallet of somebody who has used it for weeks: `daily` fen are taken each day, at most as old as two months. */
function usedWallet(key: string, paid: number, type: string, text: string, daily: number): Wallet {
  const now = seconds()
  const days = Array.from({ length: 24 }, (_, index) => index + 3)
  return {
    key,
    recharges: [1, 2].map((half) => ({
      time: now - half * 14 * DAY,
      amount: paid / 2,
      platform: half > 1 ? '支付宝' : '微信支付',
      no: `4200${now - half * 14 * DAY}`,
    })),
    charges: daily
      ? days.map((day) => ({ time: now - day * DAY, amount: daily + day * 10, type, text }))
      : [],
  }
}

/** The accounts that pay for deliveries and services. */
export const seedWallets = ({ shops }: Merchant) => {
  const juhe = usedWallet('juhe', 200_000, 'delivery', '达达秒送 上月配送费', 2_000)
  return {
    product: usedWallet('product', 60_000, 'sms', '短信通知 催单提醒', 120),
    juhe,
    pps: usedWallet('pps', 40_000, 'delivery', '品牌配送 上月配送费', 300),
    providers: shops.flatMap((shop, index) =>
      providers
        .filter(({ tag }, at) => tag !== 'vmbs' && (at + index) % 6 !== 3)
        .map(({ tag, name }, at) => ({
          id: shop.id * 100 + at,
          shop_id: shop.id,
          tag,
          name,
          // Couriers of this one are booked through the service.
          wallet: tag === 'vmzb' ? juhe : usedWallet(`${tag}-${shop.id}`, startOf(tag, at), '', '', 0),
        })),
    ),
  }
}

const startOf = (tag: string, at: number) => (tag === 'jdps' ? 320 : 8_000 + at * 3_150)
