import { useLoad } from '@/composables/useLoad'
import { rangeOf, type DateRange } from './calendar'

/** The numbers of a period for `PeriodStats`. The first period is today. */
export function usePeriodStats<T>(ask: (period: DateRange) => Promise<T>) {
  let period = rangeOf('today')
  const stats = useLoad(() => ask(period))

  function choosePeriod(chosen: DateRange) {
    period = chosen
    void stats.load()
  }

  return { stats, choosePeriod }
}
