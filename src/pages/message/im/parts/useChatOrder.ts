import { computed, ref, watch, type Ref } from 'vue'
import { fullOrderId } from '@/api/orderRoot'
import { isByCustomer } from '@/components/message/data/formatUser'
import { loadOrderDetail } from '@/components/order/detail/loadOrderDetail'
import { useBusEvent } from '@/composables/useBusEvent'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { useMissed } from '@/composables/useMissed'
import type { ChatMessage } from '@/types/im'
import type { OrderDetail } from '@/types/orderDetail'
import type { Failure } from '@/types/reply'
import type { ChatInput } from './useCustomer'

/** The order that a chat is about: named by the customer's messages, or by the page that opened the chat. */
export function useChatOrder(
  msgList: Ref<ChatMessage[]>,
  isAnswered: Ref<boolean>,
  customer: Ref<ChatInput>,
) {
  const orderId = ref('')
  const fullIdOf = ({ order_id, channel_tag }: Partial<ChatMessage>) =>
    fullOrderId(order_id, channel_tag || customer.value.channel_tag)

  // Once a message has named the order, it stays: older messages that load later may be about another one.
  let isNamed = false
  watch([msgList, isAnswered], () => {
    if (isNamed) return
    const ids = msgList.value.filter(isByCustomer).map(fullIdOf)
    const named = ids.find(Boolean)
    isNamed = !!named
    if (named) orderId.value = named
    else if (isAnswered.value) orderId.value = fullIdOf(customer.value)
  })

  async function ask(): Promise<OrderDetail | undefined> {
    if (!orderId.value) return
    try {
      return await loadOrderDetail({ orderId: orderId.value })
    } catch (error) {
      // The service has refused: the order hasn't reached it yet, or belongs to a shop that the account doesn't have.
      // Or it is only busy, so what is known stays.
      if ((error as Failure).errno === undefined) throw error
      return load.data
    }
  }
  const load = useLoad(ask, () => orderId.value)
  // The order may have been confirmed meanwhile, or be on its way.
  const renew = () => void load.load()
  useBusEvent('refreshOrder', renew)
  useFresh(renew)
  useMissed(renew)

  const order = computed(() => load.data)
  const tailNum = computed(() => String(order.value?.secret_phone ?? '').slice(-4))
  return { orderId, order, tailNum }
}
