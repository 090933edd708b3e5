/*
 * Checks that the demo's reports agree with each other and with the orders behind them. The world
 * starts anew before each test, and sell puts a confirmed order into it. As the demo already has
 * orders of its own, most tests read a figure, change something through the order functions and
 * compare the difference. Other tests set the same costs side by side from two reports, or check
 * who may see statistics, how a scanned ticket is dispatched and when an order is warned of.
 */
import dayjs from 'dayjs'
import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import { API_ELEME, API_GOODS } from '@/config/settings'
import type { OrderDetail } from '@/types/orderDetail'
import type {
  ChannelStat,
  DeliveryStat,
  GoodsSalesSummary,
  ShopStat,
  SummaryFigure,
  SummaryKey,
} from '@/types/report'
import type { RiderReportRow } from '@/types/rider'
import type { SettlementDetail } from '@/types/wallet'
import { choose, logisticShops } from './autoDispatch'
import * as life from './orders'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { signIn, startDemo } from './testing'
import type { Merchant } from './world'

let merchant: Merchant
/**
 * Shared by all tests, so each new order continues the same sequence of draws.
 */
const random = createRandom('report')

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
})

const today = { type: 'runtime', shop_id: '', city: '', filter_time: '0', start_time: '', end_time: '' }
/**
 * Fields given by a test replace those of today, since they are spread last.
 */
const ask = async <T>(path: string, own = {}) => (await $api.call<T>(path, { ...today, ...own }, 'get')).data!
const summary = (own = {}) => ask<Record<SummaryKey, SummaryFigure>>('/analyze/summary/', own)
/**
 * Turns success into 1 and a refusal into its errno, so that both can be compared as numbers.
 */
const errnoOf = (call: Promise<unknown>) =>
  call.then(
    () => 1,
    ({ errno }) => errno as number,
  )

/**
 * The given fields come last and can override anything that was drawn.
 */
function sell(own: Partial<life.DemoOrder> = {}) {
  const order = newOrder(merchant, random, { is_picker: 0, is_subscribe: 0, ...own })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  return order
}

test('what is sold shows at once, until it is cancelled, and all blocks agree', async () => {
  const before = await summary()
  // 8851 fen can't be split evenly in three: each of the goods below gets 2950.33.
  const order = sell({ balance_price: 8851 })
  // Three equal goods: their shares of the price are no whole fen, but nothing may get lost.
  order.goods = Array.from({ length: 3 }, () => order.goods[0]!)
  const after = await summary()
  expect([after.order.value, after.balance.value]).toEqual([
    Number(before.order.value) + 1,
    Number(before.balance.value) + order.balance_price,
  ])
  const shops = await ask<ShopStat[]>('/analyze/shop/')
  const channels = await ask<ChannelStat[]>('/analyze/channel/')
  for (const rows of [shops, channels]) {
    expect(rows.reduce((sum, { total_amount }) => sum + total_amount, 0)).toBe(after.balance.value)
  }
  const { amount } = await ask<GoodsSalesSummary>('/report/goodsSummary/')
  // This holds only if the shares are added up first and rounded afterwards.
  expect(amount!.value).toBe(Number(after.balance.value) / 100)
  const [shop] = shops
  expect((await summary({ shop_id: shop!.id })).order.value).toBe(shop!.order_number)

  /** What 数据统计 and 商户对账 say of today. */
  const both = async () => {
    const { data } = await $api.call<Record<string, unknown>>(`${API_GOODS}/order/today/`)
    const { order: number, balance } = await summary()
    return [
      [number.value, (Number(balance.value) / 100).toFixed(2)],
      [data!.total_order, data!.total_price],
    ]
  }
  // It may still be refused.
  life.requestCancel(merchant, order, { reason: '不想要了' })
  // A request alone changes nothing, so the figures from before it are expected.
  const asked = [after.order.value, (Number(after.balance.value) / 100).toFixed(2)]
  expect(await both()).toEqual([asked, asked])
  life.agreeCancel(merchant, order)
  // Once it is agreed to, both pages must be back at the figures from before the sale.
  const agreed = [before.order.value, (Number(before.balance.value) / 100).toFixed(2)]
  expect(await both()).toEqual([agreed, agreed])
})

