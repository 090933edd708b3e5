/** How well a shop meets the demands of its sales platform, on one day or in a week. */
export interface MonitorRate {
  /** -1: no orders, 0: the demands aren't met, above 0: they are met. */
  status: number
  label?: string
  rate?: string
  rate_title?: string
}

/** An online shop that the service monitors. The inherited fields are about today, `week` is about this week. */
export interface MonitorChannel extends MonitorRate {
  id: number | string
  name: string
  /** Name of the sales platform. */
  source: string
  week?: MonitorRate
}

/** A kind of thing that the service monitors, such as "callback". */
export interface MonitorKind {
  flag: string
  title: string
}

/** A status, with the number of shops or orders that have it. */
export interface MonitorCount {
  status: number | string
  name: string
  number?: number
}

export interface MonitorPage<Row> {
  data?: Row[]
  isLast?: boolean
}
