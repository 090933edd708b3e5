import { computed, ref } from 'vue'
import { daysFrom, daysUntil, timesOf } from './deliveryTimes'

export interface TimeInputs {
  /** Unix seconds of the last day, in place of `days`. */
  eDate?: number | string
  /** The first of today's times, such as "立即发单": it stands for now. */
  firstTime?: string
  /** Label of the chosen day. */
  date?: string | number
  time?: string | number
  days?: number
  /** Labels of the first days. */
  dateList?: string[]
  /** Names of the weekdays, by their English names; an empty table leaves them out. */
  weekMap?: Record<string, string>
  /** Minutes between two times. */
  step?: number
}

/** The days on offer, the times of the chosen day, and the chosen day and time. */
export function useDeliveryTimes(inputs: TimeInputs) {
  const { eDate, firstTime = '立即发单', dateList = ['今天', '明天', '后天'], weekMap, step } = inputs
  const now = new Date()
  const count = Number(eDate) > 0 ? daysUntil(now, Number(eDate)) : (inputs.days ?? 3)
  const days = daysFrom(now, count, dateList, weekMap)
  const dayRows = days.map(({ label, weekday }) => (weekday ? `${label}（${weekday}）` : label))

  const date = ref(String(inputs.date ?? '今天'))
  const time = ref(String(inputs.time ?? ''))
  const times = ref(timesOf(date.value, now, firstTime, step))
  const dayAt = computed(() => days.findIndex(({ label }) => label === date.value))
  const timeAt = computed(() => times.value.indexOf(time.value))

  function chooseDay(index: number) {
    date.value = days[index]!.label
    time.value = ''
    times.value = timesOf(date.value, now, firstTime, step)
  }

  return { dayRows, dayAt, chooseDay, times, timeAt, date, time }
}
