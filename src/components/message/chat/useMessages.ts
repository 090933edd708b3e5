import { ref, shallowRef } from 'vue'
import type { ChatMessage } from '@/types/im'

/**
 * The messages of one conversation: at once what the phone has, then what the service adds, and from then on what comes
 * by push. Another `userId` begins anew. `anchor` is a message that the conversation is known to have; without one the
 * service is asked in any case.
 */
export function useMessages(userId: () => number | string, anchor: () => number | string | undefined) {
  /** Oldest first. A record is replaced when it changes. */
  const msgList = shallowRef<ChatMessage[]>([])
  /** Nothing older follows. */
  const isEnded = ref(false)
  /** The phone and the service were asked: an empty list means that there are none. */
  const isAnswered = ref(false)

  /** Fetches what is new. */
  async function load() {}
  /** Adds up to 20 older ones in front. */
  async function loadOlder() {}

  void userId
  void anchor
  return { msgList, isEnded, isAnswered, load, loadOlder }
}
