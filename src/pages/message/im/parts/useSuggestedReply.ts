import type { Ref } from 'vue'
import { showFailure } from '@/api'
import { IM_MSG_TYPE_TEXT } from '@/lib/const/im'
import { useImStore } from '@/store/modules/im'
import type { ChatMessage } from '@/types/im'
import { $toast, underMask } from '@/utils/toast'
import { wait } from '@/utils/timing'

const PAUSE = 500

/** Has the service suggest an answer to the newest message, if that is a text. It replaces what is in the `field`. */
export function useSuggestedReply(newest: () => ChatMessage | undefined, field: Ref<string>) {
  const im = useImStore()
  let isBusy = false

  return async function suggest() {
    if (isBusy) return $toast('您点击太快了！')
    const { msg_type, user_id = 0, channel_id = '', msg_content: content = '' } = newest() ?? {}
    if (Number(msg_type) !== IM_MSG_TYPE_TEXT) return
    isBusy = true
    const former = field.value
    try {
      const { data } = await underMask(() => im.getAiReplyData({ user_id, channel_id, content }))
      // The user may have left meanwhile, come back and gone on writing.
      if (field.value === former) field.value = data?.content ?? ''
    } catch (error) {
      showFailure(error)
    } finally {
      await wait(PAUSE)
      isBusy = false
    }
  }
}
