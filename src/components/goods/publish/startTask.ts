import { sendOnce } from '@/composables/sendOnce'
import { useSubmit } from '@/composables/useSubmit'

/** For all pages that start one: opened anew, a page would send once more what is still on its way. */
export const taskSubmit = useSubmit()

/** Sends what the service runs as a task. */
export const startTask = (send: () => Promise<unknown>) => sendOnce(send, '任务中心')
