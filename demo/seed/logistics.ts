import dayjs from 'dayjs'
import type { JournalRecharge } from '@/types/wallet'
import { seconds } from '../time'
import type { Merchant } from '../world'

export interface ProviderSeed {
  tag: string
  name: string
  /** Fen, for the first three kilometres. */
  fee: number
  /** The only way to bind this company, as the service calls it. Without it there are several. */
  auth_type?: string
  /** The user must read an agreement before the company is bound. */
  hasAgreement?: boolean
  /** Works in a few cities: when couriers are called, it is offered only where it has been bound. */
  isLocal?: boolean
  /** Works only with the merchant's own account, not with Quelvor's. */
  isOwnOnly?: boolean
}

/** The courier companies that a merchant can call. */
export const providers: ProviderSeed[] = [
  { tag: 'dada', name: '达达秒送', fee: 780 },
  { tag: 'shunfeng', name: '顺丰同城', fee: 920 },
  { tag: 'bingex', name: '闪送', fee: 1600 },
  { tag: 'uupt', name: 'UU跑腿', fee: 890, auth_type: 'INNER_SMS', hasAgreement: true },
  { tag: 'fengniao', name: '蜂鸟配送', fee: 830 },
  { tag: 'vmzb', name: '维墨跑腿', fee: 860 },
  { tag: 'caosong', name: '曹操送', fee: 950 },
  { tag: 'gdps', name: '高德配送', fee: 810 },
  { tag: 'ddks', name: '滴滴快送', fee: 840 },
  { tag: 'jdps', name: '京东配送', fee: 880 },
  { tag: 'vmbs', name: '维墨帮送', fee: 870, isOwnOnly: true },
  { tag: 'huolala', name: '货拉拉', fee: 2600 },
  { tag: 'wukong', name: '悟空快跑', fee: 700, auth_type: 'INPUT_AUTH', isLocal: true },
  { tag: 'kuaipao', name: '快跑者急送', fee: 720, auth_type: 'INNER_CUSTOM_AUTH', isLocal: true },
  { tag: 'keloop', name: '快跑者', fee: 690, auth_type: 'INNER_AUTH', isLocal: true },
  { tag: 'linqu', name: '邻趣', fee: 760, auth_type: 'INNER_SMS', isLocal: true },
  { tag: 'kuaidao', name: '快到', fee: 680, auth_type: 'INPUT_INFO', isLocal: true },
  { tag: 'haoji', name: '好急', fee: 740, auth_type: 'THIRD_AUTH', isLocal: true },
  { tag: 'fuwu', name: '蜂屋', fee: 710, auth_type: 'QUICK_OPEN', isLocal: true },
  { tag: 'paopao', name: '跑跑', fee: 730, auth_type: 'INNER_SERVICE', isLocal: true },
]

/** Whether Quelvor can book the company's couriers for the merchant (聚合送). */
export const isAggregated = ({ isLocal, isOwnOnly }: ProviderSeed) => !isLocal && !isOwnOnly

/** Ways to deliver without a courier company: own riders, or somebody whom staff have called themselves. */
export const ownDelivery: Record<string, string> = { rider: '自有骑手', oneself: '自配送', other: '其他配送' }

/** Brand delivery (品牌送): couriers that the chain has ordered for all shops, with a wallet of their own. */
export const brandDelivery = { tag: 'pps', name: '品牌配送', fee: 620 }

export const providerName = (tag: string) =>
  ownDelivery[tag] ?? [...providers, brandDelivery].find((provider) => provider.tag === tag)?.name ?? tag

/** Money that was taken from a wallet. */
export interface Charge {
  /** Unix seconds. */
  time: number
  /** Fen. */
  amount: number
  /** The type of charge, a key of `CHARGES`. */
  type: string
  text: string
}

/** The names that wallet journals use for each type of charge. */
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
  /** Set for a purchase or a gift: the fields that the product wallet's journal shows then. */
  shown?: JournalRecharge
}

export interface Wallet {
  /** Deliveries name the wallet that pays them by this key. */
  key: string
  /** The payee that the pay page shows. */
  name: string
  recharges: Recharge[]
  /** What was taken from the wallet, except for the fees of stored deliveries: each delivery holds its own. */
  charges: Charge[]
}

