import { WALLET_SERVICE_TYPE_MAP, type WalletServiceInfo } from '@/lib/const/wallet'
import type { SettingConfig } from '@/types/setting'
import type { WalletService } from '@/types/wallet'
import { refuse } from './reply'
import { seedWallets } from './seed/logistics'
import { settingOf } from './setting'
import { seconds } from './time'
import { balanceOf, yuan } from './wallets'
import type { Merchant, Session } from './world'

/** Fen that a short message and a phone call cost. */
const SMS_PRICE = 10
const CALL_PRICE = 20

/** Services that are paid per use from the product wallet. The client may not know all of them. */
export const seedServices = (): WalletService[] => [
  {
    flag: 'sms',
    name: '短信通知服务',
    description: '发单、催单和取餐时，自动短信通知顾客',
    amount: yuan(SMS_PRICE),
    unit: '元/条',
    icon: 'message',
    open_status: 1,
  },
  {
    flag: 'remind',
    name: '催单服务',
    description: '顾客催单后自动回复，并提醒骑手',
    amount: yuan(SMS_PRICE),
    unit: '元/次',
    icon: 'custom-reply-o',
  },
  {
    flag: 'vms',
    name: '电话提醒服务',
    description: '订单配送出现严重异常时，电话提醒商家及时处理',
    amount: yuan(CALL_PRICE),
    unit: '元/次',
    icon: 'phone',
  },
  {
    flag: 'express',
    name: '快递助手',
    description: '快递物流信息回传饿了么零售',
    amount: '0.05',
    unit: '元/单',
    icon: 'order-delivery-track',
    open_status: 0,
  },
  {
    flag: 'express_delivery',
    name: '发快递',
    description: '查看物流信息，打印快递面单',
    amount: '0.20',
    unit: '元/单',
    icon: 'print-label-o',
    open_status: 1,
  },
  {
    flag: 'album',
    name: '商品图片美化',
    description: '自动调整商品照片的亮度和背景，适合新品上架',
    amount: '1.00',
    unit: '元/张',
    icon: 'picture',
    open_status: 0,
  },
]

/** Whether any setting uses this service. Fields with "auto_" are switches; in the others 2 stands for a phone call. */
function isUsed(flag: string, setting: SettingConfig) {
  const { function: rows = [] } = WALLET_SERVICE_TYPE_MAP.get(flag) as WalletServiceInfo
  return rows.some(({ field }) => Number(setting[field]) === (field.includes('auto_') ? 1 : 2))
}

/** Reminders have no switch of their own: they are on while any setting uses them. */
export const servicesOf = (session: Session) =>
  session.merchant.part(seedServices).map((service) => ({
    ...service,
    open_status: service.open_status ?? (isUsed(service.flag, settingOf(session)) ? 1 : 0),
  }))

const hasNotices = (merchant: Merchant) =>
  merchant.part(seedServices).some(({ flag, open_status }) => flag === 'sms' && open_status === 1)

/** Customers get a paid message when a courier company is called. Refuses if the money isn't enough. */
export function needNotices(merchant: Merchant, count = 1) {
  const balance = balanceOf(merchant, merchant.part(seedWallets).product)
  if (!hasNotices(merchant) || balance >= SMS_PRICE * count) return
  throw refuse(`沃岚钱包余额 ${yuan(balance)} 元，不足以支付发单短信，请充值后再发单`, 8101)
}

function charge(merchant: Merchant, type: string, amount: number, text: string) {
  merchant.part(seedWallets).product.charges.push({ time: seconds(), amount, type, text })
}

export function sendNotice(merchant: Merchant, text: string) {
  if (hasNotices(merchant)) charge(merchant, 'sms', SMS_PRICE, text)
}

/** Sends a message to a courier, or calls the merchant, if the product wallet can pay for it. */
export function sendReminder(merchant: Merchant, type: 'sms' | 'vms', text: string) {
  const price = type === 'sms' ? SMS_PRICE : CALL_PRICE
  if (balanceOf(merchant, merchant.part(seedWallets).product) >= price) charge(merchant, type, price, text)
}
