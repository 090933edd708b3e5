import type { PayMethod } from '@/types/courier'
import type {
  JournalRecharge,
  ProductWallet,
  Settlement,
  SettlementDetail,
  WalletRecharge,
} from '@/types/wallet'
import { servicesOf } from '../paidServices'
import { openPayPage, payable } from '../payment'
import { found, pageOf, refuse } from '../reply'
import { mayRecharge, maySeeBills, needRecharge } from '../rights'
import { CHARGES, seedWallets, type Recharge } from '../seed/logistics'
import { area, type Call } from '../service'
import { seconds, stamp } from '../time'
import { balanceOf, chargesOf, dayOf, fenOf, inPeriod, settlementsOf, sumOf, yuan } from '../wallets'

type Key = 'product' | 'juhe' | 'pps'

/** The wallet that each `type` of a recharge call stands for. */
const keys: Record<string, Key> = { quelvor: 'product', juhe: 'juhe', pps: 'pps' }

const payMethods: PayMethod[] = [
  { flag: 'wechat', title: '微信支付', icon: 'weixin', icon_color: '#04be02' },
  { flag: 'alipay', title: '支付宝', icon: 'alipay', icon_color: '#2daed6' },
  { flag: 'bank', title: '银行卡', icon: 'card', icon_color: '#e1a225' },
]

const walletOf = ({ merchant }: Call, key: Key) => merchant.part(seedWallets)[key]
const balance = (call: Call, key: Key) => yuan(balanceOf(call.merchant, walletOf(call, key)))

/** Only staff with the right to see bills get them, but those of brand delivery (`pps`) are for everybody. */
const isOpen = ({ account }: Call, key: Key) => key === 'pps' || maySeeBills(account)
const chargesFor = (call: Call, key: Key) =>
  isOpen(call, key) ? chargesOf(call.merchant, walletOf(call, key)) : []
const rechargesFor = (call: Call, key: Key) =>
  isOpen(call, key) ? walletOf(call, key).recharges.filter(inPeriod(call.fields)) : []

/** What was taken from a wallet in a period, by day and kind: the client sends both back to ask for details. */
const settlements = (call: Call, key: Key) =>
  settlementsOf(chargesFor(call, key).filter(inPeriod(call.fields))).map(
    ({ date, amount, ...settlement }): Settlement & { balance_date?: string } => ({
      ...settlement,
      // Only the product wallet's journal has amounts in fen.
      ...(key === 'product' ? { balance_date: date, amount } : { cdate: date, amount: yuan(amount) }),
    }),
  )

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

/** What was taken from a wallet or, for the type "recharge", paid into it. */
const journal = (key: Key, show: (recharge: Recharge) => object) => (call: Call) => {
  const isRecharge = call.fields.type === 'recharge'
  const rows: object[] = isRecharge ? rechargesFor(call, key).map(show) : settlements(call, key)
  return pageOf(rows, call.fields).data
}

/** Rows on a page of details: more than a screen holds, so that there is something to scroll. */
const DETAIL_PAGE = 20

/** The charges of one day and kind. */
const detail =
  (key: Key) =>
  (call: Call): SettlementDetail => {
    const { date, type, page } = call.fields
    const charges = chargesFor(call, key).filter((charge) => dayOf(charge) === date && charge.type === type)
    const { data, total } = pageOf(charges, { page }, DETAIL_PAGE)
    const rows = data.map(({ time, text, amount }) => [text, stamp(time), '1', yuan(amount)])
    return { list: rows.map((row) => [CHARGES[type!]!, type!, ...row]), total }
  }

/** The merchant's wallets at Quelvor: their balances, and what was paid into and from them. */
export default area(({ main }, world) => {
  main.post('/service/vip/', (call): ProductWallet => {
    const canPay = mayRecharge(call.account) ? 1 : 0
    return {
      wallet: { balance: balance(call, 'product') },
      button: { show_refund: canPay, show_balance: maySeeBills(call.account) ? 1 : 0, show_recharge: canPay },
      service_list: servicesOf(call.session),
    }
  })

  main.post('/service/getPayChannel/', () => payMethods)

  main.post('/service/recharge/', (call) => {
    needRecharge(call.account)
    const { type = '', amount, platform } = call.fields
    const key = found(keys[type], '钱包不存在')
    const wallet = walletOf(call, key)
    // For a delivery wallet the user chooses the amount on the pay page.
    if (key !== 'product') return { url: openPayPage(world, call, wallet) }
    const method = payMethods.find(({ flag }) => flag === platform)
    const { title } = found(method, '请选择支付方式')
    return { url: openPayPage(world, call, wallet, { amount: payable(amount), platform: title }) }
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

  for (const key of ['juhe', 'pps'] as const) {
    main.get(`/service/${key}/`, (call) => {
      const canPay = mayRecharge(call.account) ? 1 : 0
      return { balance: balance(call, key), open_recharge: canPay, invoice_show: key === 'juhe' ? canPay : 0 }
    })
  }

  main.get('/service/list/', journal('product', journalRecharge))
  main.get('/service/settle/', journal('juhe', walletRecharge))
  main.get('/service/ppsSettle/', journal('pps', walletRecharge))
  main.get('/service/settleRecharge/', (call) => {
    const recharges = rechargesFor(call, 'juhe')
    const { data } = pageOf(recharges.map(walletRecharge), call.fields)
    return { data, total: { amount: yuan(sumOf(recharges)) } }
  })

  main.get('/service/detail/', detail('product'))
  main.get('/service/settleDetail/', detail('juhe'))
  main.get('/service/ppsSettleDetail/', detail('pps'))
})
