/*
 * Works out a merchant's statistics from the orders themselves: totals, charts, rankings, goods
 * sales and weekly delivery speed. A call's fields are turned into a period, ordersBetween
 * collects the orders in it that the caller may see, and valid drops those that were cancelled.
 * The reports then group these orders and add them up with a few shared helpers. No result is kept
 * between calls, so reports asked for with the same fields rest on the same orders. Sums stay in
 * fen until a report turns them into yuan for display.
 */
import dayjs, { type Dayjs } from 'dayjs'
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type * as Report from '@/types/report'
import { visibleOrders } from './orderList'
import { ARRIVED, currentDelivery, everyOrder, isOwnDelivery, type DemoOrder } from './orders'
import type { Call, Fields } from './service'
import { onlineName } from './shops'
import { chargeOf, sumOf } from './wallets'

/**
 * The reports need no more of a call than this, so some pass on a copy with empty fields to leave
 * out the caller's shop, city and days.
 */
type Caller = Pick<Call, 'merchant' | 'account' | 'fields'>

const DAY = 'YYYY-MM-DD'

/** The period that a report covers. If it includes today, it ends now, except when staff choose the days. */
function periodOf({ filter_time = '0', start_time, end_time }: Fields): [from: Dayjs, to: Dayjs] {
  const today = dayjs().startOf('day')
  // Ends at 23:59:59, because both ends of a period count.
  if (filter_time === '1') return [today.subtract(1, 'day'), today.subtract(1, 'second')]
  // Today and the six days before it.
  if (filter_time === '7') return [today.subtract(6, 'day'), dayjs()]
  // Runs from the first of the current month, not over the last 30 days.
  if (filter_time === '30') return [today.startOf('month'), dayjs()]
  if (filter_time === '9999') return [dayjs(start_time), dayjs(end_time).endOf('day')]
  // An unknown filter is treated as today.
  return [today, dayjs()]
}

/** Orders of both back ends that were placed in a period and that the caller may see. */
function ordersBetween({ merchant, account, fields }: Caller, from: Dayjs, to: Dayjs) {
  const { shop_id, city } = fields
  // The flag picks the back end. Deleted orders are dropped here, so they appear neither as sold
  // nor as cancelled. Times are compared in whole seconds with both ends included.
  return [false, true]
    .flatMap((isSecond) => visibleOrders(merchant, account, isSecond, { shop_id, city }))
    .filter(({ ctime, status }) => status !== 'delete' && ctime >= from.unix() && ctime <= to.unix())
}

/**
 * The status alone isn't enough: an order whose cancellation was merely asked for can still go
 * ahead, and counts as sold.
 */
const isCancelled = ({ status, cancel }: DemoOrder) => status === 'cancel' && cancel.status === 1
const valid = (orders: DemoOrder[]) => orders.filter((order) => !isCancelled(order))
const soldIn = (call: Caller) => valid(ordersBetween(call, ...periodOf(call.fields)))

/** Fen that customers paid for the goods. */
const turnoverOf = ({ goods }: DemoOrder) =>
  goods.reduce((sum, { goods_price = 0, number }) => sum + goods_price * Number(number), 0)
const total = (orders: DemoOrder[], amount: (order: DemoOrder) => number) =>
  orders.reduce((sum, order) => sum + amount(order), 0)
const balance = ({ balance_price }: DemoOrder) => balance_price
/**
 * Rounds to whole units, and gives 0 instead of NaN when there is nothing to divide by.
 */
const average = (sum: number, number: number) => (number ? Math.round(sum / number) : 0)
/**
 * A percentage with one decimal: 1 of 3 gives 33.3. Rounded shares need not add up to 100, as
 * three of these make 99.9.
 */
const share = (part: number, whole: number) => (whole ? Number(((part / whole) * 100).toFixed(1)) : 0)

/**
 * Groups with the most rows come first, whatever their money; equal ones stay in order of first
 * appearance. A group has at least one row, so callers can read its first row without a check.
 */
function groupBy<Key, Row>(rows: Row[], keyOf: (row: Row) => Key) {
  const groups = new Map<Key, Row[]>()
  for (const row of rows) groups.set(keyOf(row), [...(groups.get(keyOf(row)) ?? []), row])
  return [...groups].sort(([, a], [, b]) => b.length - a.length)
}

