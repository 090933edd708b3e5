/*
 * Turns the callback name on a service's button into an action on the delivery. `handle` looks the
 * name up in `operations`; the action asks the user where needed, sends its request through
 * `submitChange` under the order's id, and then tells the result. Most successes also close the
 * sheet, because its records are out of date by then. `deliveryFee` only reads, and shares the
 * same `submit`.
 */
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { isChanging, submitChange } from '@/components/order/changeOrder'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'
import { useSubmit } from '@/composables/useSubmit'
import { level } from '@/styles/tokens'
import type { DeliveryAction, DeliveryFeeDetail, DeliveryRecord } from '@/types/delivery'
import { dial } from '@/utils/device'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { useAppointment } from './useAppointment'
import { useDeliveryCancel } from './useDeliveryCancel'
import { addWeightFee } from './useExtraWeight'

/** Shows how the price of a delivery was made up. If that can't be loaded, nothing opens. */
async function showFee(record: DeliveryRecord) {
  const { id, order_id, logistic_tag, distance, weight } = record
  const [delivery, order] = [orderRoot(id), orderRoot(order_id)]
  // The prefix of the second back end may stand on one of the two ids only. With "87101" and
  // "e871" the delivery yields no base, so the order's is taken.
  const path = `${delivery.baseUrl || order.baseUrl}/delivery/getOrderDeliveryFeeDetail/`
  const query = { id: delivery.orderId, order_id: order.orderId, logistic_tag }
  // A failure becomes `undefined` here, so it ends on the next line instead of reaching `submit`
  // as an error.
  const reply = await whileHere($api.call<DeliveryFeeDetail>(path, query, 'get')).catch(() => undefined)
  if (!reply) return
  await openSheet((sheet) => ({
    title: '费用明细',
    component: () => import('./DeliveryFee.vue'),
    options: { deliveryFee: { ...reply.data, distance, weight } },
    events: { close: () => sheet.close() },
    zIndex: level.delivery,
  }))
}

/** The buttons of an order's deliveries. `close` closes the sheet that shows the deliveries. */
export function useDeliveryRecords(close: () => void) {
  const { addTipByDelivery } = useOrderAnswers()
  const { cancelDelivery } = useDeliveryCancel()
  const { bindAppoint } = useAppointment()

  // Runs only after an action has succeeded: a rejection skips it and leaves the records open,
  // unless `handle` closes them.
  function end(text: string) {
    $toast(text)
    close()
  }

  async function doneOrder({ id, order_id }: DeliveryRecord) {
    await $confirmNew({ message: '确认完成当前订单配送吗？' })
    const { baseUrl, orderId } = orderRoot(order_id)
    // The delivery id keeps its prefix here while the order id loses it: "e87101" goes with "871".
    const fields = { id, order_id: orderId }
    await submitChange(order_id, () => $api.call(`${baseUrl}/delivery/finish/`, fields))
    end('订单配送已完成')
  }

  // Unlike the other changes, this one leaves the records open after success, so it shows its
  // toast without `end`.
  async function deliveryGoodsReturn({ id, order_id }: DeliveryRecord) {
    await $confirmNew({ message: '确定将物品送回么?' })
    const path = `${orderRoot(id).baseUrl}/delivery/confirmGoodsReturn/`
    await submitChange(order_id, () => $api.call(path, { id }))
    $toast('操作成功')
  }

  /** What the service's buttons do, by the `callback` of the button. */
  const operations: Record<string, (record: DeliveryRecord) => unknown> = {
    async addTip(record) {
      await addTipByDelivery(record, record.order_id)
      end('小费添加成功')
    },
    async cancelDelivery(record) {
      end(await cancelDelivery(record))
    },
    async addWeightFee(record) {
      await addWeightFee(record)
      end('续重加价成功')
    },
    async bindAppoint(record) {
      // `bindAppoint` shows its own toast. It answers `undefined` for an unreadable code or a
      // company without a way to appoint, and the records then stay open.
      if (await bindAppoint(record)) close()
    },
    doneOrder,
    deliveryGoodsReturn,
    callPhone: ({ delivery_phone }) => dial(delivery_phone),
  }

  const { submit } = useSubmit()
  const handle = ({ callback }: DeliveryAction, record: DeliveryRecord) =>
    submit(async () => {
      try {
        // The name comes from the service, so only own keys count: "constructor" would otherwise
        // find an inherited function. Unknown names do nothing.
        if (Object.hasOwn(operations, callback)) await operations[callback]!(record)
      } catch (error) {
        // Without an answer the action may have been done, and these old records would offer it again.
        if (isChanging(record.order_id)) close()
        // Passed on so that `submit` still learns of the failure after the records are closed.
        throw error
      }
    })

  const deliveryFee = (record: DeliveryRecord) => submit(() => showFee(record))

  return { handle, deliveryFee }
}
