/*
 * Applies one action to a selection of orders and adds a few actions on single ones. The batch
 * routes hand a callback to the shared loop, which looks up each id and collects refusals, so one
 * order that can't be handled doesn't stop the rest.
 */
import { orderOf, showOrder } from '../orderList'
import * as life from '../orders'
import { found, Refusal, refuse } from '../reply'
import { needAccess } from '../rights'
import { area, type Call } from '../service'

/** Carries out what it can; with none the first order's refusal is the answer. */
function each({ merchant, root, fields }: Call, take: (order: life.DemoOrder) => void) {
  const refusals: Refusal[] = []
  // Empty pieces are dropped, so '5,,7' gives two ids and an empty field gives none.
  const ids = (fields.ids ?? '').split(',').filter(Boolean)
  if (!ids.length) throw refuse('请选择订单')
  for (const id of ids) {
    try {
      take(orderOf({ merchant, root }, id))
    } catch (error) {
      // Only refusals are collected. Any other error ends the loop at once, and orders already
      // handled stay changed.
      if (!(error instanceof Refusal)) throw error
      refusals.push(error)
    }
  }
  // With three ids and two refusals the call succeeds without reporting them; with three refusals
  // the first is thrown.
  if (refusals.length === ids.length) throw refusals[0]
}

/** What the list does with one order or several. Whole selections go to the main back end, whoever has the orders. */
export default area(({ main, orders }) => {
  main.post('/order/works/', (call) => {
    const { merchant, fields } = call
    if (fields.status === 'confirm') return each(call, (order) => life.confirmOrder(merchant, order))
    if (fields.ignore !== 'true') throw refuse('操作不存在')
    needAccess(call.account, 64)
    return each(call, (order) => life.ignoreOrder(merchant, order))
  })

  main.post('/order/multiMealComplete/', (call) =>
    each(call, (order) => life.reportMeal(call.merchant, order)),
  )

  main.post('/delivery/multiTips/', (call) =>
    each(call, (order) => life.addTip(call.merchant, order, Number(call.fields.tips))),
  )

  orders.post('/delivery/tipsMulti/', (call) => {
    const order = orderOf(call, call.fields.order_id)
    life.addTip(call.merchant, order, Number(call.fields.tips))
    // Read after the tip was added, so the answer carries the new values.
    const { tip, has_tip } = showOrder(call.merchant, order)
    return { tip, has_tip }
  })

  orders.post('/order/printer/', (call) => {
    const order = orderOf(call, call.fields.id)
    order.print_num = Number(order.print_num) + 1
  })

  orders.post('/remind/submit/', ({ merchant, root, fields }) => {
    const id = root === 'eleme' ? `e${fields.id}` : fields.id
    // Only the latest reminder of an order can be answered; an earlier reminder's id finds
    // nothing.
    const order = merchant.orders.find(({ remind }) => remind.at(-1)?.id === id)
    life.answerRemind(
      merchant,
      found(order, '催单不存在'),
      found(fields.content || undefined, '请填写回复内容'),
    )
  })
})
