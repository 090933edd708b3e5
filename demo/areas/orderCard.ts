/*
 * Backs the buttons on an order card: calling a courier, sending with own staff, answering a
 * change, printing and looking up pictures. Handlers find the order through the call and leave
 * changes of its state to the order functions, apart from the print count, which is raised here
 * directly. Both ways of sending an order require the same right.
 */
import { callProvider } from '../logistics'
import { orderOf } from '../orderList'
import * as life from '../orders'
import { pageOf, refuse } from '../reply'
import { needAccess } from '../rights'
import { providers } from '../seed/logistics'
import { seedRiders } from '../seed/riders'
import { area } from '../service'
import { stamp } from '../time'

/** What the buttons of an order card ask for, wherever the order lives. */
export default area(({ main, orders }) => {
  orders.post('/delivery/quickSend/', (call) => {
    needAccess(call.account, 4)
    // Picks the provider with the lowest fee. toSorted works on a copy, so the shared provider
    // list keeps its order, and on equal fees the provider listed first wins.
    const [{ tag }] = providers.toSorted((a, b) => a.fee - b.fee)
    return callProvider(call.merchant, orderOf(call, call.fields.id), { logisticTag: tag })
  })

  /** Shops with riders of their own send one; the others name somebody. */
  orders.post('/delivery/getSelfSendConfig/', (call) => {
    const { shop_id } = orderOf(call, call.fields.order_id)
    // One rider assigned to the order's shop is enough. Riders of the merchant's other shops don't
    // count.
    if (!call.merchant.part(seedRiders).some((rider) => rider.shop_id === shop_id)) {
      return {
        title: '自配送',
        is_rider: 0,
        tips: { content: '填写骑手信息后，<b>顾客可以看到配送进度</b>' },
      }
    }
    const params = { id: 1, name: '自有骑手', tag: 'rider', shop_id, cur_tab: 'rider' }
    return { title: '自有骑手', is_rider: 1, is_open: 1, price: { amount: 0, dispatch_type: 0 }, params }
  })

  orders.post('/delivery/getSendInfoByTag/', ({ account }) => ({
    delivery_name: account.real_name,
    delivery_phone: account.mobile,
  }))

  orders.post('/delivery/oneselfSend/', (call) => {
    needAccess(call.account, 4)
    // A missing name or phone becomes an empty string, so the courier record has both fields in
    // any case.
    const { id, delivery_name: name = '', delivery_phone: phone = '' } = call.fields
    life.dispatchOrder(call.merchant, orderOf(call, id), { tag: 'oneself', courier: { name, phone } })
  })

  orders.post('/OrderAudit/update/', (call) => {
    life.answerChange(call.merchant, orderOf(call, call.fields.id), call.fields.status === '1')
  })

  orders.get('/order/groupDeliveryList/', (call) => {
    const { id, order_group, ctime } = orderOf(call, call.fields.order_id)
    const { appointment_num = 0, total_num = 0 } = order_group ?? {}
    return Array.from({ length: total_num }, (_, index) => {
      // The waiting deliveries are the last ones: a total of 4 with 1 appointment gives three done
      // and one waiting.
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

  main.post('/ordertransfer/cancel/', (call) => {
    const order = orderOf(call, call.fields.id)
    // Only orders that carry order_transfer may be removed this way; the check must stay ahead of
    // the deletion.
    if (!order.order_transfer) throw refuse('订单不是外部单')
    life.deleteOrder(call.merchant, order)
  })

  main.get('/order/getOrderMedia/', ({ fields }) => ({
    show_system_album: 1,
    system_album_id: fields.order_id,
  }))

  main.get('/SystemAlbum/getSystemAlbumImages/', ({ fields, merchant }) => {
    // Goods repeat across orders, so the set keeps each picture once, in the order it is first
    // met.
    const pictures = new Set(merchant.orders.flatMap(({ goods }) => goods.map(({ thumb }) => thumb)))
    const photos = [...pictures].map((src) => ({ src, system_album_id: fields.order_id }))
    // The page comes from the request, but the count is fixed at nine whatever the client sends.
    return pageOf(photos, { page: fields.page, count: '9' })
  })

  main.get('/goods/syncThumb/', () => ({ minutes: 0 }))

  orders.get('/printer/shopPrinterList/', (call) => {
    const { shop_id } = orderOf(call, call.fields.id)
    // Ids are built from the shop so that shops don't share them: shop 4 has printers 41 and 42.
    // Shops with an odd id have only the first printer, so shop 3 lists just 31.
    const ticket = { id: shop_id * 10 + 1, module: 'wifi', title: '前台小票机', module_name: '云打印机' }
    const box = { id: shop_id * 10 + 2, module: 'box', title: '后厨打印机', module_name: '云盒' }
    return shop_id % 2 ? [ticket] : [ticket, box]
  })

  // Both printer types share one handler. Nothing is printed: the count goes up and an edit event
  // is pushed.
  for (const path of ['/printer/print/', '/printer/cloudBoxPrint/']) {
    orders.get(path, (call) => {
      const order = orderOf(call, call.fields.id)
      // Number() makes the plus an addition even if the count is held as text, where '1' + 1 would
      // give '11'.
      order.print_num = Number(order.print_num) + 1
      call.merchant.push({ type: 'notify', event: 'edit', id: order.id, msg: '' })
    })
  }

  orders.post('/order/printcard/', (call) => {
    const { extra, user_remark } = orderOf(call, call.fields.id)
    // The first non-empty text wins, with the second extra entry ahead of the first and the
    // customer's remark last.
    return [{ text: extra[1] || extra[0] || user_remark }]
  })
})
