/*
 * Lists, binds, checks and deletes cloud ticket printers, and prints an order's ticket or A4
 * sheet. The handlers work on the merchant's record from `printingOf`, which holds ticket
 * printers, label printers, boxes and print jobs, and change it in place. A printed order goes
 * through `print` first, then has its print count raised and is announced to the merchant's
 * clients. The address a brand's guide or a tab's link needs is built from the origin of the
 * request.
 */
import type { PrinterTab } from '@/types/printer'
import { orderOf } from '../orderList'
import { deviceOf, formOf, print, printingOf, removeDevice, saveDevice, serves } from '../printers'
import { refuse } from '../reply'
import { needAccess } from '../rights'
import { labelBrands, ticketBrands } from '../seed/printers'
import { ticketTypes } from '../seed/templates'
import { area, type Call } from '../service'
import { printerSetting } from '../setting'

/** `link` is a path on Quelvor's web site. */
const tabs: PrinterTab[] = [
  { flag: 'ticket', icon: 'icon-printer-o', name: '小票打印', path: '/printer/ticket' },
  {
    flag: 'a4',
    icon: 'icon-order-print-ticket',
    name: 'A4打印',
    path: '/printer/paper',
    link: '/help/page/?id=82',
  },
  {
    flag: 'card',
    icon: 'icon-order-print-card',
    name: '贺卡打印',
    path: '/printer/card',
    link: '/help/page/?id=82',
  },
]

/** Reads the QR code on a device: its number, and its key if there is one. */
function readCode({ fields }: Call) {
  // The number has at least six word characters, starts the text or follows "/" or "=", and only a
  // key may come after it. For example, "sn=12345678&key=abcd" gives 12345678 and abcd, while
  // "12345678" alone gives an empty key. Without a match the empty list leaves `machine_code`
  // undefined.
  const [, machine_code, machine_sign = ''] =
    /(?:^|[/=])(\w{6,})(?:[,;&](?:\w+=)?(\w+))?$/.exec(fields.qr_code ?? '') ?? []
  if (!machine_code) throw refuse('未识别到打印机编号，请手动添加')
  return { machine_code, machine_sign }
}

/** Cloud ticket printers, and printing an order's ticket. */
export default area(({ main, orders }, world) => {
  // Offers the devices that serve the order's shop, ticket printers first. `module` tells the two
  // sorts apart, as both answer with the same fields. Boxes of another type than 0 are left out.
  orders.get('/printer/shopPrinterList/', (call) => {
    const { shop_id } = orderOf(call, call.fields.id)
    const { tickets, boxes } = printingOf(call.merchant)
    const here = tickets.filter((device) => serves(device, shop_id))
    const onPaper = boxes.filter((device) => serves(device, shop_id) && Number(device.type) === 0)
    return [
      ...here.map(({ id, print_name }) => ({
        id,
        module: 'wifi',
        title: print_name,
        module_name: '云打印机',
      })),
      ...onPaper.map(({ id, box_name }) => ({ id, module: 'box', title: box_name, module_name: '云盒' })),
    ]
  })

  // `kind` fixes the list in which the printer is looked up, so a box's id is not searched for
  // among the ticket printers, nor the other way round.
  const printOrder = (kind: 'ticket' | 'a4') => (call: Call) => {
    const order = orderOf(call, call.fields.id)
    const { tickets, boxes } = printingOf(call.merchant)
    const device =
      kind === 'a4' ? deviceOf(boxes, call.fields.printer_id) : deviceOf(tickets, call.fields.printer_id)
    // Printing comes first: if it throws, the order is neither counted as printed nor announced as
    // changed.
    print(call.merchant, device, { kind, order: order.id })
    // Number() keeps a count held as text from growing by joining: "1" becomes 2, not "11".
    order.print_num = Number(order.print_num) + 1
    call.merchant.push({ type: 'notify', event: 'edit', id: order.id, msg: '' })
  }
  orders.get('/printer/print/', printOrder('ticket'))
  orders.get('/printer/cloudBoxPrint/', printOrder('a4'))

  /** Makes an address from the path of a page on Quelvor's web site. */
  const onSite = (path: string | undefined, origin: string) => path && `${origin}/demo/site${path}`

  main.get('/printer/', ({ merchant, origin }) => {
    const { tickets, eleme_printer } = printingOf(merchant)
    return {
      printer: tickets,
      config: {
        platform: ticketBrands.map((brand) => ({ ...brand, guide: onSite(brand.guide, origin) })),
        print_type: ticketTypes,
        width: [
          { value: '32', name: '58mm' },
          { value: '48', name: '80mm' },
        ],
        extra: { eleme_printer },
        advert: { thumb: '/demo/static/banner/云打印机 8 折', url: '/printer/buy' },
        template: { set_picture: 1, set_font_color: 1 },
      },
    }
  })
  main.get('/printer/detail/', ({ fields, merchant }) => formOf(printingOf(merchant).tickets, fields.id))
  // Ticket and label printers share this route, so an id must not occur in both lists.
  main.get('/printer/status/', ({ fields, merchant }) => {
    const { tickets, labels } = printingOf(merchant)
    const { id, printer_status } = deviceOf([...tickets, ...labels], fields.id)
    return { id, status: printer_status }
  })

  main.post('/printer/submit/', ({ fields, merchant }) => {
    // The merchant itself is skipped, so that it can save its own printer again. Only ticket
    // printers are compared, not labels or boxes.
    const isElsewhere = world.merchants.some(
      (other) =>
        other !== merchant &&
        printingOf(other).tickets.some(({ machine_code }) => machine_code === fields.machine_code),
    )
    if (isElsewhere) throw refuse('该打印机已被绑定', 7003)
    return saveDevice(merchant, printingOf(merchant).tickets, fields).id
  })
  main.get('/printer/delete/', ({ fields, merchant }) =>
    removeDevice(printingOf(merchant).tickets, fields.id),
  )
  main.get('/printer/testPrint/', ({ fields, merchant }) => {
    print(merchant, deviceOf(printingOf(merchant).tickets, fields.id), { kind: 'test', order: '' })
  })
  main.get('/printer/clearHistory/', ({ fields, merchant }) => {
    const printing = printingOf(merchant)
    // The device's own id is compared with the jobs, as a strict comparison of a number with the
    // text in `fields.id` would never match.
    const { id } = deviceOf(printing.tickets, fields.id)
    printing.jobs = printing.jobs.filter(({ device }) => device !== id)
  })

  main.post('/printer/parseCode/', readCode)
  main.get('/printer/eleme/', ({ account, fields, merchant }) => {
    // The right is checked before the write, so a refusal leaves the setting as it was.
    needAccess(account, 16)
    printingOf(merchant).eleme_printer = Number(fields.is_print)
  })
  // Each tab is copied, which leaves the shared list free of any one request's origin. The ticket
  // tab has no path to a page, so its link stays undefined.
  main.post('/printer/printViewTab/', ({ origin }) =>
    tabs.map((tab) => ({ ...tab, link: onSite(tab.link, origin) })),
  )

  main.get('/printer/label/', ({ merchant }) => ({
    printer: printingOf(merchant).labels,
    config: { platform: labelBrands, print_type: [{ value: 'order', name: '标签' }], advert: {} },
  }))

  /** Saves "打印提醒" of the basic settings (基本设置). */
  main.post('/printer/printerSettingSubmit/', ({ account, fields, merchant }) => {
    needAccess(account, 15)
    printerSetting(merchant)[fields.field] = Number(fields.val)
    return {}
  })
})
