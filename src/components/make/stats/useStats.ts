import { shallowRef } from 'vue'
import { rangeOf, type DateRange } from '@/components/kit/calendar'
import { useLoad } from '@/composables/useLoad'
import { getTime } from '@/utils/date'

interface Period {
  start_time?: number
  end_time?: number
}

/** The production statistics of a period, at first those of today. */
export function useStats<T>(ask: (period: Period) => Promise<T>) {
  const range = shallowRef(rangeOf('today'))
  const stats = useLoad(() =>
    ask({ start_time: getTime(range.value.start_time), end_time: getTime(range.value.end_time) }),
  )

  function choosePeriod(chosen: DateRange) {
    range.value = chosen
    void stats.load()
  }

  return { stats, choosePeriod }
}
