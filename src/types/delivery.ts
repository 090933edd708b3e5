import type { Courier, CourierGuide } from './courier'
import type { Flag, Order } from './order'

type Id = number | string

/** One attempt to have an order delivered. `send_fee` and `tip` are in fen. Numbers may come as numeric texts. */
export interface DeliveryRecord {
  /** `id` and `order_id` begin with "e" if the order belongs to the second back end. */
  id: string
  order_id: string
  logistic_name: string
  logistic_tag: string
  /** 1 or less: no courier yet, 60: cancelled. */
  status: number | string
  /** The `status` in words. */
  track: string
  ctime: string
  send_fee: number | string
  tip: number | string
  /** The time for which the delivery was reserved: Unix seconds, and the same in words. */
  delay_time?: number | string
  delay_time_fmt?: string
  remark?: string
  delivery_phone?: string
  distance?: number | string
  /** Kilograms. */
  weight?: number | string
  /** To cancel, the user must choose one of the courier company's reasons. */
  is_cancel_reason?: Flag
  /** 1: before cancelling, the client shows what it costs. */
  is_pre_cancel?: number
  tracks?: DeliveryStep[]
  actions?: DeliveryAction[]
}

export interface DeliveryStep {
  ctime: string
  title: string
  /** May contain HTML. */
  description?: string
  /** The courier company's customer service. */
  logistic_kefu?: { name: string; link: string }
  /** The courier company's own number for the delivery. */
  delivery_no?: string
  /** The courier's route can be shown on the map. */
  tail?: Flag
}

/** A button that the service offers for a delivery. */
export interface DeliveryAction {
  text?: string
  icon?: string
  /** The key of the function that the button calls: see `operations` in `useDeliveryRecords`. */
  callback: string
  /** The button only looks disabled: it can still be tapped. */
  disabled?: Flag
  hidden?: Flag
  /** Only shown if the service allows a courier to be appointed (`mayAppoint`). */
  request?: Flag
}

/** How a delivery's price was made up. Amounts are in fen, only those of packages in yuan. */
export interface DeliveryFeeDetail {
  origin_fee?: number
  discount_fee?: number
  /** Packages with a fee of 0 or less are already included in the price. */
  service_pkg?: { title: string; fee: number | string }[]
  send_fee?: number
  distance?: number | string
  weight?: number | string
}

/** Extra weight for a delivery, in kilograms, and its price in yuan. `error_tips` says why there is no price. */
export interface WeightChoice {
  weight?: number | string
  amount?: number | string
  error_tips?: string
}

/** A line of the service's notice about cancelling a delivery. */
export interface CancelNotice {
  title: string
  content?: { value: number | string; color?: string; unit?: string }
}

/** Something that happened to an order: a request of the customer, or an answer to it. */
export interface OrderEvent {
  ctime: string
  title: string
  /** May contain HTML. */
  description?: string
  /** Id of a cancel or refund request; begins with "e" on the second back end. */
  id?: string
  order_id?: string
  source_cancel_id?: string
  /** The same as in the order's record (`Order`). */
  after_service_type?: number
  cancel_status?: number
}

/** Orders of one shop that are dispatched together, and the courier companies that could take them. */
export interface BatchSendGroup {
  shop: { title: string }
  /** All of these orders belong to the same back end. */
  orders: { id: string }[]
  logistic: BatchProvider[]
}

export interface BatchProvider {
  id: number | string
  tag: string
  name: string
}

/** A courier company's price for all orders of a group. Totals are in fen, a single order's `amount` in yuan. */
export interface BatchQuote {
  total_fee: number | string
  total_coupon?: number | string
  orders?: BatchQuoteRow[]
}

export interface BatchQuoteRow {
  /** With or without the "e" of the second back end. */
  order_id: number | string
  amount: number | string
  /** Id of the quoted price. The dispatch sends it, so that this price applies. */
  preId?: number | string
  distance?: number | string
  distance_fmt?: string
}

/** One part of an order that is delivered in several parts, one after another. */
export interface GroupDelivery {
  id: number | string
  serial_number: number | string
  /** "done": delivered. The client makes no difference between the other values. */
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
  /** The order's id without the "e" of the second back end. */
  id?: Id
  shop_id?: Id
  channel_tag_text?: string
  /** May contain HTML: shown through `RichText`. */
  remain_time?: string
  /** Fen. */
  total_price?: Id
  /** Kilograms. */
  weight?: Id
  fix_weight_range?: { min?: Id; max?: Id }
  /** Above 0: the price depends on the weight. */
  is_weight?: Flag | string
  /** Default remark for the courier; the user can change it. */
  delivery_remark?: string
  delivery_setting?: DispatchSetting
  notify_info?: DispatchNotice
  /** 1: an intermediary calls the couriers for this order. `AgentOffer` is what it offers to choose from. */
  agent_delivery?: Id
  /** The courier companies: in groups for the dispatch popup, in one list for the dispatch page. */
  logistic?: DispatchEntry[] | DispatchGroup[]
  /** Couriers who were called but haven't accepted yet; below, couriers on their way to the shop. */
  wait_take_logistic?: RunningDelivery[]
  wait_pickup_logistic?: RunningDelivery[]
}

