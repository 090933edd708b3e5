import { showFailure } from '@/api'
import { usePrinterStore } from '@/store/modules/printer'
import type { TicketPrinter } from '@/types/printer'

/** Asks each printer how it is. That it is online doesn't replace what the list says: it may be out of paper. */
export function askStatus(printers: Pick<TicketPrinter, 'id' | 'printer_status'>[] = []) {
  const { getPrinterStatus } = usePrinterStore()
  for (const { id } of printers) {
    getPrinterStatus(id).then((reply) => {
      const printer = printers.find((each) => String(each.id) === String(reply?.id))
      if (printer && reply?.status !== 'online') printer.printer_status = reply?.status
    }, showFailure)
  }
}
