import type { JournalRecharge } from '@/types/wallet'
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
  /** What for: see `CHARGES`. */
  type: string
  text: string
}

/** What a wallet is charged for, as journals name it. */
export const CHARGES: Record<string, string> = {
  delivery: '配送费',
  penalty: '取消违约金',
  sms: '短信通知',
  vms: '电话提醒',
  refund: '钱包退款',
  other: '其他扣款',
}

export interface Recharge {
  /** Unix seconds. */
  time: number
  /** Fen. */
  amount: number
  platform: string
  /** The payment's number on that platform. */
  no: string
  /** How the product wallet's journal tells of what was more than a recharge. */
  shown?: JournalRecharge
}

export interface Wallet {
  /** Names it in the deliveries that it pays. */
  key: string
  /** Who is paid when it is filled. */
  name: string
  recharges: Recharge[]
  /** But for deliveries, which know themselves what they cost. */
  charges: Charge[]
}

/** A shop's account with a provider. Shops that share one have its id and its wallet in common. */
export interface ProviderAccount extends ProviderSeed {
  id: number
  shop_id: number
  wallet: Wallet
}

const DAY = 24 * 3600

/** Today and the weeks before took so much, `times` a day. */
const pastCharges = (times: number, charge: (index: number) => Omit<Charge, 'time'>): Charge[] =>
  Array.from({ length: 24 * times }, (_, index) => {
    const day = Math.floor(index / times)
    // Minutes ago: nothing stands where a whole day ends just now.
    return { time: seconds() - day * DAY - (index % times) * 660 - 300, ...charge(index) }
  })

/** Paid so many days ago. */
const paid = (days: number, amount: number, platform = '微信支付', shown?: JournalRecharge): Recharge => {
  const time = seconds() - days * DAY
  return { time, amount, platform, no: platform && `4200${time}`, shown }
}

const notices = ['催单提醒', '取餐提醒', '预约提醒']
const tail = (index: number) => `尾号${String(1000 + ((index * 373) % 9000))}`

const productWallet = (merchant: string): Wallet => ({
  key: 'product',
  name: '沃岚钱包',
  recharges: [
    paid(1, 20_000),
    paid(4, 10_000, '支付宝'),
    paid(9, 9_000, '微信支付', {
      title: '短信通知包（1000条）',
      num: 3,
      type: 'purchase',
      type_str: '购买',
      platform_sn: '2024060118350012',
      merchant_name: `${merchant}（杭州）食品有限公司`,
    }),
    paid(16, 0, '', { title: '电话提醒体验包', type: 'purchase', type_str: '购买' }),
    paid(30, 21_000),
    paid(45, 5_000, '', { title: '新商户体验金' }),
  ],
  charges: [
    ...pastCharges(12, (index) => ({
      amount: 10,
      type: 'sms',
      text: `${notices[index % 3]!} ${tail(index)} 已送达`,
    })),
    ...pastCharges(2, (index) => ({ amount: 30, type: 'vms', text: `配送异常 ${tail(index)}` })),
  ],
})

/** What couriers have cost in the past weeks. */
const pastDeliveries = (name: string, fee: number) =>
  pastCharges(3, (index) => ({
    amount: fee + (index % 7) * 50,
    type: 'delivery',
    text: `${name} 顾客${tail(index)}`,
  }))

/** Of one account the whole chain pays. */
const SHARED = 'dada'
/** Its couriers are booked through the service. */
const AGGREGATED = 'vmzb'

/** The accounts that pay for deliveries and services. */
export const seedWallets = ({ name: merchant, shops }: Merchant) => {
  const juhe: Wallet = {
    key: 'juhe',
    name: '聚合送钱包',
    recharges: [paid(2, 100_000), paid(12, 50_000, '支付宝'), paid(33, 100_000)],
    charges: pastDeliveries('维墨跑腿', 780),
  }
  const pps: Wallet = {
    key: 'pps',
    name: '品牌送钱包',
    recharges: [paid(3, 50_000, '支付宝'), paid(26, 50_000)],
    charges: pastDeliveries('品牌配送', 620),
  }
  const empty = (key: string, name: string): Wallet => ({ key, name, recharges: [], charges: [] })
  const common: Record<string, Wallet> = { [SHARED]: empty(SHARED, '达达秒送'), [AGGREGATED]: juhe }
  return {
    product: productWallet(merchant),
    juhe,
    pps,
    providers: shops.flatMap((shop, index) =>
      providers
        .map((provider, at): ProviderAccount => {
          const { tag, name } = provider
          const id = (common[tag] ? shops[0]!.id : shop.id) * 100 + at
          return {
            ...provider,
            id,
            shop_id: shop.id,
            wallet: common[tag] ?? empty(`${tag}-${shop.id}`, name),
          }
        })
        .filter(({ tag }, at) => tag !== 'vmbs' && (at + index) % 6 !== 3),
    ),
  }
}
