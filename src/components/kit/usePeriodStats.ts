import { useLoad } from '@/composables/useLoad'
import { rangeOf, type DateRange } from './calendar'

/** The figures of a period, at first those of today, for `PeriodStats`. */
export function usePeriodStats<T>(ask: (period: DateRange) => Promise<T>) {
  let period = rangeOf('today')
  const stats = useLoad(() => ask(period))

  function choosePeriod(chosen: DateRange) {
    period = chosen
    void stats.load()
  }

  return { stats, choosePeriod }
}
