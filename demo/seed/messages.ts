import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { AppMessage } from '@/types/app'
import type { DemoOrder } from '../orders'
import { accountsOf } from '../wallets'
import type { Merchant } from '../world'
import { providerName } from './logistics'

/** A message that stands above the order list until somebody handles it. */
export interface PendingMessage extends AppMessage {
  id: string
  /** For "dispatchConfirm": the courier company that would get the order. */
  logistic_tag?: string
}

/** The question whether to call a courier although the delivery fee has gone up. */
function askToDispatch(merchant: Merchant, order: DemoOrder, id: string): PendingMessage[] {
  const account = accountsOf(merchant, order.shop_id)[0]
  if (!account) return []
  return [
    {
      id: order.id.startsWith('e') ? `e${id}` : id,
      type: '1',
      title: '配送费上涨，是否继续发单',
      description: `${CHANNEL_NAME_MAP[order.channel_tag]}${order.sn}号订单附近骑手较少`,
      extras: [
        { label: '配送', value: providerName(account.tag) },
        { label: '顾客', value: order.real_name },
      ],
      event: 'dispatchConfirm',
      object_id: order.id,
      logistic_tag: account.tag,
    },
  ]
}

/** The messages of both order back ends. */
export function seedMessages(merchant: Merchant): PendingMessage[] {
  const { orders, shops } = merchant
  if (!shops.length) return []
  const waiting = (isEleme: boolean) =>
    orders.find(
      ({ id, status, is_group }) => status === 'confirm' && !is_group && id.startsWith('e') === isEleme,
    )
  const [main, eleme] = [waiting(false), waiting(true)]
  return [
    {
      id: '31',
      type: '1',
      title: '配送余额不足',
      description: '达达秒送余额低于 20 元，请及时充值',
      extras: [{ label: '门店', value: shops[0]!.title }],
      event: 'recharge',
    },
    ...(eleme ? askToDispatch(merchant, eleme, '32') : []),
    ...(main ? askToDispatch(merchant, main, '33') : []),
    {
      id: '34',
      type: '2',
      title: '门店已创建',
      description: '绑定线上店铺后即可接收订单',
      event: 'taskDone',
    },
    {
      id: '35',
      type: '2',
      title: '配送设置已更新',
      description: '平台调整了发单方式',
      event: 'updateSetting',
    },
  ]
}

/** The messages that still matter: a question about a dispatch ends once its order has moved on. */
export function pendingMessages(merchant: Merchant) {
  const messages = merchant.part(seedMessages)
  const waits = ({ event, object_id }: PendingMessage) =>
    event !== 'dispatchConfirm' ||
    merchant.orders.some(({ id, status }) => id === object_id && status === 'confirm')
  messages.splice(0, messages.length, ...messages.filter(waits))
  return messages
}
