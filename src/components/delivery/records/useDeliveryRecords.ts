import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { changeOrder } from '@/components/order/changeOrder'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'
import { level } from '@/styles/tokens'
import type { DeliveryAction, DeliveryFeeDetail, DeliveryRecord } from '@/types/delivery'
import { dial } from '@/utils/device'
import { $confirmNew } from '@/utils/dialog'
import { openSheet } from '@/utils/popup'
import { throttle } from '@/utils/timing'
import { $toast } from '@/utils/toast'
import { useAppointment } from './useAppointment'
import { useDeliveryCancel } from './useDeliveryCancel'
import { useExtraWeight } from './useExtraWeight'

/** The popup in which the records stand. */
export interface RecordsHost {
  /** The matter is settled. `data`: what the service answered to a payment. */
  close(data?: unknown): void
  /** The order or its deliveries have changed. */
  update(): void
}

/** What can be done about an order's deliveries. */
export function useDeliveryRecords({ close, update }: RecordsHost) {
  const { addTipByDelivery } = useOrderAnswers()
  const { cancelDelivery } = useDeliveryCancel()
  const { addWeightFee } = useExtraWeight()
  const { bindAppoint } = useAppointment()

  function end(text: string) {
    $toast(text)
    close()
    update()
  }

  async function doneOrder({ id, order_id }: DeliveryRecord) {
    await $confirmNew({ message: '确认完成当前订单配送吗？' })
    const { baseUrl, orderId } = orderRoot(order_id)
    const finish = () => $api.call(`${baseUrl}/delivery/finish/`, { id, order_id: orderId })
    if (await changeOrder(order_id, finish)) end('订单配送已完成')
  }

  async function deliveryGoodsReturn({ id }: DeliveryRecord) {
    await $confirmNew({ message: '确定将物品送回么?' })
    const path = `${orderRoot(id).baseUrl}/delivery/confirmGoodsReturn/`
    if (await changeOrder(id, () => $api.call(path, { id }))) $toast('操作成功')
  }

  /** The names by which the service's buttons call what they do. */
  const operations: Record<string, (record: DeliveryRecord) => unknown> = {
    async addTip(record) {
      const { data } = await addTipByDelivery(record)
      $toast('小费添加成功')
      close(data)
    },
    async cancelDelivery(record) {
      const text = await cancelDelivery(record)
      if (text) end(text)
    },
    addWeightFee: (record) =>
      addWeightFee(record, ({ data }) => {
        $toast('续重加价成功')
        close(data)
      }),
    async bindAppoint(record) {
      if (await bindAppoint(record)) close()
    },
    doneOrder,
    deliveryGoodsReturn,
    callPhone: ({ delivery_phone }) => dial(delivery_phone),
  }

  async function handle({ callback }: DeliveryAction, record: DeliveryRecord) {
    if (!Object.hasOwn(operations, callback)) return
    try {
      await operations[callback]!(record)
    } catch (error) {
      showFailure(error)
    }
  }

  /** How the price was made up. Without an answer nothing shows. */
  const deliveryFee = throttle(async (record: DeliveryRecord) => {
    const { id, order_id, logistic_tag, distance, weight } = record
    const [delivery, order] = [orderRoot(id), orderRoot(order_id)]
    const path = `${delivery.baseUrl || order.baseUrl}/delivery/getOrderDeliveryFeeDetail/`
    const query = { id: delivery.orderId, order_id: order.orderId, logistic_tag }
    const reply = await $api.call<DeliveryFeeDetail>(path, query, 'get').catch(() => undefined)
    if (!reply) return
    openSheet((sheet) => ({
      title: '费用明细',
      component: () => import('./DeliveryFee.vue'),
      options: { deliveryFee: { ...reply.data, distance, weight } },
      events: { close: () => sheet.close() },
      zIndex: level.delivery,
    })).catch(() => {})
  }, 500)

  return { handle, deliveryFee }
}
