/*
 * Measures the account's online shops against a monitoring rule chosen by the request's flag. Two
 * routes rate the shops and count or list them by status; the other two split one shop's orders
 * into pending and done. The rates and the split come from the shared monitor helpers, so the
 * figures and the lists rest on the same rule.
 */
import type { MonitorCount } from '@/types/monitor'
import { DONE, PENDING, ruleOf, rules, showRates, splitOrders } from '../monitor'
import { showOrder } from '../orderList'
import type { DemoOrder } from '../orders'
import { pageOf } from '../reply'
import { area } from '../service'
import { ownOnlineShops } from '../shops'

/** How well the online shops meet the targets that their sales platforms watch. */
export default area(({ main }) => {
  main.post('/monitor/tabs/', () => rules.map(({ flag, title }) => ({ flag, title })))

  main.post('/monitor/channelCount/', (call): { count: MonitorCount[] } => {
    const rule = ruleOf(call.fields.flag)
    const channels = ownOnlineShops(call).map((channel) => showRates(call, channel, rule))
    const count = (status: number, name: string) => ({
      status,
      name,
      number: channels.filter((channel) => channel.status === status).length,
    })
    return { count: [count(0, '未达标'), count(1, '已达标'), count(-1, '无订单')] }
  })

  main.post('/monitor/channelList/', (call) => {
    const { status, flag, page } = call.fields
    const rule = ruleOf(flag)
    // Request fields are text, hence the String() around the numeric status: '-1' finds the shops
    // without orders. Without a status nothing matches.
    const channels = ownOnlineShops(call)
      .map((channel) => showRates(call, channel, rule))
      .filter((channel) => String(channel.status) === status)
    // A missing, zero or non-numeric page is reported as 1.
    return { ...pageOf(channels, call.fields), page: Number(page) || 1 }
  })

  main.post('/monitor/channelDetail/', (call) => {
    const rule = ruleOf(call.fields.flag)
    // The split holds the channel and two order lists keyed by the PENDING and DONE constants, so
    // the rest object contains just those lists.
    const { channel, ...orders } = splitOrders(call, rule)
    return {
      channel: showRates(call, channel, rule),
      number: [
        { status: PENDING, name: rule.open, number: orders[PENDING].length },
        { status: DONE, name: rule.met, number: orders[DONE].length },
      ],
    }
  })

  main.post('/monitor/channelOrderList/', (call) => {
    const { status, flag, page } = call.fields
    const rule = ruleOf(flag)
    // Any status other than DONE shows the pending orders.
    const orders = pageOf(splitOrders(call, rule)[status === DONE ? DONE : PENDING], call.fields)
    // Only the step that the flag names can be pending. With flag 'meal', an order that misses the
    // rule gets meal_status PENDING while its monitor_status stays DONE.
    const stepOf = (order: DemoOrder, own: string) => (flag === own && !rule.isMet(order) ? PENDING : DONE)
    return {
      ...orders,
      data: orders.data.map((order) => ({
        ...showOrder(call.merchant, order),
        meal_status: stepOf(order, 'meal'),
        monitor_status: stepOf(order, 'media'),
        // 订单预警 chooses an order's button by the two fields above, not by these flags as the order list does.
        meal_btn_show: 0,
        media_btn_show: 1,
      })),
      page: Number(page) || 1,
    }
  })
})