test('a day’s deliveries cost what the wallets and the riders’ report say', async () => {
  // A day in the past gains no deliveries while the test runs.
  const day = dayjs().subtract(2, 'day').format('YYYY-MM-DD')
  const days = { start_time: day, end_time: day }
  const { data } = await ask<{ data: DeliveryStat[] }>('/analyze/deliveryAndTotal/', {
    ...days,
    filter_time: '9999',
  })
  const costOf = (tag: string) => {
    const row = data.find(({ icon_name }) => icon_name === tag)
    // A company without deliveries that day has no row, which equals an empty statement.
    return row ? [row.delivery_number, row.delivery_amount] : [0, 0]
  }
  const taken = async (path: string) => {
    const { total, list } = await ask<SettlementDetail>(path, { date: day, type: 'delivery', page: 1 })
    // Column 5, counted from 0, holds yuan. The sum is turned into fen and rounded to remove
    // floating-point remainders.
    return [total, Math.round(list!.reduce((sum, line) => sum + Number(line[5]) * 100, 0))]
  }
  // At first, 维墨跑腿 is the only company that is paid from the first wallet.
  expect(costOf('vmzb')).toEqual(await taken('/service/settleDetail/'))
  expect(costOf('pps')).toEqual(await taken('/service/ppsSettleDetail/'))
  const riders = (await $api.call<RiderReportRow[]>('/rider/report/', days)).data!
  const total = (field: 'dispatch' | 'income') => riders.reduce((sum, row) => sum + Number(row[field]), 0)
  // The riders' report gives income in yuan, the statistics in fen.
  expect(costOf('rider')).toEqual([total('dispatch'), total('income') * 100])
})

test('orders by hand, also copies of others, bear no platform’s share', async () => {
  const commission = async () =>
    (await ask<ChannelStat[]>('/analyze/channel/'))
      .flatMap(({ list }) => list)
      .reduce((sum, { commission_amount }) => sum + commission_amount, 0)
  const detail = async (id: string) => (await $api.call<OrderDetail>('/order/detail/', { id }, 'get')).data!
  const { goods, id } = merchant.orders.find(({ is_hand }) => !is_hand)!
  const before = await commission()
  const fields = { id, goods: JSON.stringify(goods), phone: '13812345678', map_address: '文华苑' }
  const { data } = await $api.call<{ order_id: string }>('/order/copy/', fields)
  // Commission is what customers paid less what the shop receives, so a copy that kept the
  // platform's cut would raise it.
  expect(await commission()).toBe(before)

  const seeded = merchant.orders.findLast(({ is_hand }) => is_hand)!
  for (const each of [seeded.id, data!.order_id]) {
    const { total_price, fee, balance_price } = await detail(each)
    // Without a platform, what the customer pays and what the shop receives both equal the full
    // price.
    expect([fee!.user_fee, balance_price]).toEqual([total_price, total_price])
  }
})

test('who may not see statistics gets none', async () => {
  await signIn('dianyuan')
  // Any refusal will do; 1 would mean that the figures were sent.
  expect(await errnoOf(summary())).not.toBe(1)
})

test('a scanned ticket is dispatched once, by the providers that are set', async () => {
  const order = sell({ channel_tag: 'eleme' })
  // The ticket's code is the order's id with its first character replaced by 04.
  const scan = () =>
    errnoOf(
      $api.call(
        `${API_ELEME}/order/autoForApp/`,
        { code: `04${order.id.slice(1)}`, type: 1, scan: 0 },
        'get',
      ),
    )
  expect(await scan()).toBe(9006)
  // Must stand between the scans: the same ticket is refused with 9006 before a provider is set
  // and with 9011 once it has been dispatched.
  choose(merchant, 'is_default', [Number(logisticShops(merchant)[0]!.logistic[0]!.id)])
  expect(await scan()).toBe(1)
  expect(await scan()).toBe(9011)
  expect(order.deliveries).toHaveLength(1)
})

test('an order is warned of while staff can do something about it', async () => {
  const order = sell({ channel_tag: 'velmora' })
  const due = async (flag: string) => {
    const fields = { channel_id: order.channel_id, flag }
    const { data } = await $api.call<{ number: { number: number }[] }>('/monitor/channelDetail/', fields)
    return data!.number[0]!.number
  }
  // The new order is already among the calls but not among the meals, as its countdown is still
  // running.
  const [calls, meals] = [await due('callback'), await due('meal')]
  // The sales platform knows nothing of orders that are entered by hand.
  sell({ channel_tag: 'velmora', channel_id: order.channel_id, is_hand: 1 })
  expect(await due('callback')).toBe(calls)
  // A countdown of 0 makes the meal due at once.
  order.meal_countdown_time = 0
  expect(await due('meal')).toBe(meals + 1)
  life.reportMeal(merchant, order)
  life.dispatchOrder(merchant, order, { tag: 'oneself' })
  // Dispatching takes the order off the calls, and reporting the meal takes it off the meals.
  expect([await due('callback'), await due('meal')]).toEqual([calls - 1, meals])
})
