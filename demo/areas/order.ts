import { countTabs, orderOf, showOrder, tabOrders, visibleOrders } from '../orderList'
import { confirmOrder, ignoreOrder, reportMeal } from '../orders'
import { pageOf, refuse } from '../reply'
import { needAccess } from '../rights'
import { area, type Call } from '../service'

export default area(({ main, eleme, orders }) => {
  orders.get('/notify/index/', ({ fields, merchant, account, root }) =>
    countTabs(merchant, visibleOrders(merchant, account, root === 'eleme', fields)),
  )

  const list = ({ fields, merchant, account, root }: Call) => {
    const visible = visibleOrders(merchant, account, root === 'eleme', fields)
    const { data } = pageOf(tabOrders(merchant, visible, fields.status ?? '', fields.order), fields)
    return data.map((order) => showOrder(merchant, order))
  }
  main.get('/order/list/', list)
  eleme.get('/order/index/', list)

  orders.post('/order/work/', (call) => {
    const order = orderOf(call, call.fields.id)
    if (call.fields.status === 'confirm') confirmOrder(call.merchant, order)
    else if (call.fields.ignore) {
      needAccess(call.account, 64)
      ignoreOrder(call.merchant, order)
    } else throw refuse('操作不存在')
  })
  orders.post('/order/mealComplete/', (call) => reportMeal(call.merchant, orderOf(call, call.fields.id)))
})
