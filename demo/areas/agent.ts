/*
 * Prices an order with each courier service in `agentTags` and places the delivery with the chosen
 * one. Both calls look the order up with `orderOf` and pass a `logisticTag` on, to `quote` for
 * prices and to `callProvider` for the delivery itself.
 */
import type { AgentOffer } from '@/types/delivery'
import { callProvider, quote } from '../deliveryPrices'
import { agentTags } from '../dispatch'
import { orderOf } from '../orderList'
import { needAccess } from '../rights'
import { providers } from '../seed/logistics'
import { area } from '../service'

export default area(({ orders }) => {
  orders.post('/agent/amount/', (call) => {
    const order = orderOf(call, call.fields.id)
    const offers = agentTags.map((tag) => ({ tag, ...quote(call.merchant, order, { logisticTag: tag }) }))
    // An offer whose quote has no amount gets 9, so both reply shapes below have a number to show.
    const named = offers.map((offer) => ({
      ...offer,
      name: providers.find(({ tag }) => tag === offer.tag)!.name,
      amount: Number(offer.amount ?? 9),
    }))
    // Any mode but "1" gets a flat list, "1" gets one group of items. In both the first offer is
    // preselected.
    if (call.fields.delivery_display_mode !== '1') {
      return named.map(({ tag, name, amount, coupon, distance }, index): AgentOffer => ({
        logistic: tag,
        name,
        amount,
        coupon,
        distance,
        tag: index ? '' : '推荐',
        check: index ? 0 : 1,
      }))
    }
    const items = named.map(({ tag, name, amount, coupon }, index) => ({
      id: index + 1,
      tag,
      name,
      type: 1,
      amount,
      coupon,
      is_checked: index === 0,
    }))
    return [{ name: '平台代发', value: 'normal', items }]
  })

  orders.post('/agent/submit/', (call) => {
    needAccess(call.account, 4)
    const { id, logistic_tag, tip = '0', remark = '', delivery_time = '' } = call.fields
    // The field may name several services: "a,b" calls only "a". Left empty, it means the first of
    // `agentTags`.
    const [tag] = (logistic_tag || agentTags[0]!).split(',')
    const { merchant } = call
    return callProvider(merchant, orderOf(call, id), {
      logisticTag: tag!,
      tip,
      remark,
      deliveryTime: delivery_time,
    })
  })
})
