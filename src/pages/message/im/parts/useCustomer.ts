import { computed, ref, shallowRef, type Ref } from 'vue'
import { isByCustomer } from '@/components/message/data/formatUser'
import { getMsg } from '@/components/message/data/msgCenter'
import { setMsgTop } from '@/components/message/setMsgTop'
import { useSubmit } from '@/composables/useSubmit'
import type { ChatMessage, Conversation } from '@/types/im'

/** What the chat page is opened with; any of it can be missing. */
export interface ChatInput extends Partial<
  Pick<
    ChatMessage,
    | 'user_id'
    | 'msg_id'
    | 'shop_id'
    | 'channel_id'
    | 'channel_tag'
    | 'gender'
    | 'order_id'
    | 'is_top'
    | 'user_source_id'
    | 'open_receive_id'
    | 'session_id'
    | 'order_source_id'
  >
> {
  name?: string
}

const isFilled = ([, value]: [string, unknown]) => value !== undefined && value !== ''

/** The customer of a chat. What the page was opened with counts first, then what the phone knows, then the messages. */
export function useCustomer(input: ChatInput, msgList: Ref<ChatMessage[]>) {
  const userId = Number(input.user_id)
  const known = shallowRef<Partial<Conversation>>({})
  const filled = (facts: object) => Object.fromEntries(Object.entries(facts).filter(isFilled))
  const written = computed(() => msgList.value.find(isByCustomer))
  const customer = computed<ChatInput & { user_id: number }>(() => ({
    ...(written.value && { ...written.value, name: written.value.real_name }),
    ...filled(known.value),
    ...filled(input),
    user_id: userId,
  }))

  async function recall() {
    const im = await getMsg()
    known.value = (await im.getUser(userId)) ?? {}
  }
  void recall()

  /** Whether the conversation is pinned, once the user has changed that here. */
  const chosenTop = ref<boolean>()
  const isTop = computed(() => chosenTop.value ?? Number(known.value.is_top ?? input.is_top) > 0)
  const { submit } = useSubmit()

  /** Pins a conversation, or unpins it. If the service refuses, the button changes back. */
  const toggleTop = () =>
    submit(async () => {
      const wanted = !isTop.value
      chosenTop.value = wanted
      try {
        await setMsgTop(userId, wanted ? 1 : 0)
      } catch (error) {
        chosenTop.value = !wanted
        throw error
      }
    })

  return { customer, isTop, toggleTop }
}
