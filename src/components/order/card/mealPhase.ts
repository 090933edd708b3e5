import type { Order } from '@/types/order'
import { clockTime, minutesAndSeconds } from '@/utils/countdown'

export type MealTimes = Pick<
  Order,
  'meal_status' | 'meal_countdown_time' | 'meal_warning_time' | 'meal_warning_time_show'
>

/** The merchant's words for preparing an order and for having it ready, from the setting store. */
interface MealWords {
  preparing: string
  ready: string
}

const left = (time: number) => Object.values(minutesAndSeconds(time)).join(':')
const passed = (time: number) => Object.values(clockTime(time)).filter(Boolean).join(':')

/** The phase of an order before its meal is reported. `until`: when "preparing" or "warning" ends, or "late" began. */
export function mealPhase(order: MealTimes, now: number) {
  const status = Number(order.meal_status)
  const due = Number(order.meal_countdown_time) * 1000
  const warning = Number(order.meal_warning_time) * 1000
  const first = order.meal_warning_time_show ? warning : due
  if (now < first) return { phase: 'preparing', until: first } as const
  if (!order.meal_warning_time_show || status > 0) return { phase: 'ready', until: first } as const
  if (now < due) return { phase: warning > 0 ? 'warning' : 'preparing', until: due } as const
  // The monitoring lists send a text as `meal_status`, which doesn't tell the phase.
  if (Number.isNaN(status)) return { phase: 'unknown', until: due } as const
  // Without a deadline no order is late.
  return { phase: due > 0 ? 'late' : 'ready', until: due } as const
}

export function mealText(order: MealTimes, now: number, { preparing, ready }: MealWords) {
  const { phase, until } = mealPhase(order, now)
  if (phase === 'preparing') return `${preparing}中,${left(until - now)}后可${ready}`
  if (phase === 'warning') return `${preparing}预警,剩余${left(until - now)}`
  if (phase === 'late') return `待${ready},已超时${passed(now - until)}`
  if (phase === 'unknown') return ''
  return Number(order.meal_status) > 0 ? `已${ready}` : `${preparing}中,请及时${ready}`
}
