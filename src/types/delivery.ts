import type { Flag } from './order'

/**
 * One attempt to hand an order to a provider. Numbers may come as numeric texts; `send_fee` and `tip` are in fen.
 */
export interface DeliveryRecord {
  /** With the "e" of the second back end, as is `order_id`. */
  id: string
  order_id: string
  logistic_name: string
  logistic_tag: string
  /** 1 or less: no courier yet, 60: called off. */
  status: number | string
  /** The state in words. */
  track: string
  ctime: string
  send_fee: number | string
  tip: number | string
  /** Unix seconds of a reserved dispatch, and the same in words. */
  delay_time?: number | string
  delay_time_fmt?: string
  remark?: string
  delivery_phone?: string
  distance?: number | string
  /** Kilograms. */
  weight?: number | string
  /** Who cancels must give one of the provider's reasons. */
  is_cancel_reason?: Flag
  /** 1: what cancelling costs is shown first. */
  is_pre_cancel?: number
  tracks?: DeliveryStep[]
  actions?: DeliveryAction[]
}

export interface DeliveryStep {
  ctime: string
  title: string
  /** Markup. */
  description?: string
  /** The provider's customer service. */
  logistic_kefu?: { name: string; link: string }
  /** The provider's own number. */
  delivery_no?: string
  /** The courier's way can be shown on the map. */
  tail?: Flag
}

/** A button that the service offers for a delivery. */
export interface DeliveryAction {
  text?: string
  icon?: string
  /** Names what it does: see `useDeliveryRecords`. */
  callback: string
  /** Looks disabled. */
  disabled?: Flag
  hidden?: Flag
  /** Only shown when a courier can be appointed. */
  request?: Flag
}

/** How a delivery's price was made up: fen, but packages are in yuan. */
export interface DeliveryFeeDetail {
  origin_fee?: number
  discount_fee?: number
  /** Packages for 0 or less are included. */
  service_pkg?: { title: string; fee: number | string }[]
  send_fee?: number
  distance?: number | string
  weight?: number | string
}

/** So many more kilograms for so many yuan; `error_tips`: no price could be had. */
export interface WeightChoice {
  weight?: number | string
  amount?: number | string
  error_tips?: string
}

/** A line of what the service tells about cancelling a delivery. */
export interface CancelNotice {
  title: string
  content: { value: number | string; color?: string; unit?: string }
}

/** Something that happened to an order: a request of the customer, or an answer to it. */
export interface OrderEvent {
  ctime: string
  title: string
  /** Markup. */
  description?: string
  /** Of a cancel or refund request; the id with the "e" of the second back end. */
  id?: string
  order_id?: string
  source_cancel_id?: string
  /** As in the order's record. */
  after_service_type?: number
  cancel_status?: number
}

/** The orders of one shop that are dispatched together, and who could take them. */
export interface BatchSendGroup {
  shop: { title: string }
  /** All of one back end. */
  orders: { id: string }[]
  logistic: BatchProvider[]
}

export interface BatchProvider {
  id: number | string
  tag: string
  name: string
}

/** What a provider asks for all orders of a group. Totals in fen, an order's own `amount` in yuan. */
export interface BatchQuote {
  total_fee: number | string
  total_coupon?: number | string
  orders?: BatchQuoteRow[]
}

export interface BatchQuoteRow {
  /** With or without its "e". */
  order_id: number | string
  amount: number | string
  /** Holds the price. */
  preId?: number | string
  distance?: number | string
  distance_fmt?: string
}

/** An order of a group that is delivered in several goes. */
export interface GroupDelivery {
  id: number | string
  serial_number: number | string
  /** Only "done" is told apart. */
  status: string
  status_str: string
  order_time: string
}