/** A shop's account with a courier company. Shops that share one have the same id and wallet. */
export interface ProviderAccount extends ProviderSeed {
  id: number
  shop_id: number
  wallet: Wallet
  /** The phone number or name with which the merchant signs in to the courier company. */
  login: string
  /** How many accounts the shop had with this company before this one. Each gives the binding a new id. */
  former?: number
  /** 0: switched off, so that no order goes to it. */
  status: number
}

/** Whether Quelvor's own account with the courier company pays (聚合送). */
export const isJuhe = ({ wallet }: ProviderAccount) => wallet.key === 'juhe'

const DAY = 24 * 3600

/** Charges of today and the weeks before, `times` a day. */
const pastCharges = (times: number, charge: (index: number) => Omit<Charge, 'time'>): Charge[] =>
  Array.from({ length: 24 * times }, (_, index) => {
    const day = Math.floor(index / times)
    // Some minutes earlier, because a charge exactly so many days ago would lie on the edge of a period that ends now.
    return { time: seconds() - day * DAY - (index % times) * 660 - 300, ...charge(index) }
  })

/** A recharge that was paid so many days ago. */
const paid = (days: number, amount: number, platform = '微信支付', shown?: JournalRecharge): Recharge => {
  const time = seconds() - days * DAY
  return { time, amount, platform, no: platform && `4200${time}`, shown }
}

const notices = ['催单提醒', '取餐提醒', '预约提醒']
const tail = (index: number) => `尾号${String(1000 + ((index * 373) % 9000))}`

export const emptyWallet = (key: string, name: string): Wallet => ({ key, name, recharges: [], charges: [] })

/** The company behind a merchant, as bills and invoices name it. */
export const companyName = (merchant: string) => `${merchant}（杭州）食品有限公司`

const productWallet = (merchant: string): Wallet => ({
  key: 'product',
  name: '沃岚钱包',
  recharges: [
    paid(1, 20_000),
    paid(4, 10_000, '支付宝'),
    paid(9, 9_000, '微信支付', {
      title: '短信通知包（1000条）',
      type: 'purchase',
      type_str: '购买',
      platform_sn: `${dayjs().subtract(9, 'day').format('YYYYMMDD')}18350012`,
      merchant_name: companyName(merchant),
    }),
    paid(30, 21_000),
    paid(45, 5_000, '', { title: '新商户体验金' }),
  ],
  charges: [
    ...pastCharges(12, (index) => ({
      amount: 10,
      type: 'sms',
      text: `${notices[index % 3]!} ${tail(index)} 已送达`,
    })),
    // The phone reminders have been off for ten days.
    ...pastCharges(2, (index) => ({ amount: 20, type: 'vms', text: `配送异常 ${tail(index)}` })).slice(20),
  ],
})

/** All shops of the merchant share one account with this company. */
const SHARED = 'dada'
/** Quelvor books this company's couriers (聚合送). */
export const AGGREGATED = 'vmzb'
/** The merchant's accounts with this company have a name, not a phone number. */
const NAMED = 'shunfeng'

/** The accounts that pay for deliveries and services. */
export const seedWallets = ({ name: merchant, shops }: Merchant) => {
  // A merchant who has just signed up gets some money to try the services with.
  if (!shops.length) {
    return {
      product: {
        ...emptyWallet('product', '沃岚钱包'),
        recharges: [paid(0, 5_000, '', { title: '新商户体验金' })],
      },
      juhe: emptyWallet('juhe', '聚合送钱包'),
      pps: emptyWallet('pps', '品牌送钱包'),
      providers: [] as ProviderAccount[],
    }
  }
  const juhe: Wallet = {
    ...emptyWallet('juhe', '聚合送钱包'),
    recharges: [paid(2, 100_000), paid(12, 50_000, '支付宝'), paid(33, 100_000)],
  }
  const pps: Wallet = {
    ...emptyWallet(brandDelivery.tag, '品牌送钱包'),
    recharges: [paid(3, 50_000, '支付宝'), paid(26, 50_000)],
  }
  const common: Record<string, Wallet> = { [SHARED]: emptyWallet(SHARED, '达达秒送'), [AGGREGATED]: juhe }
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
            status: 1,
            login: tag === NAMED ? `qinghe_${shop.id}` : (common[tag] ? shops[0]! : shop).mobile,
            wallet: common[tag] ?? emptyWallet(`${tag}-${shop.id}`, name),
          }
        })
        .filter((account, at) => isAggregated(account) && (at + index) % 6 !== 3),
    ),
  }
}
