import { ref } from 'vue'
import { useRouter } from 'vue-router'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { holdBackWhile, useBack, usePageEnd } from '@/composables/useBack'
import { useLook } from '@/composables/useLook'
import { useSubmit } from '@/composables/useSubmit'
import { askYesNo } from '@/utils/dialog'
import { $toast, underMask } from '@/utils/toast'

/** Shared by all pages that start a task: a page opened again must not send what is still on its way. */
export const taskSubmit = useSubmit()

/**
 * Returns a function that sends a form, which the service runs as a task. If no reply comes, the user can look for the
 * task in "任务中心" while the form waits. `leave` forgets and leaves the form of a task that was found there. Who steps
 * back while the form is being sent is warned once.
 */
export function useStartTask(leave: () => unknown) {
  const router = useRouter()
  const look = useLook(() => router.push({ name: 'goodsTask' }), leave)
  /** Only this page's own task: `taskSubmit` may still be sending that of a page which was left. */
  const isStarting = ref(false)
  holdBackWhile(isStarting)
  return async (send: () => Promise<unknown>) => {
    isStarting.value = true
    const start = () => underMask(send).finally(() => (isStarting.value = false))
    await sendOrWarn(start, '任务中心', look)
  }
}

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
