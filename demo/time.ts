import dayjs from 'dayjs'

/** Now, as the service counts: whole Unix seconds. */
export const seconds = () => Math.floor(Date.now() / 1000)

export const clock = (time: number) => dayjs.unix(time).format('HH:mm')

/** "今天", "明天", else the date. */
export function dayName(time: number) {
  const days = dayjs.unix(time).startOf('day').diff(dayjs().startOf('day'), 'day')
  return ['今天', '明天', '后天'][days] ?? dayjs.unix(time).format('MM-DD')
}

export const stamp = (time: number) => dayjs.unix(time).format('YYYY-MM-DD HH:mm:ss')
