import type { Choice } from './app'

/** What the order query asks for; each request carries all of it. */
export interface QueryFilters {
  filter_type: string
  filter_label: string
  filter_channel: string
  /** Type of the chosen time chip, which reservations read in their own way. */
  filter_time: string | number
  /** Which date of an order the period is about. */
  date_type: string
  filter_logistic: string
  city: string
  /** With commas between them; empty for all. */
  shop_id: string
  /** How many shops the choice covers. */
  shop_num: number
  sort: number
  filter_stime: number
  /** Of the period chosen in the calendar: "2026-03-01". */
  start_date: string
  end_date: string
}

/** One kind of filter, as the service offers it. */
export interface FilterGroup {
  label: string
  items: (Choice & { desc?: string })[]
  /** Written by the client: its button is there, and a choice was made. */
  isShow?: boolean
  has_select?: boolean
}

/** By the field of `QueryFilters` that takes the choice, in the order of their buttons. */
export type FilterMap = Record<string, FilterGroup>

/** Amounts are in fen. */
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

/** Sums over a query, by the keys of `ORDER_ANALYSIS_MAP`. */
export interface OrderAnalysis {
  filter_type?: string
  /** The most frequent first, of cancelled orders only. */
  cancel_reason?: CancelShare[]
  [kind: string]: AnalysisFigure | CancelShare[] | string | undefined
}

/** Goods to be prepared for reservations. */
export interface GoodsSum {
  goods_name: string
  sum: number | string
}
