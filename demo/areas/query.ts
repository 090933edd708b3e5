/*
 * Finds orders by type, label, channel, courier and period, and sums up what it finds. The tables
 * of types, labels and dates serve twice: they give the client its choices and the search its
 * rules. `findOrders` searches one back end, which is enough for a list, while the analysis and
 * the product sums take both through `findAll`. Nothing here changes an order.
 */
import dayjs, { type Dayjs } from 'dayjs'
import type { CancelShare, FilterMap, OrderAnalysis } from '@/types/orderQuery'
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import { showOrder, sortOrders, visibleOrders } from '../orderList'
import { currentDelivery, isOwnDelivery, type DemoOrder } from '../orders'
import { pageOf } from '../reply'
import { ownDelivery, providers } from '../seed/logistics'
import { area, type Call, type Fields } from '../service'
import { chargeOf, sumOf } from '../wallets'
import type { Merchant } from '../world'

type Rule = (order: DemoOrder) => boolean

const isDone: Rule = ({ status }) => status === 'done'
const isCancelled: Rule = ({ status }) => status === 'cancel'
const isSent: Rule = ({ deliveries }) => deliveries.length > 0
/**
 * Done without any delivery, although the customer didn't pick it up.
 */
const isIgnored: Rule = (order) => isDone(order) && !isSent(order) && order.is_picker <= 0
const isPrinted: Rule = ({ print_num }) => print_num > 0
const isSubscribe: Rule = ({ is_subscribe }) => is_subscribe > 0

/**
 * The keys are the values that the client sends back as `filter_type`, and the entries appear
 * there in this order.
 */
const types: Record<string, [name: string, rule: Rule]> = {
  all: ['全部订单', ({ status }) => status !== 'delete'],
  timely: ['及时单', (order) => !isSubscribe(order) && order.status !== 'delete'],
  subscribe: ['预约单', (order) => isSubscribe(order) && order.status !== 'delete'],
  history: ['已发配送', isSent],
  no_delivery: ['未发配送', (order) => !isSent(order) && order.status !== 'delete'],
  done: ['已完成', isDone],
  cancel: ['取消/退款', isCancelled],
  delete: ['已删除', ({ status }) => status === 'delete'],
}

const labels: Record<string, [name: string, rule: Rule]> = {
  all: ['全部标签', () => true],
  printed: ['已打印', isPrinted],
  not_print: ['未打印', (order) => !isPrinted(order)],
  remark: ['有备注', ({ user_remark }) => !!user_remark],
  picker: ['到店自提', ({ is_picker }) => is_picker > 0],
  hand: ['手工订单', ({ is_hand }) => is_hand > 0],
}

const dates: Record<string, [name: string, field: 'ctime' | 'delivery_time' | 'delivery_ctime']> = {
  order_date: ['下单时间', 'ctime'],
  delivery_date: ['送达时间', 'delivery_time'],
  dispatch_date: ['发单时间', 'delivery_ctime'],
}

const choices = (rows: Record<string, [name: string, ...rest: unknown[]]>) =>
  Object.entries(rows).map(([value, [name]]) => ({ name, value }))

/**
 * Several channels can share a tag, so the set keeps each tag from being offered twice.
 */
const filterMap = ({ channels }: Merchant): FilterMap => ({
  filter_type: { label: '订单类型', items: choices(types) },
  filter_label: { label: '订单标签', items: choices(labels) },
  filter_channel: {
    label: '销售渠道',
    items: [
      { name: '全部渠道', value: 'all' },
      ...[...new Set(channels.map(({ tag }) => tag))].map((tag) => ({
        name: CHANNEL_NAME_MAP[tag]!,
        value: tag,
      })),
    ],
  },
  date_type: {
    label: '时间类型',
    items: choices(dates).map(({ name, value }) => ({ name: `按${name}`, desc: name, value })),
  },
  filter_logistic: {
    label: '配送渠道',
    items: [
      { name: '全部配送', value: 'all' },
      ...providers.map(({ tag, name }) => ({ name, value: tag })),
      ...Object.entries(ownDelivery).map(([value, name]) => ({ name, value })),
    ],
  },
})

/** The period of a query: its first second, and the first second after it. */
function periodOf({ filter_type, filter_time = '0', start_date, end_date }: Fields): [Dayjs, Dayjs] {
  const now = dayjs()
  const day = now.startOf('day')
  // The end is not part of the period: one day from 5 March runs from 5 March 00:00 up to, but
  // without, 6 March 00:00.
  const from = (start: Dayjs, unit: 'day' | 'month', count = 1): [Dayjs, Dayjs] => [
    start,
    start.add(count, unit),
  ]
  if (filter_type === 'subscribe') {
    // Booked orders are looked for ahead: 0 is today and 1 tomorrow. Here 60 means the coming
    // hour, whereas for other types it means last month.
    return filter_time === '60' ? [now, now.add(1, 'hour')] : from(day.add(Number(filter_time), 'day'), 'day')
  }
  const month = day.startOf('month')
  switch (filter_time) {
    case '1':
      return from(day.subtract(1, 'day'), 'day')
    case '7':
      // Weeks start on Monday. `day()` is 0 on Sunday, which goes back (0 + 6) % 7 = 6 days;
      // Wednesday is 3 and goes back 2.
      return from(day.subtract((day.day() + 6) % 7, 'day'), 'day', 7)
    case '30':
      return from(month, 'month')
    case '60':
      return from(month.subtract(1, 'month'), 'month')
    case '9999':
      // A day is added so that the end date itself counts: 1 to 3 March ends at 4 March 00:00.
      return [dayjs(start_date), dayjs(end_date).add(1, 'day')]
    default:
      return from(day, 'day')
  }
}

