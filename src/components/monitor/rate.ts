import type { MonitorRate } from '@/types/monitor'

/** The look of a rate: without orders there is nothing to judge. */
export function rateLook({ status }: MonitorRate): 'none' | 'success' | 'warning' {
  if (status < 0) return 'none'
  return status > 0 ? 'success' : 'warning'
}

export const rateText = ({ status, rate }: MonitorRate) => (status < 0 ? '无订单' : rate)

/** What the service sends no week for has had no orders in it. */
export const noRate: MonitorRate = { status: -1 }
