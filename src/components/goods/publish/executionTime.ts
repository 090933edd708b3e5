import dayjs from 'dayjs'

/** When the service runs a task, as `openDeliveryTimeSelector` returns it: label of the day, and time. */
export interface ExecutionTime {
  date: string
  time: string
}

const TODAY = '今天'
export const atOnce: ExecutionTime = { date: TODAY, time: '立即执行' }

/** Options for `openDeliveryTimeSelector`, besides the current choice. */
export const executionTimes = {
  title: '设定执行时间',
  firstTime: atOnce.time,
  days: 7,
  dateList: [TODAY],
  weekMap: {},
  step: 5,
}

/** The time in the service's format: "0" for now, else day and time with a no-break space between them. */
export function timesText({ date, time }: ExecutionTime, now = new Date()) {
  if (date !== TODAY) return `${date}\u00a0${time}`
  return time === atOnce.time ? '0' : `${dayjs(now).format('MM-DD')}\u00a0${time}`
}
