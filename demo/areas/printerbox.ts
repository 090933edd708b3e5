/*
 * Lists, saves and deletes cloud boxes and tells their status, all on the merchant's `boxes`. The
 * paper and card boxes lie in that one list and differ by `type`, which is compared as a number
 * because requests send text.
 */
import { formOf, printingOf, removeDevice, saveDevice } from '../printers'
import { refuse } from '../reply'
import { area } from '../service'

/** Cloud boxes (打印云盒), which let office printers and card printers print orders. */
export default area(({ main }) => {
  main.post('/printerbox/getCloudBoxList/', ({ fields, merchant }) =>
    printingOf(merchant)
      .boxes.filter(({ type }) => Number(type) === Number(fields.type))
      .map(({ id }, _at, boxes) => formOf(boxes, id)),
  )
  main.post('/printerbox/getCloudDetail/', ({ fields, merchant }) =>
    formOf(printingOf(merchant).boxes, fields.id),
  )
  // Answers with an object from id to status, such as {"4": "online"}. An unknown id gives an
  // empty object, not a refusal.
  main.post('/printerbox/getCloudStatus/', ({ fields, merchant }) =>
    Object.fromEntries(
      printingOf(merchant)
        .boxes.filter(({ id }) => String(id) === fields.id)
        .map(({ id, printer_status }) => [id, printer_status]),
    ),
  )
  // The choice of printers is the same for any box number, but the number must be filled in.
  main.post('/printerbox/getCloudPrinter/', ({ fields }) => {
    if (!fields.machine_code) throw refuse('请先填写云盒编号')
    return [
      { printer_id: 'p1', value: '激光打印机 M30' },
      { printer_id: 'p2', value: '彩色喷墨 C8' },
    ]
  })
  main.post(
    '/printerbox/cloudSubmit/',
    ({ fields, merchant }) => saveDevice(merchant, printingOf(merchant).boxes, fields).id,
  )
  main.post('/printerbox/cloudDelete/', ({ fields, merchant }) =>
    removeDevice(printingOf(merchant).boxes, fields.id),
  )
})