/** The merchant's settings for dispatching by hand. */
export interface DispatchSetting {
  /** 1: one courier company is called; 2 and 3: several. */
  delivery_mode?: Id
  /**
   * What is ticked at first. If one company is called: 1 the first, else the cheapest. If several are called:
   * how many of the cheapest; above 3 all.
   */
  def_checked?: Id
  /** Above 0: several courier companies can be called together. */
  multi_delivery?: Id
}

/** A delivery under way: a courier was called, but hasn't picked up the goods yet. Amounts are in yuan. */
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
  /**
   * "normal" or "recommend"; "hand": ways to deliver without a courier company; "direct" or "car": courier companies
   * with this extra.
   */
  value: string
  items: DispatchEntry[]
}

/**
 * Extras of a delivery. An entry has two fields for each: `is_car` tells whether the courier company offers it (1: yes,
 * 2: yes, and it is switched on at first), `car` whether it is switched on now.
 */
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

/** A courier company (or a way to deliver without one) for one order, with its price once that has loaded. */
export interface DispatchEntry extends Offers, Choices, Partial<DeliveryQuote> {
  /** Id of the merchant's account with the courier company; 0: no account is needed. */
  id?: Id
  tag: string
  name: string
  /** 0: has no price, 1: ready to be called, 4: the shop must open an account first, 999: it must bind one. */
  type?: Id
  /** Set if already called for this order. "delivery": no courier has accepted yet, "pickup": one is coming. */
  status?: string
  status_text?: string
  is_default?: Id
  is_checked?: boolean
  /** The page where the courier company is bound. */
  url?: string
  is_juhe?: Id
  /** 2: called through the service's own account with this courier company, and paid from the 聚合送钱包. */
  mode?: Id
  /** The account can be recharged in this client. */
  is_recharge?: Id
  is_tips?: Id
  /** Above 0: takes orders for later. 1, 2 or 3 chooses the title of the time row on the dispatch page. */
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
  /** Couriers found by a scanned code. */
  appointList?: Courier[]

  // Written by the client
  group_value?: string
  /** The price request failed or was refused. */
  isFailed?: boolean
  /** Number of the running price request; undefined if none runs. */
  asked?: number
  /** The chosen extras to which the price applies (`extrasKey`). */
  pricedFor?: string
}

/** A courier company's price. Amounts are in yuan, only `fee` is in fen. */
export interface DeliveryQuote {
  amount: Id
  fee?: Id
  /** Kilometres, and the same in words. */
  distance?: Id
  distance_fmt?: string
  coupon?: Id
  /** Id of the quoted price. The dispatch sends it, so that this price applies. */
  preId?: Id
  /** The badge on the dispatch page; the next field is the badge in the dispatch popup. */
  label?: string
  logistic_label?: string
  /** Why there is no price. 8100: the account is empty, 5011: the courier company's own reason. */
  code?: Id
  message?: string
  error_tips?: string
  /** Only for the merchant's own riders. Above 0: they pick their orders themselves. */
  dispatch_type?: Id
  compensation_info?: { compensation_desc?: Compensation }
  compensation_explain?: { pickup_over?: string; finish_over?: string }
  service_pkg_list?: ServicePackage[]
}

/** What a courier company pays for being late. */
export interface Compensation {
  timeout_name?: string
  timeout_label_desc?: string
  delivery_delay_name?: string
  delivery_delay_desc?: string
}

/** An extra that the user can tick below a courier company in the dispatch popup. */
export interface ServicePackage {
  /** The extra that is booked, such as "is_insure". */
  type: `is_${Extra}`
  title: string
  desc?: string
  /** Yuan. */
  fee?: Id
  is_checked?: boolean
}

/** An intermediary's offer for one courier company. `tag` is the text of a badge. */
export interface AgentOffer {
  logistic?: string
  name?: string
  amount?: Id
  coupon?: Id
  distance?: Id
  tag?: string
  /** 1: the intermediary's own choice, which the dispatch page ticks at first. */
  check?: Id
}

/** The service's notice above the courier companies. */
export interface DispatchNotice {
  id?: Id
  /** May contain HTML: shown through `RichText`. */
  title?: string
  url?: string
  flag?: string
  buttons?: NoticeAction[]
}

export interface NoticeAction {
  icon?: string
  text?: string
  /** CSS class of the button. */
  type?: string
  event?: {
    type: 'CLOSE' | 'JUMP' | 'API'
    url?: string
    params?: Record<string, Id>
    confirm?: Flag | string
    confirm_title?: string
    confirm_content?: string
  }
}
