import { onBeforeRouteLeave, onBeforeRouteUpdate } from 'vue-router'
import type { ReadConversation } from '@/types/im'
import { service } from '@/utils/service'
import { getMsg } from '../data/msgCenter'

/** Who leaves a conversation has read what came, also when another one takes its place. */
export function useReadWhenLeft(conversation: () => ReadConversation | undefined) {
  async function markRead() {
    const read = conversation()
    // A page is also left because the login has ended.
    if (!read || !service.isLogin()) return
    const im = await getMsg()
    await im.readMsg(read)
  }
  // What the service hasn't heard of stays unread.
  const leave = () => void markRead().catch(() => {})
  onBeforeRouteLeave(leave)
  onBeforeRouteUpdate(leave)
}
