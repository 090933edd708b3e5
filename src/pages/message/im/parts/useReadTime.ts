import { computed, onActivated, onDeactivated, ref, watch, type Ref } from 'vue'
import { IM_SOURCE_OWN } from '@/lib/const/im'
import { useImStore } from '@/store/modules/im'
import type { ChatMessage } from '@/types/im'

/** These platforms don't report by themselves that a customer has read a message: the service has to ask. */
const ASKED = ['velmora', 'ridavovov']
const INTERVAL = 10_000

const isUnreadOwn = ({ msg_source, read_status }: ChatMessage) =>
  Number(msg_source) === IM_SOURCE_OWN && !(Number(read_status) > 0)

/** As long as the service doesn't know whether the message was read, it sends nothing or an empty list. */
const isTold = (data: unknown) => (data instanceof Object ? Object.keys(data).length > 0 : !!data)

/**
 * While the chat is on show, has the service check whether the newest answer was read. The mark itself comes
 * by push, as a read receipt.
 */
export function useReadTime(msgList: Ref<ChatMessage[]>) {
  const im = useImStore()
  const isShown = ref(true)
  onActivated(() => (isShown.value = true))
  onDeactivated(() => (isShown.value = false))

  const waiting = computed(() => {
    const message = isShown.value && msgList.value.findLast(isUnreadOwn)
    return message && ASKED.includes(message.channel_tag ?? '') ? message.id : 0
  })

  watch(
    waiting,
    (merchant_msg_id, _, onCleanup) => {
      if (!merchant_msg_id) return
      const { user_id } = msgList.value[0]!
      const timer = setInterval(async () => {
        const { data } = await im.getUserReadTime({ merchant_msg_id, user_id }).catch(() => ({ data: '' }))
        if (isTold(data)) clearInterval(timer)
      }, INTERVAL)
      onCleanup(() => clearInterval(timer))
    },
    { immediate: true },
  )
}
