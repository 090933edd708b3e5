import type { MonitorRate } from '@/types/monitor'

/** The colour for how well a shop meets its sales platform's demands. A status below 0: the shop had no orders. */
export function rateLook({ status }: MonitorRate): 'none' | 'success' | 'warning' {
  if (status < 0) return 'none'
  return status > 0 ? 'success' : 'warning'
}

export const rateText = ({ status, rate }: MonitorRate) => (status < 0 ? '无订单' : rate)

/** Stands for a week that the service leaves out, because it had no orders. */
export const noRate: MonitorRate = { status: -1 }