/**
 * Needs the cancelled orders as well, since their number is what valid removes. Of 10 orders with
 * 2 cancelled and 5 done, 3 are still under way.
 */
function sums(orders: DemoOrder[]): Record<Report.SummaryKey, number> {
  const sold = valid(orders)
  const done = sold.filter(({ status }) => status === 'done').length
  const income = total(sold, balance)
  return {
    balance: income,
    order: sold.length,
    done,
    doing: sold.length - done,
    cancel: orders.length - sold.length,
    average: average(income, sold.length),
  }
}

/** The figures of a period, compared with the time before it: today with yesterday up to this hour. */
export function summary(call: Caller): Record<Report.SummaryKey, Report.SummaryFigure> {
  const [from, to] = periodOf(call.fields)
  // Part of a day counts as a whole one. At 15:00 today's period is 0.625 days long, so it moves
  // back by 1 day and ends at 15:00 yesterday. The minimum of 1 covers the moment of midnight,
  // when the length is 0.
  const days = Math.max(Math.ceil(to.diff(from, 'day', true)), 1)
  const now = sums(ordersBetween(call, from, to))
  const before = sums(ordersBetween(call, from.subtract(days, 'day'), to.subtract(days, 'day')))
  const keys = Object.keys(now) as Report.SummaryKey[]
  // The comparison is a plain difference, not a percentage.
  return Object.fromEntries(
    keys.map((key) => [key, { value: now[key], basic: now[key] - before[key] }]),
  ) as ReturnType<typeof summary>
}

/** A chart's points, one a day and at least a week of them: one point is no line. Money is in yuan. */
export function history(call: Caller) {
  const { history_type: type = '' } = call.fields
  const [from, to] = periodOf(call.fields)
  const last = to.startOf('day')
  // A period of one day gives 1 and is raised to 7, so the chart then starts six days before the
  // period does.
  const days = Math.max(last.diff(from, 'day') + 1, 7)
  return Array.from({ length: days }, (_none, index) => {
    // Index 0 is the oldest day and the last index is the period's final day.
    const day = last.subtract(days - 1 - index, 'day')
    const sold = valid(ordersBetween(call, day, day.endOf('day')))
    const income = total(sold, balance)
    const fen = type.includes('average') ? average(income, sold.length) : income
    // Without "amount" in the type the points are numbers of orders, whatever else it contains.
    return [day.format('MM-DD'), type.includes('amount') ? fen / 100 : sold.length]
  })
}

export const shopStats = (call: Caller): Report.ShopStat[] =>
  groupBy(soldIn(call), ({ shop_id }) => shop_id).map(([id, orders]) => {
    // Orders of a shop the merchant no longer has keep their row, with an empty name.
    const income = total(orders, balance)
    return {
      id,
      name: call.merchant.shops.find((shop) => shop.id === id)?.title_simple ?? '',
      order_number: orders.length,
      total_amount: income,
      average_amount: average(income, orders.length),
    }
  })

export function deliveryStats(call: Caller): { total: Report.DeliveryCost; data: Report.DeliveryStat[] } {
  // Couriers of cancelled orders cost money, too.
  const orders = ordersBetween(call, ...periodOf(call.fields))
  const all = everyOrder({ orders }).flatMap(({ deliveries }) => deliveries)
  // Used for the whole and for each company alike, so the companies' fees and tips add up to the
  // total.
  const costs = (deliveries: typeof all): Report.DeliveryCost => {
    // A courier who was called off gets no tip.
    const tips = deliveries.reduce((sum, { status, tip }) => sum + (status > ARRIVED ? 0 : tip), 0)
    // Tips are taken out of the charges, so that fees and tips together make what was charged.
    const fees = sumOf(deliveries.map(chargeOf)) - tips
    return {
      delivery_amount: fees,
      delivery_number: deliveries.length,
      average_amount: average(fees, deliveries.length),
      tips_amount: tips,
    }
  }
  return {
    total: costs(all),
    data: groupBy(all, ({ logistic_tag }) => logistic_tag).map(([tag, deliveries]) => ({
      logistic_name: deliveries[0]!.logistic_name,
      icon_name: tag,
      percent: share(deliveries.length, all.length),
      ...costs(deliveries),
    })),
  }
}

