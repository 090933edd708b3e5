import { computed, ref, watch, type Ref } from 'vue'
import { fullOrderId } from '@/api/orderRoot'
import { isByCustomer } from '@/components/message/data/formatUser'
import { useMissed } from '@/components/message/useMissed'
import { loadOrderDetail } from '@/components/order/detail/loadOrderDetail'
import { useBusEvent } from '@/composables/useBusEvent'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import type { ChatMessage } from '@/types/im'
import type { ChatInput } from './useCustomer'

/** The order that a conversation is about: what the customer writes names it, or whoever has opened the page. */
export function useChatOrder(
  msgList: Ref<ChatMessage[]>,
  isAnswered: Ref<boolean>,
  customer: Ref<ChatInput>,
) {
  const orderId = ref('')
  const fullIdOf = ({ order_id, channel_tag }: Partial<ChatMessage>) =>
    fullOrderId(order_id, channel_tag || customer.value.channel_tag)

  // It stays when older messages come, which may be about another one.
  let isNamed = false
  watch([msgList, isAnswered], () => {
    if (isNamed) return
    const ids = msgList.value.filter(isByCustomer).map(fullIdOf)
    const named = ids.find(Boolean)
    isNamed = !!named
    if (named) orderId.value = named
    else if (isAnswered.value) orderId.value = fullIdOf(customer.value)
  })

  const load = useLoad(
    async () => (orderId.value ? loadOrderDetail({ orderId: orderId.value }) : undefined),
    () => orderId.value,
  )
  // Meanwhile it may have been confirmed, or be on its way.
  const renew = () => void load.load()
  // One that can't be had would be told about with every order that comes.
  useBusEvent('refreshOrder', () => load.data && renew())
  useFresh(renew)
  useMissed(renew)

  const order = computed(() => load.data)
  const tailNum = computed(() => String(order.value?.secret_phone ?? '').slice(-4))
  return { orderId, order, tailNum }
}
