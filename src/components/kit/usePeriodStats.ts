import { shallowRef } from 'vue'
import { useLoad } from '@/composables/useLoad'
import { rangeOf, type DateRange } from './calendar'

/** The figures of a period, at first those of today, for `PeriodStats`. */
export function usePeriodStats<T>(ask: (period: DateRange) => Promise<T>) {
  const range = shallowRef(rangeOf('today'))
  const stats = useLoad(() => ask(range.value))

  function choosePeriod(chosen: DateRange) {
    range.value = chosen
    void stats.load()
  }

  return { stats, choosePeriod }
}
