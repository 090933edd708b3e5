import type { Choice } from './app'

/** The filters of the order query (订单查询). Each request sends all of them. */
export interface QueryFilters {
  filter_type: string
  filter_label: string
  filter_channel: string
  /** Type of the chosen time chip. "1" is yesterday, but for reservations it is tomorrow. */
  filter_time: string | number
  /** Which date of an order must lie in the period. */
  date_type: string
  filter_logistic: string
  city: string
  /** Ids of the chosen shops, separated by commas; empty for all. */
  shop_id: string
  /** How many shops the choice covers. */
  shop_num: number
  sort: number
  filter_stime: number
  /** First and last day of a period chosen in the calendar, such as "2026-03-01". */
  start_date: string
  end_date: string
}

/** One kind of filter, as the service offers it. */
export interface FilterGroup {
  label: string
  items: (Choice & { desc?: string })[]
  /** Set by the client: whether the filter's button is shown, and whether the user has chosen something. */
  isShow?: boolean
  has_select?: boolean
}

/** The filters by the field of `QueryFilters` that stores the choice, in the order of their buttons. */
export type FilterMap = Record<string, FilterGroup>

/** How many orders there are, and their sum in fen. */
export interface AnalysisFigure {
  count?: number | string
  sum?: number | string
}

export interface CancelShare {
  title: string
  count: number | string
  /** In percent. */
  ratio: number | string
  color: string
}

/** Sums over all orders that the query finds, by the keys of `ORDER_ANALYSIS_MAP`. */
export interface OrderAnalysis {
  filter_type?: string
  /** Only for cancelled orders: why they were cancelled, the most frequent reason first. */
  cancel_reason?: CancelShare[]
  [kind: string]: AnalysisFigure | CancelShare[] | string | undefined
}

/** One kind of goods to prepare for reservations, and how many. */
export interface GoodsSum {
  goods_name: string
  sum: number | string
}
