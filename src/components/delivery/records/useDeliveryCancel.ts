/*
 * Cancels one delivery on the back end that its id belongs to. Depending on the record's flags,
 * the user first picks a reason, reads a notice of the costs, or answers a plain question. The
 * cancel request comes last, so a rejection in any earlier step means that nothing is cancelled.
 */
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { submitChange } from '@/components/order/changeOrder'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'
import { pickOne } from '@/composables/pickers'
import type { CancelNotice, DeliveryRecord } from '@/types/delivery'
import type { CancelReason } from '@/types/order'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $loading, underMask } from '@/utils/toast'

/** Cancels a single delivery. */
export function useDeliveryCancel() {
  const { confirmCancel } = useOrderAnswers()

  /** Asks for one of the cancel reasons that the courier company accepts. */
  async function deliveryCancelReason({ id, logistic_tag: tag }: DeliveryRecord) {
    const { baseUrl, orderId: delivery_id } = orderRoot(id)
    const path = `${baseUrl}/delivery/cancelReason/`
    // When the user has moved to another page before the reasons arrive, no picker opens over that
    // page.
    const reasons = listOf((await whileHere($api.call<CancelReason[]>(path, { tag, delivery_id }))).data)
    // The picker gets only the names and answers with the row's index as text. Key "0" therefore
    // leads back to the first reason, whose `value` the caller needs.
    const { key } = await pickOne({ title: '取消原因', itemData: reasons.map(({ name }) => name) })
    return reasons[Number(key)]!
  }

  /** Shows what cancelling costs the merchant. Resolves if the user still wants to cancel. */
  async function preCancel(id: string, baseUrl: string) {
    $loading.open()
    const asked = $api.call<CancelNotice[]>(`${baseUrl}/delivery/preCancel/`, { id })
    // `finally` hangs on the request itself, inside `whileHere`, so the loading sign goes away
    // when the request fails as well.
    const { data: datas } = await whileHere(asked.finally($loading.close))
    // Only 确定取消 answers the sheet. 暂不取消 closes it with "cancel", and `cancelDelivery` then stops
    // before its request.
    return openSheet<void>((sheet) => ({
      title: '取消提醒',
      component: () => import('./CancelNotice.vue'),
      options: {
        datas,
        buttons: [
          { text: '暂不取消', cb: () => sheet.close('cancel') },
          { text: '确定取消', class: 'primary', cb: () => sheet.answer() },
        ],
      },
      showFooter: true,
    }))
  }

  /** Resolves with the text for the toast, once the delivery is cancelled. */
  async function cancelDelivery(record: DeliveryRecord) {
    const { baseUrl, orderId: id } = orderRoot(record.id)
    // The change is recorded under the full order id, while the request carries the delivery id
    // without its prefix: "e87101" is sent as "87101".
    const cancel = (fields: Record<string, string | number>) =>
      underMask(() => submitChange(record.order_id, () => confirmCancel(baseUrl, { id, ...fields })))
    // A required reason goes before the notice: a record with both flags never shows what
    // cancelling costs. A reason with value 4 is sent as "customer-4".
    if (record.is_cancel_reason) {
      const { value } = await deliveryCancelReason(record)
      await cancel({ tag: record.logistic_tag, code: `customer-${value}` })
      return '取消成功'
    }
    if (record.is_pre_cancel === 1) await preCancel(id, baseUrl)
    else await $confirmNew({ message: '确定将取消当前配送么?' })
    await cancel({})
    return '操作成功'
  }

  return { preCancel, cancelDelivery }
}
