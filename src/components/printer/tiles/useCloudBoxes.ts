/*
 * Loads the cloud boxes of one kind, hands the rows over without waiting for their states, and
 * writes each state into its row when the answer comes.
 */
import { reactive } from 'vue'
import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { COULD_TYPE_A4, COULD_TYPE_CARD } from '@/lib/const/printer'
import { usePrinterStore } from '@/store/modules/printer'
import type { CloudBox } from '@/types/printer'
import { useNewDevice } from '../brands/useNewDevice'
import { useDevices } from './useDevices'

const types = { a4: COULD_TYPE_A4, card: COULD_TYPE_CARD }

/** The merchant's cloud boxes of one kind, for a `DeviceCard`. */
export function useCloudBoxes(kind: keyof typeof types) {
  const router = useRouter()
  const printer = usePrinterStore()
  const type = types[kind]
  const { addBox } = useNewDevice({ page: 'printerCloudForm', given: { type: kind } })

  /** The list of boxes comes without their states. */
  async function askStatus(box: CloudBox) {
    try {
      const states = await printer.getCloudStatus({ id: box.id, type })
      // A box that the answer leaves out, or gives an empty state, counts as offline. After a
      // failed request the row keeps what it had.
      box.printer_status = states?.[box.id] || 'offline'
    } catch (error) {
      showFailure(error)
    }
  }

  const boxes = useDevices(async () => {
    // The states arrive after the rows are handed over; written to the plain objects, they would
    // not make Vue draw again.
    const rows = reactive(await printer.getCloudList(type))
    rows.forEach(askStatus)
    return rows
  })

  const openBox = ({ id }: CloudBox) => router.push(pageInput('printerCloudForm', { id, type: kind }))
  const nameOf = ({ box_name }: CloudBox) => box_name || '云盒'

  return { boxes, openBox, addBox, nameOf }
}
