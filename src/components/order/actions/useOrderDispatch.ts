import { useRouter } from 'vue-router'
import { orderRoot } from '@/api/orderRoot'
import { knownFrom } from '@/components/delivery/dispatch/knownCouriers'
import { agreeToCancel, type SeenOrder } from '@/components/delivery/dispatch/lastLook'
import { callCouriers } from '@/components/delivery/dispatch/useDispatchEntry'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'
import { above0 } from '@/components/order/card/orderFacts'
import { goOnWith, submitChange } from '@/components/order/changeOrder'
import { pageInput } from '@/composables/pageInput'
import { isCalled } from '@/lib/const/order'
import type { Order } from '@/types/order'
import type { Failure } from '@/types/reply'
import { nowDateSubscribe } from '@/utils/date'
import { $confirmNew } from '@/utils/dialog'
import { highlight } from '@/utils/markup'
import { $toast, ownMask } from '@/utils/toast'

/** Puts "出餐失败" before the reason of a failure. A cancelled request has no reason and stays as it is. */
function failReport(failure: Failure): never {
  const { errno, message = '' } = failure ?? {}
  throw errno === undefined ? failure : { errno, message: `出餐失败 ${message}` }
}

/** Questions and checks before couriers are called or cancelled, or an order is changed: the same on every screen. */
export function useOrderDispatch() {
  const router = useRouter()
  const { orderConfirmDialog, confirmCancel } = useOrderAnswers()
  const { openConfirmInput } = useDeliveryPickers()

  /**
   * Whether couriers can be called now. The meal may have to be reported first. If a booker (预定人) has passed the
   * order on, the booker may have to approve photos. `order` gives the latest record, `reportMeal` tells whether the
   * meal was reported.
   */
  async function extraOrderConfirm(
    order: () => Order,
    reportMeal: () => Promise<boolean | undefined>,
  ): Promise<boolean> {
    const { id, show_meal_confirm, order_transfer } = order()
    if (Number(show_meal_confirm) === 1) {
      await orderConfirmDialog({
        text: `当前订单${highlight('未进行出餐上报')}，直接配送会导致回传失败，建议出餐上报后在进行配送呼叫`,
        confirmBtn: '出餐上报并发配',
      })
      if (!(await reportMeal().catch(failReport))) return false
      goOnWith(id)
      return extraOrderConfirm(order, reportMeal)
    }
    if (!above0(order_transfer?.is_order_media) || Number(order_transfer!.media_confirm_status) === 2)
      return true
    const text = `订单${highlight('返图未返图/审核中/审核异常')}，请查看返图状态，返图确认无误后可进行配送下单`
    await orderConfirmDialog({ type: 'alert', text })
    return false
  }

  return {
    /** Like `extraOrderConfirm`, but first asks a question if the order is a reservation for another day. */
    async mayDispatch(order: () => Order, reportMeal: () => Promise<boolean | undefined>) {
      if (above0(order().is_subscribe) && !nowDateSubscribe(order())) {
        await $confirmNew({ message: '当前订单非当日预约单，请确认是否要继续发单？' })
      }
      return extraOrderConfirm(order, reportMeal)
    },

    /** Cancels all deliveries of an order. */
    async cancelDeliveries(order: SeenOrder, question: string) {
      const { baseUrl, orderId: order_id } = orderRoot(order.id)
      const agree = agreeToCancel(order)
      await $confirmNew({ title: question })
      const underMask = ownMask()
      await agree()
      await underMask(() => submitChange(order.id, () => confirmCancel(baseUrl, { order_id })))
      $toast('配送全部取消成功')
    },

    /** Finishes an order that the customer has picked up. */
    async deliveryPicker({ id, need_pickup_code }: Pick<Order, 'id' | 'need_pickup_code'>) {
      const { baseUrl, orderId } = orderRoot(id)
      const fields: Record<string, string> = { id: orderId, logisticTag: 'picker' }
      if (need_pickup_code) {
        const { text } = await openConfirmInput({
          title: '自提完成确认',
          placeholder: '请填写自提码',
          tips: '需要和客人获取自提码，填写后可完成订单',
        })
        if (!text) return $toast('请输入自提码')
        fields.pickupCode = text
      } else await $confirmNew({ message: '确认自提完成当前订单吗？' })
      if (await callCouriers(id, `${baseUrl}/delivery/submit/`, fields)) $toast('配送下单成功')
    },

    /**
     * Opens the order form, after a warning if couriers were called: they don't get the changes. `mergedId`: the merged
     * order that the order belongs to, for which the form calls couriers.
     */
    async editOrder({ id, status }: Pick<Order, 'id' | 'status'>, mergedId?: string) {
      if (isCalled(status)) {
        const message = '订单已发配送，订单信息修改后无法同步给骑手，须重新下单。确定要修改吗?'
        await $confirmNew({ message })
      }
      await router.push(pageInput('orderForm', { orderId: id, mergedId, known: knownFrom({ status }) }))
    },
  }
}
