/** How well a shop meets what its platform watches, on one day or in a week. */
export interface MonitorRate {
  /** -1: no orders, 0: not met, above: met. */
  status: number
  label?: string
  rate?: string
  rate_title?: string
}

/** An online shop that the service watches; its own rate is today's. */
export interface MonitorChannel extends MonitorRate {
  id: number | string
  name: string
  /** Name of the sales platform. */
  source: string
  week?: MonitorRate
}

/** What is watched, such as "callback". */
export interface MonitorKind {
  flag: string
  title: string
}

/** How many shops, or orders, stand there. */
export interface MonitorCount {
  status: number | string
  name: string
  number?: number
}

export interface MonitorPage<Row> {
  data?: Row[]
  isLast?: boolean
}
