import { watch } from 'vue'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import type { MonitorPage } from '@/types/monitor'
import { listOf } from '@/utils/data'

/** One page of what stands under a status. It belongs to the question, whatever page the reply names. */
export async function getMonitorPage<Row>(path: string, question: Fields) {
  const { data } = await $api.call<MonitorPage<Row>>(path, question)
  return { rows: listOf(data?.data), isLast: data?.isLast === true }
}

/** What stands there changes by the minute: it is read anew each time that its page comes on show. */
export const loadOnShow = (isOnShow: () => boolean, load: () => unknown) =>
  watch(isOnShow, (isShown) => void (isShown && load()), { immediate: true })