export function channelStats(call: Caller): Report.ChannelStat[] {
  const { merchant } = call
  const all = soldIn(call)
  const nameOf = (id: number) => {
    // Orders entered by hand carry the channel id 0.
    if (!id) return '手工订单'
    const shop = merchant.channels.find((channel) => channel.id === id)
    return shop ? onlineName(merchant, shop) : '已解绑店铺'
  }
  // Within a channel, each online shop's turnover is split in two. If customers paid 5000 fen and
  // the shop receives 4200, the commission is 800.
  return groupBy(all, ({ channel_tag }) => channel_tag).map(([tag, orders]) => ({
    tag,
    name: CHANNEL_NAME_MAP[tag] ?? tag,
    percent: share(orders.length, all.length),
    total_amount: total(orders, balance),
    order_number: orders.length,
    average_amount: average(total(orders, turnoverOf), orders.length),
    list: groupBy(orders, ({ channel_id }) => channel_id).map(([id, own], index) => ({
      index: index + 1,
      channel_name: nameOf(id),
      total_number: own.length,
      total_amount: total(own, turnoverOf),
      commission_amount: total(own, turnoverOf) - total(own, balance),
      shop_amount: total(own, balance),
    })),
  }))
}

/** Orders counted by ranges. Each range ends where the next one begins; the last is open. */
const ranges = (
  orders: DemoOrder[],
  valueOf: (order: DemoOrder) => number,
  limits: number[],
  unit: string,
): Report.RangeStat[] =>
  limits.map((from, index) => {
    // A value on a limit belongs to the range that starts there: with limits 3 and 5, exactly 3 km
    // falls into 3-5.
    const to = limits[index + 1] ?? Infinity
    const number = orders.filter((order) => valueOf(order) >= from && valueOf(order) < to).length
    const name = to === Infinity ? `${from}${unit}以上` : `${from}-${to}${unit}`
    return { name, number, percent: share(number, orders.length) }
  })

/** Orders by time of day, two hours at a time. Ranges without orders are left out. */
export function timeRanges(call: Caller): Report.RangeStat[] {
  const orders = soldIn(call)
  return Array.from({ length: 12 }, (_none, index) => {
    // Halving the hour gives the slot: 13:40 has hour 13, so index 6, which is 12:00-14:00.
    const number = orders.filter(({ ctime }) => Math.floor(dayjs.unix(ctime).hour() / 2) === index).length
    const [start, end] = [index, index + 1].map((at) => `${String(at * 2).padStart(2, '0')}:00`)
    return { name: `${start}-${end}`, number, percent: share(number, orders.length) }
  }).filter(({ number }) => number)
}
export const distances = (call: Caller) =>
  ranges(soldIn(call), ({ delivery_distance }) => delivery_distance / 1000, [0, 1, 2, 3, 5], '公里')
export const priceRanges = (call: Caller) =>
  ranges(soldIn(call), (order) => turnoverOf(order) / 100, [0, 20, 50, 100, 200], '元')

// Goods

function goodsSold(orders: DemoOrder[]) {
  // Spreads what the shop receives over the goods by their part of the turnover. With goods of
  // 3000 and 1000 fen and a balance of 3200, they get 2400 and 800. The shares stay unrounded so
  // that they still add up to the balance. The divisor is at least 1, so an order of free goods
  // yields 0 and not NaN.
  const lines = orders.flatMap((order) =>
    order.goods.map(({ goods_name, goods_price = 0, number, thumb }) => ({
      name: goods_name,
      thumb,
      price: goods_price,
      number: Number(number),
      /** What customers paid, less the goods' part of what the platform keeps. */
      income: (goods_price * Number(number) * order.balance_price) / Math.max(turnoverOf(order), 1),
    })),
  )
  // Goods are matched by name, so equal names from different shops merge, and the first line gives
  // the picture and the price. The final sort ranks by pieces sold, where groupBy ranked by order
  // lines.
  return groupBy(lines, ({ name }) => name)
    .map(([name, own]) => ({
      name,
      thumb: own[0]!.thumb,
      price: own[0]!.price,
      number: own.reduce((sum, each) => sum + each.number, 0),
      income: own.reduce((sum, each) => sum + each.income, 0),
    }))
    .sort((a, b) => b.number - a.number)
}

