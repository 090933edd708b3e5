import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { submitChange } from '@/components/order/changeOrder'
import { useScan } from '@/components/scan/useScan'
import { sendFrom } from '@/composables/sendButtons'
import { level } from '@/styles/tokens'
import type { Courier } from '@/types/courier'
import type { DeliveryRecord } from '@/types/delivery'
import { listOf } from '@/utils/data'
import { getQueryVariable } from '@/utils/link'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'

/** The back end for requests about a delivery, and the fields that identify the delivery. */
function deliveryFields({ id, logistic_tag: tag }: DeliveryRecord) {
  const { baseUrl, orderId: delivery_id } = orderRoot(id)
  return { baseUrl, fields: { tag, delivery_id } }
}

/** Whether a certain courier can be appointed to a delivery that is under way. */
export async function mayAppoint(record: DeliveryRecord) {
  const { baseUrl, fields } = deliveryFields(record)
  return !!(await $api.call(`${baseUrl}/appoint/rights/`, fields)).data
}

/** The couriers who could take a delivery, or the one whose `code` was scanned. */
async function appointDispatcher(record: DeliveryRecord, code = '') {
  const { baseUrl, fields } = deliveryFields(record)
  const path = `${baseUrl}/appoint/dispatcher/`
  return listOf((await $api.call<Courier[]>(path, { code, ...fields }, 'get')).data)
}

/** Appoints the courier to the delivery. Without a courier, the courier company chooses one. */
function appointDispatcherPost(record: DeliveryRecord, { id = 0, name = '', phone = '' }: Partial<Courier>) {
  const { baseUrl, fields } = deliveryFields(record)
  const courier = { dispatcher_id: id, dispatcher_name: name, dispatcher_phone: phone }
  return submitChange(record.order_id, () =>
    $api.call(`${baseUrl}/dispatcher/post/`, { ...fields, ...courier }),
  )
}

async function confirmAppoint(record: DeliveryRecord, courier?: Courier) {
  if (!courier) throw { message: '请选择配送员' }
  await appointDispatcherPost(record, courier)
  $toast('订单追加成功')
  return true
}

/** Appoints a certain courier to a delivery that is under way. */
export function useAppointment() {
  const { startScan } = useScan()

  /** How a courier is appointed, by the tag of the courier company. Each function answers whether it was done. */
  const ways: Record<string, (record: DeliveryRecord) => Promise<boolean | undefined>> = {
    async shunfeng(record) {
      await appointDispatcherPost(record, {})
      $toast('派单成功')
      return true
    },

    dada: (record) =>
      openSheet<boolean>((sheet) => {
        const { confirm, beforeClose } = sendFrom(sheet, (courier?: Courier) =>
          confirmAppoint(record, courier),
        )
        return {
          component: () => import('./AppendCourier.vue'),
          options: { ask: () => appointDispatcher(record) },
          events: { confirm, close: () => void beforeClose().then(() => sheet.close('cancel')) },
          showHeader: false,
          beforeClose,
          zIndex: level.drawerAbove,
        }
      }),

    async bingex(record) {
      const { code: text } = await startScan({ tips: '对准闪送员二维码' })
      const code = getQueryVariable(text, 'CUIDCode')
      if (!code) return void $toast('无效码')
      return underMask(async () => {
        const [courier] = await appointDispatcher(record, code)
        return confirmAppoint(record, courier)
      })
    },
  }

  return { bindAppoint: async (record: DeliveryRecord) => ways[record.logistic_tag]?.(record) }
}
