/** All amounts in this file are in fen, except in the chart's data. */
export interface SummaryFigure {
  value: number | string
  /** The change against the period before. */
  basic: number | string
}

export type SummaryKey = 'balance' | 'order' | 'done' | 'doing' | 'cancel' | 'average'

export interface ShopStat {
  id: number | string
  name: string
  order_number: number
  total_amount: number
  average_amount: number
}

/** What couriers have cost, for one courier company or for all. */
export interface DeliveryCost {
  delivery_amount: number
  delivery_number: number
  average_amount: number
  tips_amount: number
}

export interface DeliveryStat extends DeliveryCost {
  logistic_name: string
  icon_name: string
  percent: number
}

/** The figures of one sales platform. */
export interface ChannelStat {
  tag: string
  name: string
  percent: number
  total_amount: number
  order_number: number
  average_amount: number
  list: ChannelShopStat[]
}

interface ChannelShopStat {
  index: number
  channel_name: string
  total_number: number
  total_amount: number
  /** What the platform keeps. */
  commission_amount: number
  shop_amount: number
}

/** Orders of a time of day, a distance or a price range. */
export interface RangeStat {
  name: string
  number: number
  percent: number
}

/** The sales of one of the goods. */
export interface GoodsCount {
  index: number
  title: string
  amount: number
  real_amount: number
  number?: number
  percent: number
}

/** Figures whose titles and units come from the service. */
type Worded = Record<string, { title: string; value?: number | string; unit?: string }>

export interface GoodsSales {
  index: number
  name: string
  thumb?: string
  stats?: Worded
}
export type GoodsSalesSummary = Worded

export interface WeeklyPeriod {
  name: string
  value: { start_date: string; end_date: string }
}

/** How long a step of the delivery takes. `status` 1: fast enough. */
export interface WeeklyStep<Row> {
  status?: number | string
  /** Minutes. */
  average_time?: number | string
  data?: Row[]
}

/** The share of deliveries that took about the same time. */
export interface WeeklyShare {
  name: string
  /** Per cent. */
  value: number | string
  color: string
  bColor: string
}

export interface WeeklyReport {
  filter?: { periods?: WeeklyPeriod[] }
  summary?: { title: string; value: string; tips: string }[]
  /** Per cent of the deliveries that came too late. */
  timeout_rate?: number | string
  result?: {
    delivery?: WeeklyStep<{ name: string }>
    confirm?: WeeklyStep<WeeklyShare>
    pickup?: WeeklyStep<WeeklyShare>
    distance_time?: WeeklyStep<{ name: string; value: number | string }>
  }
}
