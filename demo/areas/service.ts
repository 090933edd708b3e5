import type { PayMethod } from '@/types/courier'
import type {
  JournalRecharge,
  ProductWallet,
  Settlement,
  SettlementDetail,
  WalletRecharge,
} from '@/types/wallet'
import { yuan } from '../deliveryRecords'
import { seedServices } from '../paidServices'
import { openPayPage, payable } from '../payment'
import { found, pageOf, refuse } from '../reply'
import { mayRecharge, maySeeBills, needRecharge } from '../rights'
import { CHARGES, seedWallets, type Recharge } from '../seed/logistics'
import { area, type Call } from '../service'
import { settingOf } from '../setting'
import { seconds, stamp } from '../time'
import { balanceOf, chargesOf, dayOf, fenOf, inPeriod, settlementsOf, sumOf } from '../wallets'

type Key = 'product' | 'juhe' | 'pps'

/** What the phone calls them when it fills one. */
const targets: Record<string, { key: Key; name: string }> = {
  quelvor: { key: 'product', name: '沃岚钱包' },
  juhe: { key: 'juhe', name: '聚合送钱包' },
  pps: { key: 'pps', name: '品牌送钱包' },
}

const payMethods: PayMethod[] = [
  { flag: 'wechat', title: '微信支付', icon: 'weixin', icon_color: '#04be02' },
  { flag: 'alipay', title: '支付宝', icon: 'alipay', icon_color: '#2daed6' },
  { flag: 'bank', title: '银行卡', icon: 'card', icon_color: '#e1a225' },
]

const walletOf = ({ merchant }: Call, key: Key) => merchant.part(seedWallets)[key]
const balance = (call: Call, key: Key) => yuan(balanceOf(call.merchant, walletOf(call, key)))

/** Who may not see the bills hears of none; those for brand delivery are for everybody. */
const chargesFor = (call: Call, key: Key) =>
  key === 'pps' || maySeeBills(call.account) ? chargesOf(call.merchant, walletOf(call, key)) : []
const rechargesFor = (call: Call, key: Key) =>
  (key === 'pps' || maySeeBills(call.account) ? walletOf(call, key).recharges : []).filter(
    inPeriod(call.fields),
  )

/** All days and kinds of a period; each names itself for its detail. */
const settlements = (call: Call, key: Key) =>
  settlementsOf(chargesFor(call, key).filter(inPeriod(call.fields))).map(
    ({ date, amount, ...settlement }): Settlement & { balance_date?: string } => ({
      ...settlement,
      // The product wallet's journal counts in fen.
      ...(key === 'product' ? { balance_date: date, amount } : { cdate: date, amount: yuan(amount) }),
    }),
  )

/** More than a screen holds, so that there is something to scroll. */
const DETAIL_PAGE = 20

/** The charges of one day and kind. */
function settlementDetail(call: Call, key: Key): SettlementDetail {
  const { date, type } = call.fields
  const charges = chargesFor(call, key).filter((charge) => dayOf(charge) === date && charge.type === type)
  const { data, total } = pageOf(charges, { page: call.fields.page }, DETAIL_PAGE)
  return {
    list: data.map(({ time, text, amount }) => [
      CHARGES[type!]!,
      type!,
      text,
      stamp(time),
      '1',
      yuan(amount),
    ]),
    total,
  }
}

const journalRecharge = ({ time, amount, platform, no, shown }: Recharge): JournalRecharge => ({
  ctime: stamp(time),
  amount: yuan(amount),
  trade_sn: no,
  title: '沃岚钱包充值',
  type: platform === '微信支付' ? 'wechat' : '',
  type_str: platform,
  ...shown,
})

const walletRecharge = ({ time, amount, platform, no }: Recharge): WalletRecharge => ({
  platform_fmt: platform,
  platform_pay_no: no,
  ctime_fmt: stamp(time),
  amount: yuan(amount),
})

/** The merchant's wallets at the service: what they hold, took and paid. */
export default area(({ main }, world) => {
  main.post('/service/vip/', (call): ProductWallet => {
    const { merchant, account, session } = call
    const setting = settingOf(session)
    const isSet = (...fields: string[]) => fields.some((field) => Number(setting[field]) > 0)
    const states: Record<string, boolean> = {
      remind: isSet('auto_reply_remind', 'auto_send_remind_sms'),
      vms: isSet('arrive_shop_overtime_auto_call') || Number(setting.delivery_except) === 2,
    }
    const canPay = mayRecharge(account) ? 1 : 0
    return {
      wallet: { balance: balance(call, 'product') },
      button: { show_refund: canPay, show_balance: maySeeBills(account) ? 1 : 0, show_recharge: canPay },
      service_list: merchant
        .part(seedServices)
        .map((service) => ({ open_status: states[service.flag] ? 1 : 0, ...service })),
    }
  })

  main.post('/service/getPayChannel/', () => payMethods)

  main.post('/service/recharge/', (call) => {
    needRecharge(call.account)
    const { type = '', amount, platform } = call.fields
    const { key, name } = found(targets[type], '钱包不存在')
    const page = { wallet: walletOf(call, key), payee: `${name}（${call.merchant.name}）` }
    // The amount for a delivery wallet is chosen on the page.
    if (key !== 'product') return { url: openPayPage(world, call, { ...page, platform: '微信支付' }) }
    const method = found(
      payMethods.find(({ flag }) => flag === platform),
      '请选择支付方式',
    )
    return { url: openPayPage(world, call, { ...page, amount: payable(amount), platform: method.title }) }
  })

  main.post('/service/refundWallet/', (call) => {
    needRecharge(call.account)
    const amount = fenOf(call.fields.amount)
    const wallet = walletOf(call, 'product')
    if (!amount) throw refuse('请输入退款金额')
    if (amount > balanceOf(call.merchant, wallet)) throw refuse('退款金额不能大于当前余额')
    wallet.charges.push({ time: seconds(), amount, type: 'refund', text: '原路退回 支付账户' })
    return {}
  })

  main.get('/service/list/', (call) => {
    const rows =
      call.fields.type === 'recharge'
        ? rechargesFor(call, 'product').map(journalRecharge)
        : settlements(call, 'product')
    return pageOf<JournalRecharge | Settlement>(rows, call.fields).data
  })
  main.get('/service/detail/', (call) => settlementDetail(call, 'product'))

  for (const key of ['juhe', 'pps'] as const) {
    main.get(`/service/${key}/`, (call) => {
      const canPay = mayRecharge(call.account) ? 1 : 0
      return { balance: balance(call, key), open_recharge: canPay, invoice_show: key === 'juhe' ? canPay : 0 }
    })
  }

  main.get('/service/settle/', (call) => pageOf(settlements(call, 'juhe'), call.fields).data)
  main.get('/service/settleRecharge/', (call) => {
    const recharges = rechargesFor(call, 'juhe')
    const { data } = pageOf(recharges.map(walletRecharge), call.fields)
    return { data, total: { amount: yuan(sumOf(recharges)) } }
  })
  main.get('/service/settleDetail/', (call) => settlementDetail(call, 'juhe'))

  main.get('/service/ppsSettle/', (call) => {
    const rows =
      call.fields.type === 'recharge'
        ? rechargesFor(call, 'pps').map(walletRecharge)
        : settlements(call, 'pps')
    return pageOf<WalletRecharge | Settlement>(rows, call.fields).data
  })
  main.get('/service/ppsSettleDetail/', (call) => settlementDetail(call, 'pps'))
})
