import { useRouter } from 'vue-router'
import { useLink } from '@/composables/useLink'
import { IM_SOURCE_OWN } from '@/lib/const/im'
import { level } from '@/styles/tokens'
import type { ChatMessage } from '@/types/im'
import type { PushPayload } from '@/types/push'
import { isAddress } from '@/utils/link'
import { player } from '@/utils/player'
import { Popup, type PopupObject } from '@/utils/popup'
import MessageNotify from './MessageNotify.vue'

/** The one on screen: the next takes its place. */
let card: PopupObject | undefined

/** What a new chat message leads to. */
export function useMessageNotice() {
  const router = useRouter()
  const { openLink } = useLink()

  /** Opens what the push names, and tells the chat page who writes. */
  async function openPush({ path = '' }: PushPayload, message: Partial<ChatMessage>, source: string) {
    if (!path || isAddress(path)) return openLink(path, { login: true })
    const { real_name, channel_tag, channel_name, tail_num, order_id, gender } = message
    const facts = { name: real_name, channel_tag, channel_name, tail_num, order_id, gender, source }
    const texts = Object.entries(facts).map(([name, value]) => [name, String(value ?? '')])
    await router.push(`${path}${path.includes('?') ? '&' : '?'}${new URLSearchParams(texts)}`)
  }

  /** The staff have the conversation before them. */
  function isOnShow({ user_id }: Partial<ChatMessage>) {
    const { path, query } = router.currentRoute.value
    return path.startsWith('/message/') && Number(query.user_id) === Number(user_id)
  }

  /** Shows a customer's message, or a notice, over the page on show; a tap opens its conversation. */
  function topNotify(message: Partial<ChatMessage>, payload: PushPayload) {
    if (Number(message.msg_source) <= IM_SOURCE_OWN || !player.checkPlay('im') || isOnShow(message)) return
    card?.destroy()
    // Whoever gets there otherwise needs it no more.
    const endWatch = router.afterEach(() => isOnShow(message) && shown.destroy())
    const shown = Popup.new({
      component: MessageNotify,
      options: { message },
      position: 'notify-top',
      closeOnTouchmove: true,
      autoClose: true,
      zIndex: level.notice,
      onEnd: endWatch,
      events: {
        closed: () => {
          shown.destroy()
          void openPush(payload, message, 'notify')
        },
      },
    })
    shown.show()
    card = shown
  }

  return { openPush, topNotify }
}
