import { shallowRef } from 'vue'
import type { DateRange } from '@/components/kit/calendar'
import type { PeriodTab } from '@/components/kit/PeriodTabs.vue'

interface Period extends PeriodTab {
  type: number
}

/** The period of a report on bills. `question` holds the request fields for it. */
export function useBillPeriod(onChange = (_isNewDay: boolean) => {}) {
  /** The dates picked under "自定义" stay in the request when another period is chosen; `type` says which one counts. */
  const question = shallowRef({ type: 1, start_time: '', end_time: '' })
  const range = () => question.value
  const periods: Period[] = [
    { name: '全部', type: 1, range },
    { name: '近7天', type: 7, range },
    { name: '本月', type: 30, range },
    { name: '自定义', type: 9999 },
  ]

  function choose({ start_time, end_time }: DateRange, { type }: Period, isNewDay: boolean) {
    question.value = { type, start_time, end_time }
    onChange(isNewDay)
  }

  return { periods, question, choose }
}