/** The orders of one back end that a query finds. */
function findOrders({ merchant, account, fields }: Call, isSecond: boolean) {
  const {
    filter_type = 'all',
    filter_label = 'all',
    filter_channel,
    filter_logistic,
    date_type = '',
  } = fields
  const [from, to] = periodOf(fields)
  // Booked orders always go by delivery time, whatever `date_type` says. An unknown date type
  // falls back to the time of ordering.
  const date = filter_type === 'subscribe' ? 'delivery_time' : (dates[date_type]?.[1] ?? 'ctime')
  const source = filter_channel === 'all' ? '' : filter_channel
  const hasLogistic = filter_logistic && filter_logistic !== 'all'
  // An unknown type or label has no rule and so finds nothing, rather than everything. For the
  // courier, one matching delivery is enough, even if it isn't the current one.
  const found = visibleOrders(merchant, account, isSecond, {
    source,
    city: fields.city,
    shop_id: fields.shop_id,
  }).filter(
    (order) =>
      order[date] >= from.unix() &&
      order[date] < to.unix() &&
      types[filter_type]?.[1](order) &&
      labels[filter_label]?.[1](order) &&
      (!hasLogistic || order.deliveries.some(({ logistic_tag }) => logistic_tag === filter_logistic)),
  )
  return sortOrders(found, fields.sort)
}

/**
 * The two back ends follow each other, each sorted by itself, so the whole is fit for sums but not
 * in one order.
 */
const findAll = (call: Call) => [false, true].flatMap((isSecond) => findOrders(call, isSecond))

const income = (orders: DemoOrder[]) => ({
  count: orders.length,
  sum: orders.reduce((sum, order) => sum + order.balance_price, 0),
})
/**
 * Counts orders but adds up the charges of all their deliveries: one order sent twice counts as 1
 * with two charges.
 */
const expense = (orders: DemoOrder[]) => ({
  count: orders.length,
  sum: sumOf(orders.flatMap(({ deliveries }) => deliveries.map(chargeOf))),
})

const colours = ['#fd4801', '#ff7326', '#e1a225', '#2daed6', '#a6a9b9']

function cancelReasons(orders: DemoOrder[]): CancelShare[] {
  const counts = new Map<string, number>()
  for (const { cancel } of orders) {
    const reason = cancel.reason || '其他'
    counts.set(reason, (counts.get(reason) ?? 0) + 1)
  }
  // Shares are taken of all the orders given, before the cut to ten, and rounded one by one, so
  // they needn't add up to 100: three reasons with one order each show 33, 33 and 33. The sixth
  // reason gets the first colour again, as 5 % 5 is 0. Without orders the list is empty and
  // nothing is divided.
  return [...counts]
    .sort(([, a], [, b]) => b - a)
    .slice(0, 10)
    .map(([title, count], at) => ({
      title,
      count,
      ratio: Math.round((count / orders.length) * 100),
      color: colours[at % colours.length]!,
    }))
}

/**
 * The groups overlap, so their counts don't add up to the total: a cancelled order that was never
 * printed is in both `cancel` and `not_print`. For cancelled orders the reasons take the place of
 * the groups.
 */
function analyse(orders: DemoOrder[], filter_type = 'all'): OrderAnalysis {
  const total = income(orders)
  if (filter_type === 'cancel') return { filter_type, total, cancel_reason: cancelReasons(orders) }
  const which = (rule: Rule) => orders.filter(rule)
  const isOpen: Rule = ({ status }) => !['done', 'cancel', 'delete'].includes(status)
  return {
    filter_type,
    total,
    done: income(which(isDone)),
    doing: income(which(isOpen)),
    cancel: income(which(isCancelled)),
    delivery: expense(which((order) => isSent(order) && !isOwnDelivery(currentDelivery(order)))),
    ignore: expense(which(isIgnored)),
    no_delivery: income(which((order) => !isSent(order))),
    printed: income(which(isPrinted)),
    not_print: income(which((order) => !isPrinted(order))),
    timely: income(which((order) => !isSubscribe(order))),
    subscribe: income(which(isSubscribe)),
  }
}

/** Order queries over any period, and the sums of what they find. */
export default area(({ main, eleme }) => {
  main.post('/query/config/', ({ merchant }) => ({ filters: filterMap(merchant) }))

  // Serves both routes, and the root of the call decides which back end is searched. Only the
  // orders of the asked page are prepared for showing.
  const list = (call: Call) =>
    pageOf(findOrders(call, call.root === 'eleme'), call.fields).data.map((order) =>
      showOrder(call.merchant, order),
    )
  main.get('/query/list/', list)
  eleme.get('/query/index/', list)

  main.get('/query/analysis/', (call) => ({ analysis: analyse(findAll(call), call.fields.filter_type) }))

  main.get('/query/product/', (call) => {
    const sums = new Map<string, number>()
    // Goods are added up by name alone, so the same name from two shops gives one row. Number()
    // makes "2" and "3" add up to 5 instead of joining.
    for (const { goods_name, number } of findAll(call).flatMap(({ goods }) => goods)) {
      sums.set(goods_name, (sums.get(goods_name) ?? 0) + Number(number))
    }
    return [...sums].sort(([, a], [, b]) => b - a).map(([goods_name, sum]) => ({ goods_name, sum }))
  })
})
