import { showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'
import type { RunningDelivery } from '@/types/delivery'
import { eventBus } from '@/utils/eventBus'
import { $toast } from '@/utils/toast'
import { agrees } from './questions'
import type { Dispatch } from './useDispatch'

/** Couriers who were called for the order before. */
export function useRunningDeliveries({ orderId, load }: Dispatch) {
  const { addTipByDelivery, confirmCancel } = useOrderAnswers()
  /** Its card shows the couriers too. */
  const tellList = () => eventBus.$emit('resetOrder', { id: orderId })

  async function onDeliveryAddTip(delivery: RunningDelivery) {
    try {
      const { data } = await addTipByDelivery(delivery)
      delivery.tip = Number(delivery.tip ?? 0) + data.tip
      delivery.has_tip = 1
      $toast('小费添加成功')
      tellList()
    } catch (error) {
      showFailure(error)
    }
  }

  async function onDeliveryCancel({ id, name }: RunningDelivery) {
    if (!(await agrees('确认取消当前配送吗？'))) return
    const { baseUrl, orderId } = orderRoot(id)
    await confirmCancel(baseUrl, { id: orderId })
    $toast(`${name}配送取消成功`)
    tellList()
    await load()
  }

  return { onDeliveryAddTip, onDeliveryCancel }
}
