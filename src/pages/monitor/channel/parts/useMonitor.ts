import { computed, shallowRef } from 'vue'
import { $api, showFailure } from '@/api'
import { useLoad } from '@/composables/useLoad'
import { useMonitorStore } from '@/store/modules/monitor'
import type { MonitorCount, MonitorKind } from '@/types/monitor'
import { listOf } from '@/utils/data'
import { askTwice } from '@/utils/timing'

/** What the service watches, and how many shops stand under each status. */
export function useMonitor() {
  const monitor = useMonitorStore()
  const numbers = shallowRef<Record<string, MonitorCount['number']>>({})
  let newest = 0

  async function askCounts() {
    const request = ++newest
    const fields = { flag: monitor.currentFlag }
    const { data } = await $api.call<{ count?: MonitorCount[] }>('/monitor/channelCount/', fields)
    const counts = listOf(data?.count)
    if (request === newest) {
      const known = Object.fromEntries(counts.map(({ status, number }) => [status, number]))
      numbers.value = { ...numbers.value, ...known }
    }
    return counts
  }
  /** The first rows come right after the numbers. */
  let isFresh = true
  function refreshCounts() {
    if (!isFresh) void askTwice(askCounts).catch(showFailure)
    isFresh = false
  }

  /** Without them the kind on show can still be read. */
  async function askKinds() {
    try {
      return listOf((await $api.call<MonitorKind[]>('/monitor/tabs/')).data)
    } catch (error) {
      showFailure(error)
      return []
    }
  }

  const tabs = useLoad(async () => {
    const [kinds, statuses] = await Promise.all([askKinds(), askCounts()])
    return { kinds, statuses }
  })
  const kinds = computed(() => tabs.data?.kinds ?? [])
  const statuses = computed(() =>
    (tabs.data?.statuses ?? []).map((each) => ({ ...each, number: numbers.value[each.status] })),
  )

  function selectKind({ flag }: MonitorKind) {
    monitor.setCurrentFlag(flag)
    // No number of one kind stands under the name of another.
    newest++
    numbers.value = {}
  }

  return { tabs, kinds, statuses, selectKind, refreshCounts }
}
