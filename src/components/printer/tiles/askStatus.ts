import { showFailure } from '@/api'
import { usePrinterStore } from '@/store/modules/printer'
import type { TicketPrinter } from '@/types/printer'

/** Asks each printer for its state. "online" is ignored: the list may already say that the printer has no paper. */
export function askStatus(printers: Pick<TicketPrinter, 'id' | 'printer_status'>[] = []) {
  const { getPrinterStatus } = usePrinterStore()
  for (const { id } of printers) {
    getPrinterStatus(id).then((reply) => {
      const printer = printers.find((each) => String(each.id) === String(reply?.id))
      if (printer && reply?.status !== 'online') printer.printer_status = reply?.status
    }, showFailure)
  }
}