export function goodsCount(call: Caller): Report.GoodsCount[] {
  const goods = goodsSold(soldIn(call))
  // The percentages are parts of all pieces sold, not of the income.
  const all = goods.reduce((sum, { number }) => sum + number, 0)
  return goods.map(({ name, price, income, number }, index) => ({
    index: index + 1,
    title: name,
    amount: price,
    real_amount: average(income, number),
    number,
    percent: share(number, all),
  }))
}

/** The orders of the days that a call names, by default those of today. One counts until its cancellation is agreed to. */
export const soldOn = (call: Caller) => {
  // Reads the days alone and ignores filter_time. A missing start or end means today, so a start
  // on its own runs from that day until tonight.
  const { start_time, end_time } = call.fields
  const from = start_time ? dayjs(start_time) : dayjs().startOf('day')
  return valid(ordersBetween(call, from, (end_time ? dayjs(end_time) : dayjs()).endOf('day')))
}

/**
 * Meant for finished sums: three shares of 2950.33 fen add up to about 8851 and give 88.51, while
 * rounding each one first would lose a fen.
 */
const yuan = (fen: number) => Math.round(fen) / 100

export function goodsSummary(call: Caller): Report.GoodsSalesSummary {
  // Empty fields make this cover today and all shops the caller may see, whatever the call asked
  // for.
  const goods = goodsSold(soldOn({ ...call, fields: {} }))
  return {
    number: { title: '今日销量', value: goods.reduce((sum, each) => sum + each.number, 0), unit: '件' },
    amount: { title: '今日实收', value: yuan(goods.reduce((sum, each) => sum + each.income, 0)), unit: '元' },
    kinds: { title: '今日动销商品', value: goods.length, unit: '种' },
  }
}

export const goodsSales = (call: Caller): Report.GoodsSales[] =>
  goodsSold(soldOn(call)).map(({ name, thumb, number, income }, index) => ({
    index: index + 1,
    name,
    thumb,
    stats: {
      number: { title: '销量', value: number, unit: '件' },
      amount: { title: '实收', value: yuan(income), unit: '元' },
      average: { title: '件均价', value: yuan(average(income, number)), unit: '元' },
    },
  }))

// How fast deliveries were

const WEEKS = 4

function weeks(): Report.WeeklyPeriod[] {
  // Sunday is day 0 and must go back six days: (0 + 6) % 7 = 6. Monday gives 0 and stays.
  const monday = dayjs()
    .startOf('day')
    .subtract((dayjs().day() + 6) % 7, 'day')
  // The current week comes first, which weekly relies on for its default.
  return Array.from({ length: WEEKS }, (_none, index) => {
    const start = monday.subtract(index, 'week')
    const value = { start_date: start.format(DAY), end_date: start.add(6, 'day').format(DAY) }
    // Cuts off the year and leaves month.day. The start comes first because the object was written
    // in that order.
    const days = Object.values(value).map((day) => day.slice(5).replace('-', '.'))
    return { name: `${index ? '' : '本周 '}${days.join('-')}`, value }
  })
}

/**
 * Takes seconds. If the second time lies before the first, the result is 0 rather than negative.
 */
const minutes = (from: number, to: number) => Math.max(to - from, 0) / 60
const meanOf = (values: number[]) =>
  values.length ? Math.round(values.reduce((sum, value) => sum + value, 0) / values.length) : 0
const shades = [
  { color: '#ffffff', bColor: '#2daed6' },
  { color: '#ffffff', bColor: '#8fd3e8' },
  { color: '#ffffff', bColor: '#ff7326' },
]

