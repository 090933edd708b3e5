import { onBeforeRouteLeave, onBeforeRouteUpdate } from 'vue-router'
import type { ReadConversation } from '@/types/im'
import { service } from '@/utils/service'
import { getMsg } from '../data/msgCenter'

/** Marks a conversation as read when the user leaves it, also for another conversation on the same page. */
export function useReadWhenLeft(conversation: () => ReadConversation | undefined) {
  async function markRead() {
    const read = conversation()
    // The page also closes when the login ends; then nothing can be marked.
    if (!read || !service.isLogin()) return
    const im = await getMsg()
    await im.readMsg(read)
  }
  // If the request fails, the messages stay unread.
  const leave = () => void markRead().catch(() => {})
  onBeforeRouteLeave(leave)
  onBeforeRouteUpdate(leave)
}
