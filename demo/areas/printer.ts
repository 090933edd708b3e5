import { orderOf } from '../orderList'
import { area } from '../service'
import { printerSetting } from '../setting'

export default area(({ main, orders }) => {
  orders.get('/printer/shopPrinterList/', (call) => {
    const { shop_id } = orderOf(call, call.fields.id)
    const ticket = { id: shop_id * 10 + 1, module: 'wifi', title: '前台小票机', module_name: '云打印机' }
    const box = { id: shop_id * 10 + 2, module: 'box', title: '后厨打印机', module_name: '云盒' }
    return shop_id % 2 ? [ticket] : [ticket, box]
  })

  for (const path of ['/printer/print/', '/printer/cloudBoxPrint/']) {
    orders.get(path, (call) => {
      const order = orderOf(call, call.fields.id)
      order.print_num = Number(order.print_num) + 1
      call.merchant.push({ type: 'notify', event: 'edit', id: order.id, msg: '' })
    })
  }

  main.post('/printer/printerSettingSubmit/', ({ fields, merchant }) => {
    printerSetting(merchant)[fields.field] = Number(fields.val)
    return {}
  })
})
