import { fullOrderId, orderRoot } from '@/api/orderRoot'
import { useOrderAnswers, type ReasonList } from '@/components/order/answers/useOrderAnswers'
import type { OrderEvent } from '@/types/delivery'

/** The "e" of the second back end may stand before one of the two ids only. */
const orderOf = ({ id = '', order_id }: OrderEvent) =>
  fullOrderId(order_id, orderRoot(id).isEleme ? 'eleme' : '')

/** Answers a customer's cancel or refund request in the sheet with the order's history; `close` closes it. */
export function useCancelRequest(close: () => void) {
  const answers = useOrderAnswers()

  return {
    /** `status`: 1 agrees to all that was asked for, 3 to a refund only. */
    async agreeCancel({ status = 1, item }: { status?: 1 | 3; item: OrderEvent }) {
      const { id = '', source_cancel_id: refund_id = '' } = item
      const fields = { id, refund_id }
      if (await answers.agreeCancel({ orderId: orderOf(item), status, seen: item, fields })) close()
    },

    async agreeRefuse({ item, flag }: { item: OrderEvent; flag: ReasonList }) {
      await answers.refuseCancel({ id: orderOf(item) }, flag)
      close()
    },
  }
}
