import { useRouter } from 'vue-router'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useBack, usePageEnd } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import { askYesNo } from '@/utils/dialog'
import { $toast } from '@/utils/toast'

/** Shared by all pages that start a task: a page opened again must not send what is still on its way. */
export const taskSubmit = useSubmit()

/** Sends a request that the service runs as a task. If no reply comes, the user is told to check "任务中心". */
export const startTask = (send: () => Promise<unknown>) => sendOrWarn(send, '任务中心')

/**
 * After a task has started, asks whether to open "任务中心"; if not, the page is left. With "push" the back button
 * leads from "任务中心" to the page again.
 */
export function useTaskStarted(open: 'push' | 'replace') {
  const router = useRouter()
  const back = useBack()
  const showTasks = usePageEnd(() => router[open]({ name: 'goodsTask' }))
  const end = usePageEnd(async () =>
    (await askYesNo({ title: '已提交成功，前往任务中心查看结果？' })) ? showTasks() : back(),
  )
  return () => void (end() || $toast('已提交'))
}
