import { editDetail, saveOrder } from '../orderForm'
import { singleOrderOf } from '../orderList'
import { area } from '../service'

/** Orders that staff enter or change by hand. */
export default area(({ orders }) => {
  orders.get('/order/getEditDetail/', (call) =>
    editDetail(call.merchant, singleOrderOf(call, call.fields.id)),
  )

  orders.post('/order/edit/', saveOrder)
})
