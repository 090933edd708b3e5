import type { PrinterStatus } from '@/types/printer'
import { found, refuse } from './reply'
import { seedPrinting, type PrintJob } from './seed/printers'
import type { Fields } from './service'
import { seconds } from './time'
import type { Merchant } from './world'

type Id = number | string

interface Device {
  id: Id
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

/** Whether a device stands in a shop, or in all. */
export const serves = ({ shop_id }: Pick<Device, 'shop_id'>, shop: Id) => {
  const ids = String(shop_id).split(',')
  return ids.includes('0') || ids.includes('') || ids.includes(String(shop))
}

/** Puts a job on paper; a device that can't print refuses. */
export function print(merchant: Merchant, device: Device, job: Omit<PrintJob, 'device' | 'copies' | 'at'>) {
  if (device.printer_status === 'offline') throw refuse('打印机离线，请检查电源和网络')
  if (device.printer_status === 'paper') throw refuse('打印机缺纸，请装纸后重试')
  const { jobs } = printingOf(merchant)
  jobs.push({ ...job, device: device.id, copies: Number(device.number) || 1, at: seconds() })
}

/** What a form sent, without what every call carries. */
export function recordOf({ uuid: _uuid, v: _version, ...record }: Fields) {
  return record
}

/** A printer has a number and a name, and is bound once. */
export function checkNumbers(devices: { id: Id; machine_code: string }[], fields: Fields) {
  if (!fields.machine_code || !fields.print_name) throw refuse('请填写打印机编号和名称')
  const isTaken = devices.some(
    ({ id, machine_code }) => machine_code === fields.machine_code && String(id) !== fields.id,
  )
  if (isTaken) throw refuse('该打印机已被绑定')
}

/** Saves what a form sent: a new device gets an id, a known one keeps what the form left out. */
export function saveDevice<Each extends { id: Id }>(merchant: Merchant, devices: Each[], sent: Each) {
  if (Number(sent.id) > 0) return Object.assign(deviceOf(devices, sent.id), sent)
  const device = { ...sent, id: printingOf(merchant).nextId++ }
  devices.push(device)
  return device
}

export function removeDevice<Each extends { id: Id }>(devices: Each[], id?: Id) {
  devices.splice(devices.indexOf(deviceOf(devices, id)), 1)
}
