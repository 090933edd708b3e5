import { useRouter, type RouteLocation } from 'vue-router'
import { useLink } from '@/composables/useLink'
import { IM_SOURCE_OWN } from '@/lib/const/im'
import { level } from '@/styles/tokens'
import type { ChatMessage } from '@/types/im'
import type { PushPayload } from '@/types/push'
import { isAddress } from '@/utils/link'
import { player } from '@/utils/player'
import { Popup, type PopupObject } from '@/utils/popup'
import MessageNotify from './MessageNotify.vue'

/** The id of the customer, or of the service, whose conversation a page shows. */
const partnerIn = ({ path, query }: Pick<RouteLocation, 'path' | 'query'>) =>
  path.startsWith('/message/') && Number(query.user_id)

/** The notice on screen; a new one replaces it. */
let card: PopupObject | undefined

/** Shows new chat messages as notices, and opens the page that a push names. */
export function useMessageNotice() {
  const router = useRouter()
  const { openLink } = useLink()

  /**
   * Opens the page or address that the push names. The chat page is also told the sender's name, order and so on. It
   * takes the place of a chat that was opened in this way, too: only one that the user opened himself stays behind it.
   */
  async function openPush({ path = '' }: PushPayload, message: Partial<ChatMessage>, source: string) {
    if (!path || isAddress(path)) return openLink(path, { login: true })
    const { real_name, channel_tag, channel_name, tail_num, order_id, gender } = message
    const facts = { name: real_name, channel_tag, channel_name, tail_num, order_id, gender, source }
    const texts = Object.entries(facts).map(([name, value]) => [name, String(value ?? '')])
    const next = router.resolve(`${path}${path.includes('?') ? '&' : '?'}${new URLSearchParams(texts)}`)
    const shown = router.currentRoute.value
    const [sender, partner] = [next, shown].map(partnerIn)
    if (sender && sender === partner) return
    const { back } = window.history.state ?? {}
    if (!sender || !partner || !shown.query.source) await router.push(next)
    else if (back && partnerIn(router.resolve(back)) === sender) router.back()
    else await router.replace(next)
  }

  /** Whether the open page shows this conversation. */
  const isOnShow = ({ user_id }: Partial<ChatMessage>) =>
    partnerIn(router.currentRoute.value) === Number(user_id)

  /** Shows a new message of a customer or of the service over the open page; a tap opens its conversation. */
  function topNotify(message: Partial<ChatMessage>, payload: PushPayload) {
    if (Number(message.msg_source) <= IM_SOURCE_OWN || !player.checkPlay('im') || isOnShow(message)) return
    card?.destroy()
    // The notice goes when the user gets to the conversation in another way.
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
