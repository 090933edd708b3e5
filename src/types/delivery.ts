import type { Courier, CourierGuide } from './courier'
import type { Flag, Order } from './order'

type Id = number | string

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
  content?: { value: number | string; color?: string; unit?: string }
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

/** What the service knows about an order that is to be dispatched. Numbers may come as numeric texts. */
export interface DispatchContext extends Partial<
  Pick<
    Order,
    | 'real_name'
    | 'nick_name'
    | 'phone'
    | 'phone_extend'
    | 'map_address'
    | 'address'
    | 'status'
    | 'channel_tag'
    | 'source_tag'
    | 'sn'
    | 'source_sn'
    | 'channel'
    | 'is_hand'
    | 'is_subscribe'
    | 'is_picker'
    | 'tips'
    | 'balance_price'
    | 'delivery_distance'
  >
> {
  /** Without its "e". */
  id?: Id
  shop_id?: Id
  channel_tag_text?: string
  /** Markup. */
  remain_time?: string
  /** Fen. */
  total_price?: Id
  /** Kilograms. */
  weight?: Id
  fix_weight_range?: { min?: Id; max?: Id }
  /** The weight counts for the price. */
  is_weight?: Flag | string
  /** Goes to the courier unless somebody changes it. */
  delivery_remark?: string
  delivery_setting?: DispatchSetting
  notify_info?: DispatchNotice
  /** 1: an intermediary offers the couriers. */
  agent_delivery?: Id
  /** In groups for the popup, in one list for the page. */
  logistic?: DispatchEntry[] | DispatchGroup[]
  /** Couriers who were called and have not answered, and those who are coming. */
  wait_take_logistic?: RunningDelivery[]
  wait_pickup_logistic?: RunningDelivery[]
}

/** How the merchant dispatches by hand. */
export interface DispatchSetting {
  /** 1: one provider; 2 and 3: several. */
  delivery_mode?: Id
  /** For one provider 1 the first, else the cheapest; for several how many of the cheapest, above 3 all. */
  def_checked?: Id
  /** Above 0: several can be called together. */
  multi_delivery?: Id
}

/** A courier who was called before. Amounts in yuan. */
export interface RunningDelivery {
  id: string
  name: string
  amount?: Id
  ctime_format?: string
  is_tips?: Flag | string
  has_tip?: Flag | string
  tip?: Id
}

export interface DispatchGroup {
  name: string
  /** "normal", "direct", "car", "hand", "recommend". */
  value: string
  items: DispatchEntry[]
}

/** What comes on top of an ordinary delivery: an entry's `is_car` offers it (1 off, 2 on), `car` is the choice. */
export type Extra =
  | 'car'
  | 'direct'
  | 'cake'
  | 'insure'
  | 'special'
  | 'priority'
  | 'from_door'
  | 'to_door'
  | 'door_service'
  | 'traffic'

type Offers = { [E in Extra as `is_${E}`]?: Id }
type Choices = { [E in Extra]?: 0 | 1 }

/** A provider for one order, with its price once that has come. */
export interface DispatchEntry extends Offers, Choices, Partial<DeliveryQuote> {
  /** Of the provider's account; 0: none is needed. */
  id?: Id
  tag: string
  name: string
  /** 0: has no price, 1: bound, 4: can be opened, 999: must be bound. */
  type?: Id
  /** Was called for this order before: "delivery" nobody has answered, "pickup" a courier is coming. */
  status?: string
  status_text?: string
  is_default?: Id
  is_checked?: boolean
  /** Where it is bound. */
  url?: string
  is_juhe?: Id
  /** 2: paid from the wallet for aggregated delivery. */
  mode?: Id
  /** The account can be recharged here. */
  is_recharge?: Id
  is_tips?: Id
  /** Takes orders for later; the number says how it calls that. */
  is_subscribe?: Id
  is_remark?: Id
  is_appoint?: Id
  is_scan_appoint?: Id
  insure_type?: Id
  service_pkg?: string
  is_tile?: Id
  traffic_way?: Id
  tips?: CourierGuide

  appointId?: Id
  appointName?: string
  appointPhone?: string
  /** Couriers that a scanned code has found. */
  appointList?: Courier[]

  // Written by the client
  group_value?: string
  /** No price could be had. */
  isFailed?: boolean
  /** Number of the request whose price is awaited. */
  asked?: number
  /** The extras for which the price holds. */
  pricedFor?: string
}

/** A provider's price. Yuan, but `fee` is in fen. */
export interface DeliveryQuote {
  amount: Id
  fee?: Id
  /** Kilometres, and the same in words. */
  distance?: Id
  distance_fmt?: string
  coupon?: Id
  /** Holds the price. */
  preId?: Id
  /** The badge on the page, and that in the popup. */
  label?: string
  logistic_label?: string
  /** Why there is no price: 8100 the account is empty, 5011 the provider's own reason. */
  code?: Id
  message?: string
  error_tips?: string
  /** Own riders, above 0: they pick their orders themselves. */
  dispatch_type?: Id
  compensation_info?: { compensation_desc?: Compensation }
  compensation_explain?: { pickup_over?: string; finish_over?: string }
  service_pkg_list?: ServicePackage[]
}

/** What a provider pays for being late. */
export interface Compensation {
  timeout_name?: string
  timeout_label_desc?: string
  delivery_delay_name?: string
  delivery_delay_desc?: string
}

/** An extra that is booked on its own. */
export interface ServicePackage {
  /** "is_insure" ... */
  type: `is_${Extra}`
  title: string
  desc?: string
  /** Yuan. */
  fee?: Id
  is_checked?: boolean
}

/** What an intermediary asks. Its `tag` is a badge. */
export interface AgentOffer {
  logistic?: string
  name?: string
  amount?: Id
  coupon?: Id
  distance?: Id
  tag?: string
  /** 1: what it would choose. */
  check?: Id
}

/** The service's line above the providers. */
export interface DispatchNotice {
  id?: Id
  /** Markup. */
  title?: string
  url?: string
  flag?: string
  buttons?: NoticeAction[]
}

export interface NoticeAction {
  icon?: string
  text?: string
  /** A style. */
  type?: string
  event: {
    type: 'CLOSE' | 'JUMP' | 'API'
    url?: string
    params?: Record<string, Id>
    confirm?: Flag | string
    confirm_title?: string
    confirm_content?: string
  }
}
