import { useRouter } from 'vue-router'
import { useLink } from '@/composables/useLink'
import type { ChatMessage } from '@/types/im'
import type { PushPayload } from '@/types/push'
import { isAddress } from '@/utils/link'

/** What a new chat message leads to. */
export function useMessageNotice() {
  const router = useRouter()
  const { openLink } = useLink()

  /** Opens what the push names, and tells the chat page who writes. */
  async function openPush({ path = '' }: PushPayload, message: ChatMessage, source: string) {
    if (!path || isAddress(path)) return openLink(path, { login: true })
    const { real_name, channel_tag, channel_name, tail_num, order_id, gender } = message
    const facts = { name: real_name, channel_tag, channel_name, tail_num, order_id, gender, source }
    const texts = Object.entries(facts).map(([name, value]) => [name, String(value ?? '')])
    await router.push(`${path}${path.includes('?') ? '&' : '?'}${new URLSearchParams(texts)}`)
  }

  return { openPush }
}
