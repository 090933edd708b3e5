/*
 * Registers the requests for reading and changing orders: lists, details, logs, state changes,
 * copies, goods and printing. Handlers resolve the order from the call first and then pass it to
 * the order functions, which do the actual change. Routes on `orders` are shared, while `main` and
 * `eleme` have list and detail paths of their own that run the same two functions. Deleting and
 * ignoring also need a right on the account.
 */
import type { OrderEvent } from '@/types/delivery'
import { printTicket } from '../autoPrint'
import { each } from '../orderBatch'
import { copyOrder, giftsOf, showDetail } from '../orderDetail'
import { orderOf, realCustomer, showOrder, singleOrderOf, tabOrders, visibleOrders } from '../orderList'
import * as life from '../orders'
import { confirmOrder, ignoreOrder, reportMeal, serialOf } from '../orders'
import { pageOf, refuse } from '../reply'
import { needAccess } from '../rights'
import { area, type Call } from '../service'
import { stamp } from '../time'

export default area(({ main, orders, eleme }) => {
  main.post('/order/saveOrderMedia/', (call) => {
    // The photos arrive as JSON text; a missing field counts as an empty list.
    const photos = JSON.parse(call.fields.images ?? '[]')
    life.sendPhotos(call.merchant, orderOf(call, call.fields.id), photos)
  })

  const list = ({ fields, merchant, account, root }: Call) => {
    const visible = visibleOrders(merchant, account, root === 'eleme', fields)
    // The order of steps matters: visibility first, then the tab, then the page. Paging earlier
    // would leave gaps in a page, and only the orders of the requested page are formatted.
    const { data } = pageOf(tabOrders(merchant, visible, fields.status ?? '', fields.order), fields)
    return data.map((order) => showOrder(merchant, order))
  }

  main.get('/order/list/', list)

  eleme.get('/order/index/', list)

  /** Finds an order by its id or by the barcode on its ticket: the id, with "04" before it on the second back end. */
  const detail = (call: Call) => {
    // An id wins over a barcode. Without an id, barcode '0457' looks up '57', and a barcode
    // without the leading 04 is used as it stands.
    const { id, barcode = '' } = call.fields
    return showDetail(call.merchant, orderOf(call, id || barcode.replace(/^04/, '')))
  }
  main.get('/order/detail/', detail)
  eleme.get('/order/order/', detail)

  /** The latest event comes first. */
  orders.get('/order/operationLog/', (call): OrderEvent[] =>
    orderOf(call, call.fields.id)
      .log.map(({ time, text }) => ({ ctime: stamp(time), title: text }))
      .reverse(),
  )

  orders.post('/order/rollback/', (call) => {
    life.rollbackOrder(call.merchant, orderOf(call, call.fields.id))
  })

  orders.post('/order/delete/', (call) => {
    // The right is checked before the order is looked up, so staff without it don't learn whether
    // the id exists.
    needAccess(call.account, 42)
    life.deleteOrder(call.merchant, orderOf(call, call.fields.id))
  })

  // The main back end also copies the orders of the second one.
  main.post('/order/copy/', (call) => {
    const copy = copyOrder(call.merchant, orderOf(call, call.fields.id), call.fields)
    return { order_id: copy.id }
  })

  orders.post('/order/work/', (call) => {
    const order = orderOf(call, call.fields.id)
    // Confirming needs no extra right and wins if `ignore` is sent as well. Any non-empty `ignore`
    // counts here, whereas the route for several orders insists on the text 'true'.
    if (call.fields.status === 'confirm') confirmOrder(call.merchant, order)
    else if (call.fields.ignore) {
      needAccess(call.account, 64)
      ignoreOrder(call.merchant, order)
    } else throw refuse('操作不存在')
  })

  orders.post('/order/mealComplete/', (call) => reportMeal(call.merchant, orderOf(call, call.fields.id)))

  orders.get('/order/getRealUserInfo/', (call) => realCustomer(singleOrderOf(call, call.fields.id)))

  orders.get('/order/getOrderGoods/', (call) => {
    const order = orderOf(call, call.fields.id)
    const { goods, parts } = order
    // An order made of parts answers with an object keyed by part id, each with its own serial
    // number and goods. Other orders get one flat record, so callers have to tell the two shapes
    // apart.
    if (parts)
      return Object.fromEntries(
        parts.map((part) => [part.id, { sn: serialOf(call.merchant, part), goods: part.goods }]),
      )
    // One line of text per item, such as "Latte x2", joined by line breaks.
    const goods_copy = goods.map((line) => `${line.goods_name} x${line.number}`).join('\n')
    return { goods, goods_copy, gift: giftsOf(order) }
  })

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

  orders.post('/order/printer/', (call) => {
    const order = orderOf(call, call.fields.id)
    // A falsy result from printTicket means that nothing was printed, so the request is refused
    // with the order's serial number in the message.
    if (!printTicket(call.merchant, order))
      throw refuse(`${serialOf(call.merchant, order)}号订单的门店没有可用的打印机`)
  })

  orders.get('/order/groupDeliveryList/', (call) => {
    const { id, order_group, ctime } = orderOf(call, call.fields.order_id)
    const { appointment_num = 0, total_num = 0 } = order_group ?? {}
    return Array.from({ length: total_num }, (_, index) => {
      // Deliveries still to come stand at the end: with total_num 5 and appointment_num 2, indexes
      // 0 to 2 are done and 3 and 4 are waiting. An order without a group has a total of 0 and
      // gives an empty list.
      const isDone = index < total_num - appointment_num
      return {
        id: `${id}${index + 1}`,
        serial_number: index + 1,
        status: isDone ? 'done' : 'confirm',
        status_str: isDone ? '已完成' : '待配送',
        order_time: stamp(ctime),
      }
    })
  })

  // The order itself is not looked up; its id is handed back as the album id.
  main.get('/order/getOrderMedia/', ({ fields }) => ({
    show_system_album: 1,
    system_album_id: fields.order_id,
  }))
})