/** How many deliveries were quick, usual and slow. */
function shares(values: number[], [quick, usual]: [number, number]): Report.WeeklyShare[] {
  // The limits belong to the lower band: with 3 and 5, exactly 3 minutes is quick and exactly 5 is
  // usual.
  const parts = [
    { name: `${quick}分钟内`, is: (value: number) => value <= quick },
    { name: `${quick}-${usual}分钟`, is: (value: number) => value > quick && value <= usual },
    { name: `${usual}分钟以上`, is: (value: number) => value > usual },
  ]
  // Colours are given out before empty bands are dropped, so a band keeps its colour when another
  // one is missing.
  return parts
    .map(({ name, is }, index) => ({
      name,
      value: share(values.filter(is).length, values.length),
      ...shades[index]!,
    }))
    .filter(({ value }) => value)
}

export function weekly(call: Caller): Report.WeeklyReport {
  const periods = weeks()
  const { start_date, end_date } = call.fields.start_date ? call.fields : periods[0]!.value
  // The call's shop and city are left out on purpose of the empty fields, so the report covers
  // each shop the caller may see.
  const orders = valid(
    ordersBetween({ ...call, fields: {} }, dayjs(start_date), dayjs(end_date).endOf('day')),
  )
  const brought = orders.flatMap((order) => {
    const delivery = currentDelivery(order)
    // Counts only what a courier has delivered, with a known pickup time. An empty list makes
    // flatMap skip the order, so brought can be shorter than orders.
    if (delivery?.status !== ARRIVED || isOwnDelivery(delivery) || !order.pickup_time) return []
    const arrived = delivery.tracks.at(-1)!.time
    // An order placed at minute 0, first sent out at 4, confirmed at 6, picked up at 14 and
    // brought at 30 gives 4, 2, 8 and 30. Sending is measured to the first delivery, even if a
    // later one arrived. The whole also contains the ride, so it is more than the three steps
    // together.
    return {
      sent: minutes(order.ctime, order.deliveries[0]!.ctime),
      taken: minutes(order.deliveries[0]!.ctime, order.confirm_time),
      fetched: minutes(order.confirm_time, order.pickup_time),
      whole: minutes(order.ctime, arrived),
      isLate: arrived > order.delivery_time,
      kilometres: order.delivery_distance / 1000,
    }
  })
  const of = (key: 'sent' | 'taken' | 'fetched' | 'whole') => brought.map((each) => each[key])
  const late = brought.filter(({ isLate }) => isLate).length
  const [sent, taken, fetched, whole] = [of('sent'), of('taken'), of('fetched'), of('whole')]
  // The rounded mean is compared, so 5.4 minutes still meets a limit of 5. Without deliveries the
  // mean is 0 and the step counts as met.
  const step = <Row>(values: number[], limit: number, data: Row[]): Report.WeeklyStep<Row> => ({
    status: meanOf(values) <= limit ? 1 : 0,
    average_time: meanOf(values),
    data,
  })
  const bands = [0, 1, 2, 3, 5].flatMap((from, index, all) => {
    const to = all[index + 1] ?? Infinity
    const own = brought.filter(({ kilometres }) => kilometres >= from && kilometres < to)
    // A distance without deliveries gets no bar, instead of one that claims 0 minutes.
    if (!own.length) return []
    return {
      name: to === Infinity ? `${from}km+` : `${from}-${to}km`,
      value: meanOf(own.map((each) => each.whole)),
    }
  })
  const quick = sent.filter((value) => value <= 2).length
  // Lateness is a share of the delivered orders, not of the valid ones that the first figure
  // counts.
  return {
    filter: { periods },
    summary: [
      { title: '有效订单', value: `${orders.length}单`, tips: '不含已取消' },
      { title: '完成配送', value: `${brought.length}单`, tips: '由骑手送达' },
      { title: '平均配送时长', value: `${meanOf(whole)}分钟`, tips: '从下单到送达' },
      { title: '配送超时率', value: `${share(late, brought.length)}%`, tips: '晚于顾客期望时间' },
    ],
    timeout_rate: share(late, brought.length),
    result: {
      delivery: step(sent, 5, [
        { name: `2分钟内发单 ${quick}单` },
        { name: `超过2分钟 ${sent.length - quick}单` },
      ]),
      confirm: step(taken, 5, shares(taken, [3, 5])),
      pickup: step(fetched, 10, shares(fetched, [5, 10])),
      distance_time: step(whole, 60, bands),
    },
  }
}
