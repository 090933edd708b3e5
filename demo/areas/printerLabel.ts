/*
 * Shows, saves and deletes label printers through the shared device functions, and keeps each
 * printer's layout in its `tpl`.
 */
import { formOf, printingOf, removeDevice, saveDevice } from '../printers'
import { area } from '../service'

/** Cloud label printers, each with the layout of its labels. */
export default area(({ main }) => {
  main.get('/printer/labelDetail/', ({ fields, merchant }) => formOf(printingOf(merchant).labels, fields.id))
  main.post('/printer/labelSubmit/', ({ fields, merchant }) => {
    // The layout fields are split off here, so only the rest reaches `saveDevice`.
    const { printer_id: _printer, size = '', show_price = '', custom_text = '', ...sent } = fields
    const printing = printingOf(merchant)
    const printer = saveDevice(merchant, printing.labels, sent)
    // A printer keeps its layout id when saved again, so the counter moves only for a first
    // layout.
    const tpl = { id: printer.tpl?.id ?? printing.nextId++, printer_id: printer.id }
    printer.tpl = { ...tpl, size, show_price, custom_text: custom_text || 'null' }
    return printer.id
  })
  main.get('/printer/labelDelete/', ({ fields, merchant }) =>
    removeDevice(printingOf(merchant).labels, fields.id),
  )
})
