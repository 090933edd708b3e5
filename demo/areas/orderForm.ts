import { editDetail, saveOrder } from '../orderForm'
import { orderOf } from '../orderList'
import { area } from '../service'

/** Orders that staff enter or change by hand. */
export default area(({ orders }) => {
  orders.get('/order/getEditDetail/', (call) => editDetail(call.merchant, orderOf(call, call.fields.id)))

  orders.post('/order/edit/', saveOrder)
})
