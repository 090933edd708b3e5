import type { LabelPrinter } from '@/types/printer'
import { checkNumbers, deviceOf, printingOf, recordOf, removeDevice, saveDevice } from '../printers'
import { brandName } from '../seed/printers'
import { area } from '../service'

/** Cloud label printers, each with its label. */
export default area(({ main }) => {
  main.get('/printer/labelDetail/', ({ fields, merchant }) =>
    deviceOf(printingOf(merchant).labels, fields.id),
  )
  main.post('/printer/labelSubmit/', ({ fields, merchant }) => {
    const { labels } = printingOf(merchant)
    checkNumbers(labels, fields)
    const { printer_id: _printer, size = '', show_price = '', custom_text = '', ...sent } = recordOf(fields)
    const printer = saveDevice(merchant, labels, {
      platform_name: brandName(fields.platform ?? ''),
      printer_status: 'online',
      ...sent,
    } as unknown as LabelPrinter)
    const tpl = { id: printer.tpl?.id ?? printingOf(merchant).nextId++, printer_id: printer.id }
    printer.tpl = { ...tpl, size, show_price, custom_text: custom_text || 'null' }
    return printer.id
  })
  main.get('/printer/labelDelete/', ({ fields, merchant }) =>
    removeDevice(printingOf(merchant).labels, fields.id),
  )
})
