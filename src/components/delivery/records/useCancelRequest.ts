import { showFailure } from '@/api'
import { changeOrder } from '@/components/order/changeOrder'
import { useOrderAnswers, type ReasonList } from '@/components/order/answers/useOrderAnswers'
import { level } from '@/styles/tokens'
import type { OrderEvent } from '@/types/delivery'
import type { CancelReason } from '@/types/order'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import type { RecordsHost } from './useDeliveryRecords'

/** Answers a customer's request from the list of what happened to it. */
export function useCancelRequest({ close, update }: RecordsHost) {
  const answers = useOrderAnswers()

  function end() {
    close()
    update()
  }

  /** `status`: 1 agrees to all that was asked for, 3 to a refund only. */
  async function agreeCancel({ status = 1, item }: { status?: 1 | 3; item: OrderEvent }) {
    const { id = '', order_id = '', source_cancel_id: refund_id = '' } = item
    const orderId = id.startsWith('e') ? id : order_id
    if (await answers.agreeCancel({ orderId, status, fields: { id, refund_id } })) end()
  }

  async function send(orderId: string, { name, value }: CancelReason) {
    if (!name || !value) return void $toast('请选择原因')
    const refusal = { orderId, status: 2, type: value, content: name }
    return changeOrder(orderId, () => answers.requestCancelSubmit(refusal))
  }

  /** Asks why. After a failure the answer can be sent again at once. */
  const agreeRefuse = ({ item, flag }: { item: OrderEvent; flag: ReasonList }) =>
    openSheet<void>((sheet) => {
      let reason: CancelReason = { name: '', value: '' }
      async function confirm() {
        if (!(await send(item.order_id ?? '', reason))) return
        sheet.answer()
        $toast('已拒绝取消申请')
        end()
      }
      return {
        title: '拒绝取消',
        component: () => import('@/components/order/answers/OrderCancel.vue'),
        options: {
          flag,
          buttons: [
            { text: '取消', cb: () => sheet.close('cancel') },
            { text: '确认', class: 'primary', cb: () => void confirm().catch(showFailure) },
          ],
        },
        events: { checked: (chosen: CancelReason) => void (reason = chosen) },
        showFooter: true,
        zIndex: level.drawerAbove,
      }
    })

  return { agreeCancel, agreeRefuse }
}
