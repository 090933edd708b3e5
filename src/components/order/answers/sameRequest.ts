import { loadOrderDetail } from '@/components/order/detail/loadOrderDetail'
import type { Order } from '@/types/order'
import type { Failure } from '@/types/reply'
import { $toast } from '@/utils/toast'
import { orderChanged } from '../changeOrder'

const marks = ['cancel_status', 'after_service_type', 'source_cancel_id'] as const

/** What tells a customer's cancel or refund request from the next one, and from its own next stage. */
export type SeenRequest = Partial<Pick<Order, (typeof marks)[number]>>

const isMissing = (value: unknown) => value === undefined || value === null || value === ''

/**
 * The last check before a cancel or refund request is agreed to, inside `changeOrder` or `submitChange`. A colleague
 * may have answered on another phone: a yes to the return of the goods would then pay the refund before they are back.
 * If the order no longer has the request that the user has `seen`, the user is told, and all views read the order again.
 */
export async function isSameRequest(order: string, seen: SeenRequest) {
  const now: SeenRequest = await loadOrderDetail({ orderId: order }).catch((failure: Failure) => {
    // Only the look has failed, so nobody needs the warning that the order may have been changed.
    throw Object.assign(failure, { isUnsent: true })
  })
  const isSame = marks.every(
    (mark) => isMissing(seen[mark]) || isMissing(now[mark]) || String(seen[mark]) === String(now[mark]),
  )
  if (isSame) return true
  orderChanged(order)
  $toast('该申请已有变化，请核对后再处理')
  return false
}
