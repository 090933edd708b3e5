import { watch } from 'vue'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import type { MonitorPage } from '@/types/monitor'
import { listOf } from '@/utils/data'

/** Loads one page of the list of shops, or of a shop's orders, with one status. */
export async function getMonitorPage<Row>(path: string, question: Fields) {
  const { data } = await $api.call<MonitorPage<Row>>(path, question)
  return { rows: listOf(data?.data), isLast: data?.isLast === true }
}

/** These lists change by the minute, so each is loaded whenever the tab of its status is selected. */
export const loadOnShow = (isOnShow: () => boolean, load: () => unknown) =>
  watch(isOnShow, (isShown) => void (isShown && load()), { immediate: true })
