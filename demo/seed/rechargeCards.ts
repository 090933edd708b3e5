import type { RechargeAccount } from '@/types/wallet'
import type { GridEntry } from '@/components/kit/grids'
import { isJuhe, type ProviderAccount } from './logistics'

const phone = '4008001234'
const refund = {
  instruction: ['余额可在<b>配送平台</b>申请退款', '退款将在 <b>3 个工作日</b>内原路退回'],
  special: '退款由配送平台处理，沃岚不收取任何费用',
}

/** Amounts of a courier company with a price list. The last one is typed by the user. */
export const priceList: GridEntry[] = [
  ...[100, 300, 500, 1000].map((value) => ({ name: `${value}元`, value, key: `price_${value}` })),
  { name: '', value: '', type: 'customer', input_placeholder: '其他金额', key: 'price_other' },
]

const usual: RechargeAccount = {
  recharge_mode: 'url',
  refund_tip: { ...refund, button: { title: '联系客服', type: 'call' }, customer_phone: phone },
}

/** For all accounts with courier companies that Quelvor books itself. */
const aggregated: RechargeAccount = {
  account_name: '沃岚聚合送',
  mode: 2,
  link: '/wallet/juhe',
  link_text: '聚合送钱包',
  refund_tip: {
    instruction: ['聚合配送余额请联系沃岚客服退款'],
    button: { title: '联系客服' },
    customer_phone: phone,
  },
}

/** What differs from `usual`, by courier company. */
const special = (site: string): Record<string, RechargeAccount> => ({
  dada: { recharge_mode: 'url_with_params' },
  shunfeng: {
    refund_tip: {
      ...refund,
      button: { title: '去退款', type: 'url' },
      refund_url: `${site}/help/page/?id=company`,
    },
    recharge_price_list: {
      title: '顺丰同城',
      recharge_protocol_url: `${site}/agreement/recharge`,
      config: priceList,
    },
  },
  bingex: {
    recharge_mode: 'app',
    link: `${site}/help/page/?id=company`,
    link_text: '查看账单',
    refund_tip: { instruction: ['请在闪送商家版中申请退款'] },
  },
  uupt: { level: '黄金会员', level_points: 1280, link: `${site}/help/topic/`, link_text: '会员权益' },
  // This account can only be filled by transfer.
  ddks: { rechargeable: 0 },
})

/** With what the merchant signs in to the courier company. The middle of a phone number is hidden. */
const loginOf = ({ login }: ProviderAccount): RechargeAccount =>
  /^1\d{10}$/.test(login)
    ? { account_mobile: login.replace(/^(\d{3})\d{4}/, '$1****') }
    : { account_name: login }

/** What a courier company tells about an account, and how the account is recharged. */
export const rechargeCard = (account: ProviderAccount, origin: string): RechargeAccount =>
  isJuhe(account)
    ? aggregated
    : { ...usual, ...loginOf(account), ...special(`${origin}/demo/site`)[account.tag] }

/** How an account is recharged in the courier company's own app. */
export const rechargeGuide = (name: string) => [
  {
    title: `打开${name}APP`,
    items: [{ label: '登录账号', content: '使用绑定沃岚的手机号登录' }, { content: '进入“我的”页面' }],
  },
  { title: '选择充值金额', items: [{ label: '建议', content: '保留三天以上的配送费' }] },
  { title: '返回沃岚查看余额', items: [{ label: '到账时间' }, { content: '通常一分钟以内' }] },
]
