import { countTabs, showOrder, tabOrders, visibleOrders } from '../orderList'
import { pageOf } from '../reply'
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
})
