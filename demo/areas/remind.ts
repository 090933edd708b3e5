/*
 * Stores a merchant's reply to a reminder, after finding the order that holds it among the
 * caller's own orders.
 */
import { ownOrders } from '../orderList'
import * as life from '../orders'
import { found } from '../reply'
import { area } from '../service'

export default area(({ orders }) => {
  orders.post('/remind/submit/', (call) => {
    const { merchant, root, fields } = call
    // Under the `eleme` root a client's id 12 is looked up as `e12`.
    const id = root === 'eleme' ? `e${fields.id}` : fields.id
    const order = ownOrders(call).find(({ remind }) => remind.some((each) => each.id === id))
    life.answerRemind(
      merchant,
      found(order, '催单不存在'),
      found(fields.content || undefined, '请填写回复内容'),
    )
  })
})
