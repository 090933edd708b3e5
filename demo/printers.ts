import type { PrinterStatus } from '@/types/printer'
import { found, refuse } from './reply'
import { seedPrinting, type PrintJob } from './seed/printers'
import { recordOf, type Fields } from './service'
import { seconds } from './time'
import type { Merchant } from './world'

type Id = number | string

interface Device {
  id: Id
  machine_code: string
  number: number
  shop_id: unknown
  printer_status?: PrinterStatus
}

export const printingOf = (merchant: Merchant) => merchant.part(seedPrinting)

/** A device by its id, which may come as text. */
export const deviceOf = <Each extends { id: Id }>(devices: Each[], id: Id = '') =>
  found(
    devices.find((device) => String(device.id) === String(id)),
    '打印机不存在',
  )

/** Whether a device prints for a shop. "0" or nothing stands for all shops. */
export const serves = ({ shop_id }: Pick<Device, 'shop_id'>, shop: Id) => {
  const ids = String(shop_id).split(',')
  return ids.includes('0') || ids.includes('') || ids.includes(String(shop))
}

/** Prints a job, or refuses if the device can't print. */
export function print(merchant: Merchant, device: Device, job: Omit<PrintJob, 'device' | 'copies' | 'at'>) {
  if (device.printer_status === 'offline') throw refuse('打印机离线，请检查电源和网络')
  if (device.printer_status === 'paper') throw refuse('打印机缺纸，请装纸后重试')
  const { jobs } = printingOf(merchant)
  jobs.push({ ...job, device: device.id, copies: Number(device.number) || 1, at: seconds() })
}

/** A device for its form. Its status can change meanwhile, so only lists and status calls have it. */
export function formOf<Each extends Device>(devices: Each[], id?: Id) {
  const { printer_status: _status, ...record } = deviceOf(devices, id)
  return record
}

/** Saves what a form sent, in `devices`. A device needs a number and a name, and can be bound only once. */
export function saveDevice<Each extends Device>(merchant: Merchant, devices: Each[], fields: Fields) {
  const { id, machine_code, print_name, box_name } = fields
  if (!machine_code || !(print_name || box_name)) throw refuse('请填写编号和名称')
  const isTaken = devices.some((each) => each.machine_code === machine_code && String(each.id) !== id)
  if (isTaken) throw refuse('该设备已被绑定')
  const isKnown = Number(id) > 0
  const device = isKnown
    ? deviceOf(devices, id)
    : ({ id: printingOf(merchant).nextId++, printer_status: 'online' } as Each)
  Object.assign(device, recordOf(fields), { id: device.id, printer_status: device.printer_status })
  if (!isKnown) devices.push(device)
  return device
}

export function removeDevice<Each extends { id: Id }>(devices: Each[], id?: Id) {
  devices.splice(devices.indexOf(deviceOf(devices, id)), 1)
}
