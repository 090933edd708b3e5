import { $toast } from '@/utils/toast'
import { getMsg } from './data/msgCenter'

/** Pins a conversation, or unpins it, and toasts the result; rejects when the service refuses. */
export async function setMsgTop(userId: number, isTop: 0 | 1) {
  const im = await getMsg()
  await im.setTop(userId, isTop)
  $toast(`已${isTop ? '设置' : '取消'}会话置顶`)
}
