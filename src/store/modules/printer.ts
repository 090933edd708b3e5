import { defineStore } from 'pinia'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { $toast } from '@/utils/toast'

/** A printer or cloud box that can print an order. */
export interface PrintTarget {
  id: number | string
  /** "wifi": a cloud ticket printer, "box": a cloud box. */
  module: string
  title: string
  /** A short badge. */
  module_name?: string
}

interface PrintJob {
  /** The full order id. */
  id: string
  printer_id: number | string
}

/** Calls the service's printing endpoints. */
export const usePrinterStore = defineStore('printer', () => {
  /** The targets of the shop that serves an order. */
  async function shopPrinterList(id: string) {
    const { baseUrl, orderId } = orderRoot(id)
    const { data } = await $api.call<PrintTarget[]>(
      `${baseUrl}/printer/shopPrinterList/`,
      { id: orderId },
      'get',
    )
    return data ?? []
  }

  async function send(path: string, { id, printer_id }: PrintJob) {
    const { baseUrl, orderId } = orderRoot(id)
    await $api.call(`${baseUrl}/printer/${path}/`, { id: orderId, printer_id }, 'get')
    $toast('成功发送打印任务')
  }
  const print = (job: PrintJob) => send('print', job)
  const cloudBoxPrint = (job: PrintJob) => send('cloudBoxPrint', job)

  return { shopPrinterList, print, cloudBoxPrint }
})
