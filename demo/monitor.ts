/*
 * Works out how far a merchant's online shops meet what sales platforms expect of their orders. A
 * call, a channel and an entry of `rules` go into `ordersOf`, which keeps the orders that count.
 * `showRates` turns these into percentages for today and the week, and `splitOrders` into a
 * pending and a done list. Nothing is stored here, so the figures are counted afresh from the
 * orders on every call.
 */
import dayjs from 'dayjs'
import type { MonitorChannel, MonitorKind, MonitorRate } from '@/types/monitor'
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import { sortOrders, visibleOrders } from './orderList'
import type { DemoOrder } from './orders'
import { found } from './reply'
import type { DemoShop } from './seed/channels'
import type { Call } from './service'
import { ownOnlineShops } from './shops'
import { seconds } from './time'

/** Something that a sales platform expects for every order, and how to tell whether it was done. */
interface Rule extends MonitorKind {
  rate_title: string
  /**
   * Decides whether the order counts at all; `isMet` matters only for orders that pass this.
   */
  isMeant: (order: DemoOrder) => boolean
  isMet: (order: DemoOrder) => boolean
  /** The target: so many percent of the orders. */
  least: number
  open: string
  met: string
}

export const DONE = 'DONE'
export const PENDING = 'PENDING'

export const rules: Rule[] = [
  {
    flag: 'callback',
    title: '配送回传',
    rate_title: '配送回传',
    isMeant: ({ is_picker, status }) => !is_picker && status !== 'created',
    isMet: ({ deliveries }) => deliveries.length > 0,
    least: 95,
    open: '待配送',
    met: '已配送',
  },
  {
    flag: 'meal',
    title: '出餐上报',
    rate_title: '出餐上报',
    // A meal can't be reported before its time, so it doesn't count until then.
    isMeant: ({ channel_tag, status, meal_countdown_time }) =>
      channel_tag !== 'applet' && status !== 'created' && meal_countdown_time <= seconds(),
    isMet: ({ meal_status }) => Number(meal_status) > 0,
    least: 80,
    open: '待上报',
    met: '已上报',
  },
  {
    flag: 'media',
    title: '商品返图',
    rate_title: '返图',
    isMeant: ({ wants_photos }) => wants_photos,
    isMet: ({ media_update_times }) => media_update_times > 0,
    least: 60,
    open: '待返图',
    met: '已返图',
  },
]
export const ruleOf = (flag?: string) =>
  found(
    rules.find((rule) => rule.flag === flag),
    '监控类型不存在',
  )

/** Whether staff can still do what the rule asks for. */
const isOpen = ({ status }: DemoOrder) => ['confirm', 'delivery', 'pickup', 'expect'].includes(status)

/**
 * An order that misses the rule counts only while `isOpen` holds. So a `done` order without photos
 * drops out of the media rate, while one with photos stays in it.
 */
function ordersOf({ merchant, account }: Call, channel: DemoShop, rule: Rule) {
  return [false, true]
    .flatMap((isSecond) => visibleOrders(merchant, account, isSecond, {}))
    .filter(
      (order) =>
        order.channel_id === channel.id &&
        !order.is_hand &&
        !['cancel', 'delete'].includes(order.status) &&
        rule.isMeant(order) &&
        (rule.isMet(order) || isOpen(order)),
    )
}

function rateOf(orders: DemoOrder[], rule: Rule, period: string): MonitorRate {
  const rate = Math.round((orders.filter(rule.isMet).length / orders.length) * 100)
  const rate_title = period + rule.rate_title
  // With no orders the division above gives NaN, so this must return before `rate` is used.
  // `isOnTarget` looks for status 0, so -1 doesn't spoil the overall result.
  if (!orders.length) return { status: -1, label: '', rate: '0%', rate_title }
  // The target is compared with the rounded rate: 18 of 19 orders are 94.7%, become 95 and meet a
  // `least` of 95, while 17 of 18 become 94 and miss it.
  const isMet = rate >= rule.least
  return { status: isMet ? 1 : 0, label: isMet ? '已达标' : '未达标', rate: `${rate}%`, rate_title }
}

export function showRates(call: Call, channel: DemoShop, rule: Rule): MonitorChannel {
  const orders = ordersOf(call, channel, rule)
  // Orders that aren't `done` count however old they are, so today's rate can include last week's.
  const since = (day: dayjs.Dayjs) =>
    orders.filter(({ ctime, status }) => ctime >= day.unix() || status !== 'done')
  const today = dayjs().startOf('day')
  return {
    id: channel.id,
    name: channel.name,
    source: CHANNEL_NAME_MAP[channel.tag] ?? '',
    ...rateOf(since(today), rule, '今日'),
    week: rateOf(since(today.subtract(6, 'day')), rule, '本周'),
  }
}

/** Whether all online shops meet all targets. */
export const isOnTarget = (call: Call) =>
  rules.every((rule) => ownOnlineShops(call).every((channel) => showRates(call, channel, rule).status !== 0))

/** Orders of a shop by whether staff still have to do something. */
export function splitOrders(call: Call, rule: Rule) {
  const channel = found(
    ownOnlineShops(call).find(({ id }) => String(id) === call.fields.channel_id),
    '店铺不存在',
  )
  const orders = sortOrders(ordersOf(call, channel, rule))
  const isDue = (order: DemoOrder) => !rule.isMet(order)
  return {
    channel,
    [PENDING]: orders.filter(isDue),
    [DONE]: orders.filter((order) => !isDue(order)),
  }
}
