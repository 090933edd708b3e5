import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { useOrderAnswers, type ReasonList } from '@/components/order/answers/useOrderAnswers'
import { useOrderContact } from '@/components/order/contact/useOrderContact'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import { Popup } from '@/utils/popup'
import { $toast } from '@/utils/toast'

// What a card leaves to its page. It loads with the first tap.

export const { checkOrderGoods } = useOrderContact()

/** Adds a tip to the deliveries of one order, whose record takes over what the service answers. Answers whether that was done. */
export async function addTip(order: Order) {
  const { baseUrl, orderId: order_id } = orderRoot(order.id)
  const send = (tips: number) =>
    $api.call<Partial<Order>>(`${baseUrl}/delivery/tipsMulti/`, { order_id, tips })
  const reply = await useOrderAnswers()
    .openTipSheet({ send })
    .catch(() => undefined)
  if (!reply) return false
  $toast('小费添加成功')
  Object.assign(order, reply.data)
  return true
}

/** Refuses a cancel or refund request with a reason. Answers whether that was done. */
export const openCancel = ({ order, flag }: { order: Order; flag: ReasonList }) =>
  useOrderAnswers().refuseCancel(order, flag)

/** The service knows these answers. */
const remindAnswers = [
  { name: '订单已发出，请耐心等待', value: 'hasOut' },
  { name: '自定义回复', value: 'custom' },
]

/** Answers the customer's latest reminder, and then tells. */
export function openRemind(reminder: { remind_id: string; order_id: string }, done: () => void) {
  const popup = Popup.new({
    component: () => import('@/components/order/answers/OrderRemind.vue'),
    options: { orderId: reminder.order_id, id: reminder.remind_id, data: remindAnswers },
    events: { close: () => popup.destroy(), success: done },
    position: 'bottom',
    showHeader: true,
    title: '回复催单',
    showClose: true,
    closeOnClickOverlay: true,
    zIndex: level.drawer,
  })
  popup.show()
}
