/*
 * Adds a tip to a running delivery or cancels it; a tip is written into the given object, a
 * cancellation ends with `reload`.
 */
import { showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { useOrderAnswers } from '@/composables/order/useOrderAnswers'
import type { RunningDelivery } from '@/types/delivery'
import { $toast } from '@/utils/toast'
import { agrees } from './questions'

/** Couriers who were called for the order before. `reload` asks anew who could take it. */
export function useRunningDeliveries(reload: () => Promise<void>) {
  const { addTipByDelivery, confirmCancel } = useOrderAnswers()

  async function onDeliveryAddTip(delivery: RunningDelivery) {
    try {
      const { data } = await addTipByDelivery(delivery)
      // `Number` keeps a tip held as text from being joined: '2' and 3 give 5, not '23'.
      delivery.tip = Number(delivery.tip ?? 0) + data.tip
      delivery.has_tip = 1
      $toast('小费添加成功')
    } catch (error) {
      showFailure(error)
    }
  }

  async function onDeliveryCancel({ id, name }: RunningDelivery) {
    if (!(await agrees('确认取消当前配送吗？'))) return
    const { baseUrl, orderId } = orderRoot(id)
    // A rejection here goes to the caller and skips both toast and reload.
    await confirmCancel(baseUrl, { id: orderId })
    $toast(`${name}配送取消成功`)
    await reload()
  }

  return { onDeliveryAddTip, onDeliveryCancel }
}
