import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { AppMessage } from '@/types/app'
import { quote } from '../deliveryPrices'
import { ownOrders } from '../orderList'
import type { DemoOrder } from '../orders'
import type { Call } from '../service'
import { accountsOf, readBalances } from '../wallets'
import type { Merchant } from '../world'
import { providerName, seedWallets, type Wallet } from './logistics'

/** The event of the message about accounts that are nearly empty. */
const LACK = 'recharge'

/** A message that stands above the order list until somebody handles it. */
export interface PendingMessage extends AppMessage {
  id: string
  /** For "dispatchConfirm": the courier company that would get the order. */
  logistic_tag?: string
}

/** The question whether to call a courier although the delivery fee has gone up. */
function askToDispatch(merchant: Merchant, order: DemoOrder, id: string): PendingMessage[] {
  const account = accountsOf(merchant, order.shop_id)[0]
  const amount = account && quote(merchant, order, { logisticTag: account.tag }).amount
  if (!amount) return []
  return [
    {
      id: order.id.startsWith('e') ? `e${id}` : id,
      type: '1',
      title: '配送费上涨，是否继续发单',
      description: `${CHANNEL_NAME_MAP[order.channel_tag]}${order.sn}号订单附近骑手较少`,
      extras: [
        { label: '配送', value: providerName(account.tag) },
        { label: '配送费', value: `${amount} 元，上涨 1.5 元` },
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
    ...lowBalances(merchant, true),
    ...(eleme ? askToDispatch(merchant, eleme, '32') : []),
    ...(main ? askToDispatch(merchant, main, '33') : []),
    {
      id: '34',
      type: '2',
      title: '微店已开通',
      description: '绑定微店的店铺后即可接收订单',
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

/** Below so many fen an account can pay for hardly another delivery. */
const LOW = 2000

/** The wallets about which the merchant has been told that they are nearly empty, with their number of recharges then. */
const seedTold = () => new Map<Wallet, number>()

/** The message about accounts that are nearly empty. Who has dismissed it gets it again when another one runs low. */
function lowBalances(merchant: Merchant, isShown: boolean): PendingMessage[] {
  const { providers } = merchant.part(seedWallets)
  const isWarned = Number(merchant.setting.balance_lack_delivery) > 0
  const wallets = new Set(isWarned ? providers.map(({ wallet }) => wallet) : [])
  const balanceOf = readBalances(merchant)
  const low = new Set([...wallets].filter((wallet) => balanceOf(wallet) < LOW))
  const told = merchant.part(seedTold)
  if (!isWarned) told.clear()
  // Only after a recharge is it news again: the fee of a courier who was called off comes back, too.
  const isNews = [...low].some((wallet) => told.get(wallet) !== wallet.recharges.length)
  for (const wallet of low) told.set(wallet, wallet.recharges.length)
  if (!low.size || !(isShown || isNews)) return []

  const names = new Set([...low].map(({ name }) => name))
  const users = providers.filter(({ wallet }) => low.has(wallet))
  const shops = merchant.shops.filter(({ id }) => users.some(({ shop_id }) => shop_id === id))
  return [
    {
      id: '31',
      type: '1',
      title: '配送余额不足',
      description: `${[...names].join('、')}余额低于 ${LOW / 100} 元，请及时充值`,
      extras: [{ label: '门店', value: shops.map(({ title }) => title).join('、') }],
      event: LACK,
    },
  ]
}

/** A question about a dispatch matters until its order has moved on. */
const isOpen = ({ orders }: Merchant, { event, object_id }: PendingMessage) =>
  event !== 'dispatchConfirm' || orders.some(({ id, status }) => id === object_id && status === 'confirm')

/** The messages that still matter. Whenever they have changed, the phones load them again. */
export function pendingMessages(merchant: Merchant) {
  const messages = merchant.part(seedMessages)
  const former = JSON.stringify(messages)
  const isShown = messages.some(({ event }) => event === LACK)
  const others = messages.filter((each) => each.event !== LACK && isOpen(merchant, each))
  messages.splice(0, messages.length, ...lowBalances(merchant, isShown), ...others)
  if (JSON.stringify(messages) !== former) merchant.push({ type: 'message' })
  return messages
}

/** Tests whether a message is for a staff member: questions about an order are for those who work for its shop. */
export function isFor(call: Pick<Call, 'merchant' | 'account'>) {
  const own = ownOrders(call).map(({ id }) => id)
  return ({ event, object_id }: PendingMessage) =>
    event !== 'dispatchConfirm' || own.includes(String(object_id))
}
