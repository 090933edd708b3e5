import { orderRoot } from '@/api/orderRoot'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'
import { goOnWith, isChanging, submitChange } from '@/components/order/changeOrder'
import type { DispatchContext, RunningDelivery } from '@/types/delivery'
import { onThisView } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { $toast, ownMask } from '@/utils/toast'
import { getContext } from './context'
import { agree } from './questions'
import type { Dispatch } from './useDispatch'

/** Adds a tip for couriers who were already called, or cancels them. */
export function useRunningDeliveries(dispatch: Dispatch) {
  const { orderId: order } = dispatch
  const { addTipByDelivery, confirmCancel } = useOrderAnswers()

  /** The list may be out of date: a change got no answer, and reloading failed too. */
  let isOld = false

  /** Reloads the dispatch. It shows the order's latest state, so the next change needn't wait for the order list. */
  async function renew() {
    isOld = !(await dispatch.load())
    if (!isOld) goOnWith(order)
  }

  async function onDeliveryAddTip(delivery: RunningDelivery) {
    if (isOld) return renew()
    try {
      const { data } = await addTipByDelivery(delivery, order)
      delivery.tip = Number(delivery.tip ?? 0) + data.tip
      delivery.has_tip = 1
      goOnWith(order)
      $toast('小费添加成功')
    } catch (how) {
      // Without an answer, the tip may have been paid all the same.
      if (isChanging(order)) await renew()
      throw how
    }
  }

  async function onDeliveryCancel({ id, name }: RunningDelivery) {
    const hasAccepted = ({ wait_pickup_logistic }: DispatchContext = {}) =>
      !!wait_pickup_logistic?.some((each) => each.id === id)
    const isShown = hasAccepted(dispatch.deliveryDetail)
    await agree('确认取消当前配送吗？')
    const isHere = onThisView()
    const underMask = ownMask()
    // The courier may have accepted since the list was loaded: to call him off can cost money.
    if (!isShown && hasAccepted(await underMask(() => getContext(order, 1)))) {
      if (!isHere()) return $toast(`“${name}”已接单，配送未取消`)
      await agree(`“${escapeText(name)}”已接单，确认取消当前配送吗？`)
    }
    const { baseUrl, orderId } = orderRoot(id)
    if (isChanging(order)) await renew()
    try {
      await underMask(() => submitChange(order, () => confirmCancel(baseUrl, { id: orderId })))
      $toast(`${name}配送取消成功`)
    } finally {
      await renew()
    }
  }

  return { onDeliveryAddTip, onDeliveryCancel }
}
