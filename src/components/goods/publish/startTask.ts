import { useRouter } from 'vue-router'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useBack, usePageEnd } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import { askYesNo } from '@/utils/dialog'
import { $toast } from '@/utils/toast'

/** For all pages that start one: opened anew, a page would send once more what is still on its way. */
export const taskSubmit = useSubmit()

/** Sends what the service runs as a task. */
export const startTask = (send: () => Promise<unknown>) => sendOrWarn(send, '任务中心')

/** What follows a started task: the user may look how it goes, else the page is left. `open` says if it stays beneath. */
export function useTaskStarted(open: 'push' | 'replace') {
  const router = useRouter()
  const back = useBack()
  const showTasks = usePageEnd(() => router[open]({ name: 'goodsTask' }))
  const end = usePageEnd(async () =>
    (await askYesNo({ title: '已提交成功，前往任务中心查看结果？' })) ? showTasks() : back(),
  )
  return () => void (end() || $toast('已提交'))
}
