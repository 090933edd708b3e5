import type { RechargeAccount } from '@/types/wallet'
import type { GridEntry } from '@/components/kit/grids'

/** What a provider says of its accounts, and how it lets them be filled. */
type Card = Omit<RechargeAccount, 'balance' | 'shops'>

const phone = '4008001234'
const usualRefund = {
  instruction: ['余额可在<b>配送平台</b>申请退款', '退款将在 <b>3 个工作日</b>内原路退回'],
  special: '退款由配送平台处理，沃岚不收取任何费用',
}
const byPhone = { ...usualRefund, button: { title: '联系客服', type: 'call' }, customer_phone: phone }
const byPage = (site: string) => ({
  ...usualRefund,
  button: { title: '去退款', type: 'url' },
  refund_url: `${site}/help/page/?id=56`,
})

/** The amounts of a provider that has a price list. Whoever types one pays that. */
export const priceList: GridEntry[] = [
  ...[100, 300, 500, 1000].map((value) => ({ name: `${value}元`, value, key: `price_${value}` })),
  { name: '', value: '', type: 'customer', input_placeholder: '其他金额', key: 'price_other' },
]

/** Of couriers who are booked through the service, whoever they are. */
export const aggregatedCard: Card = {
  mode: 2,
  link: '/wallet/juhe',
  link_text: '聚合送钱包',
  refund_tip: {
    instruction: ['聚合配送余额请联系沃岚客服退款'],
    button: { title: '联系客服' },
    customer_phone: phone,
  },
}

/** Of the merchant's own accounts, by tag. */
export const rechargeCards = (site: string): Record<string, Card> => ({
  dada: {
    recharge_mode: 'url_with_params',
    account_mobile: '138****0001',
    refund_tip: byPhone,
  },
  shunfeng: {
    account_name: 'qinghe_sf',
    refund_tip: byPage(site),
    recharge_price_list: {
      title: '顺丰同城',
      recharge_protocol_url: `${site}/agreement/recharge`,
      config: priceList,
    },
  },
  bingex: {
    recharge_mode: 'app',
    account_mobile: '138****0001',
    link: `${site}/help/page/?id=56`,
    link_text: '查看账单',
    refund_tip: { instruction: ['请在闪送商家版中申请退款'] },
  },
  uupt: {
    recharge_mode: 'url',
    account_mobile: '138****0001',
    level: '黄金会员',
    level_points: 1280,
    link: `${site}/help/topic/`,
    link_text: '会员权益',
    refund_tip: byPage(site),
  },
  fengniao: { recharge_mode: 'url', account_name: 'qinghe_fn', refund_tip: byPhone },
  caosong: { recharge_mode: 'url', account_mobile: '138****0002', refund_tip: byPhone },
  gdps: { recharge_mode: 'url_with_params', account_name: 'qinghe_gd', refund_tip: byPage(site) },
  // Is filled by transfer alone.
  ddks: { rechargeable: 0 },
  jdps: { recharge_mode: 'url', account_mobile: '138****0001', refund_tip: byPhone },
  huolala: { account_mobile: '138****0003', refund_tip: byPhone },
})

/** How the accounts of providers with an app of their own are filled. */
export const rechargeGuide = (name: string) => [
  {
    title: `打开${name}APP`,
    items: [{ label: '登录账号', content: '使用绑定沃岚的手机号登录' }, { content: '进入“我的”页面' }],
  },
  { title: '选择充值金额', items: [{ label: '建议', content: '保留三天以上的配送费' }] },
  { title: '返回沃岚查看余额', items: [{ label: '到账时间' }, { content: '通常一分钟以内' }] },
]
