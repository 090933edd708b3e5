import { orderRoot } from '@/api/orderRoot'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'
import { changeOrder, goOnWith } from '@/components/order/changeOrder'
import type { RunningDelivery } from '@/types/delivery'
import { $toast } from '@/utils/toast'
import { agree } from './questions'
import type { Dispatch } from './useDispatch'

/** Couriers who were called for the order before. */
export function useRunningDeliveries({ orderId: order, load }: Dispatch) {
  const { addTipByDelivery, confirmCancel } = useOrderAnswers()

  async function onDeliveryAddTip(delivery: RunningDelivery) {
    const { data } = await addTipByDelivery(delivery, order)
    delivery.tip = Number(delivery.tip ?? 0) + data.tip
    delivery.has_tip = 1
    $toast('小费添加成功')
  }

  async function onDeliveryCancel({ id, name }: RunningDelivery) {
    await agree('确认取消当前配送吗？')
    const { baseUrl, orderId } = orderRoot(id)
    // The popup shows itself what has become of the order: it needs no list.
    goOnWith(order)
    if (!(await changeOrder(order, () => confirmCancel(baseUrl, { id: orderId })))) return
    $toast(`${name}配送取消成功`)
    await load()
  }

  return { onDeliveryAddTip, onDeliveryCancel }
}
