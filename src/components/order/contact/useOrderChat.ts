/*
 * Opens the chat with an order's customer in one of two ways. If the parent order has a jump
 * address, that link is opened and no conversation is requested. Otherwise the service is asked
 * for the conversation, the message centre receives it, and only then does the router go to the
 * chat page, with the conversation's fields in the query.
 */
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { getMsg } from '@/components/message/data/msgCenter'
import { pageInput } from '@/composables/pageInput'
import { useLink } from '@/composables/useLink'
import { API_IM } from '@/config/settings'
import type { ServiceConversation } from '@/types/im'
import type { OrderDetail } from '@/types/orderDetail'
import { whileHere } from '@/utils/layers'
import { underMask } from '@/utils/toast'

/** The fields of a conversation that the chat page needs. */
const chatQuery = (chat: ServiceConversation) => ({
  user_id: chat.id,
  channel_id: chat.channel_id ?? '',
  user_source_id: chat.source_id ?? '',
  open_receive_id: chat.open_receive_id ?? '',
  session_id: chat.session_id ?? '',
  order_source_id: chat.order_source_id ?? '',
  name: chat.name || chat.real_name || '',
  channel_tag: chat.channel_tag ?? '',
  channel_name: chat.channel_name ?? '',
  tail_num: chat.tail_num ?? '',
  msg_id: chat.last_msg_id ?? '',
  gender: chat.gender ?? 0,
  is_top: chat.is_top ?? 0,
})

/** Chat with an order's customer. */
export function useOrderChat() {
  // Has to be called during setup: `useRouter` injects, which no longer works inside `callChat`
  // after a tap.
  const router = useRouter()
  const { openLink } = useLink()

  /** `parent` is the merged order that contains this one, or the order itself. It tells how the chat is opened. */
  async function callChat(
    order: Pick<OrderDetail, 'id'>,
    parent: Pick<OrderDetail, 'channel_tag' | 'call_im_button'>,
  ) {
    const address = parent.call_im_button?.button_jump
    if (address) return openLink(address, { login: true })

    // The service gets the bare id, such as `7`, while the chat page below gets the full `e7`.
    const fields = { id: orderRoot(order.id).orderId, channel_tag: parent.channel_tag }
    const ask = async () => {
      const { data } = await $api.call<ServiceConversation>(`${API_IM}/App/CallIM/`, fields)
      const im = await getMsg()
      if (data) await im.receive({ type: 'initiate_chat', data })
      return data
    }
    const data = await whileHere(underMask(ask))
    if (!data) return
    await router.push(pageInput('messageIm', { ...chatQuery(data), order_id: order.id }))
  }

  return { callChat }
}
