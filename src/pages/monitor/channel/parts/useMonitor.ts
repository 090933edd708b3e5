import { computed, shallowRef } from 'vue'
import { $api, showFailure } from '@/api'
import { useLoad } from '@/composables/useLoad'
import { useMonitorStore } from '@/store/modules/monitor'
import type { MonitorCount, MonitorKind } from '@/types/monitor'
import { listOf } from '@/utils/data'
import { askTwice } from '@/utils/timing'

/** The kinds of things that the service monitors, such as "出餐上报", and how many shops have each status. */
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
  /** The numbers on the tabs have just been loaded, so the first list of shops doesn't load them again. */
  let isFresh = true
  function refreshCounts() {
    if (!isFresh) void askTwice(askCounts).catch(showFailure)
    isFresh = false
  }

  /** If the kinds fail to load, the current one can still be shown. */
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
    // The numbers of the former kind must not show under the new one, nor may a late reply bring them back.
    newest++
    numbers.value = {}
  }

  return { tabs, kinds, statuses, selectKind, refreshCounts }
}
