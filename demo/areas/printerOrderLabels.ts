import { singleOrderOf } from '../orderList'
import { print, printingOf, serves } from '../printers'
import { refuse } from '../reply'
import { area } from '../service'

/** Labels for an order's goods, from every label printer of its shop. */
export default area(({ orders }) => {
  orders.post('/printer/shoplabelList/', (call) => {
    const order = singleOrderOf(call, call.fields.id)
    const printers = printingOf(call.merchant).labels.filter((device) => serves(device, order.shop_id))
    if (!printers.length) throw refuse('尚未绑定标签打印机')
    // A printer that can't print doesn't stop the others.
    const able = printers.filter(({ printer_status }) => printer_status === 'online')
    for (const printer of able.length ? able : printers) {
      print(call.merchant, printer, { kind: 'label', order: order.id })
    }
    order.label_print_count = (order.label_print_count ?? 0) + 1
    return printers.map(({ id, print_name }) => ({ id, print_name }))
  })
})
