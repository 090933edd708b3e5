import { usePeriodStats } from '@/components/kit/usePeriodStats'
import { getTime } from '@/utils/date'

interface Period {
  start_time?: number
  end_time?: number
}

/** Production statistics of a period. The production service expects the times in Unix seconds. */
export const useStats = <T>(ask: (period: Period) => Promise<T>) =>
  usePeriodStats(({ start_time, end_time }) =>
    ask({ start_time: getTime(start_time), end_time: getTime(end_time) }),
  )
