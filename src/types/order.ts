/** A switch: 0, an empty text and a missing value mean off. */
export type Flag = number | boolean

export type OrderStatus =
  | 'created'
  | 'confirm'
  | 'delivery'
  | 'pickup'
  | 'delivering'
  | 'expect'
  | 'cancel'
  | 'remind'
  | 'edit'
  | 'delete'
  | 'done'

/**
 * An order as the service sends it. Numbers may come as numeric texts. Times are Unix seconds,
 * `balance_price` is in fen. Texts that may contain HTML are shown through `RichText`.
 */
export interface Order {
  /** An id that begins with "e" lives on the second order back end: see `orderRoot`. */
  id: string
  /** The shop's own serial number for the order. */
  sn: string
  /** The sales platform's serial number for the order. */
  source_sn?: string
  shop_id: number | string

  channel_tag: string
  /** Names the sales platform's icon; if missing, `channel_tag` does. */
  source_tag?: string
  /** The online shop that took the order; `status` 0: it was deleted. */
  channel: { name: string; status: number }
  channel_name?: string
  origin_tag_name?: string
  /** Above 0: staff entered the order by hand. */
  is_hand: number
  order_tags: OrderTag[]
  /** A hint from the service for the card's header. It may contain HTML. */
  tips?: string

  /** 9: take-goods order (帮我取货), 16: extra order, which a booker (预定人) passed on to this merchant; else a normal one. */
  delivery_type: number
  origin_delivery_type?: number
  /** Above 0: a reservation for a later time. */
  is_subscribe: number
  /** Above 0: the customer collects the order. */
  is_picker: number
  need_pickup_code?: Flag
  /** 1: several orders merged into one. 2: delivered in parts, each an order of its own; the whole has `pid` 0. */
  is_group: number
  pid?: number
  order_group?: { appointment_num: number; total_num: number }

  status: OrderStatus
  /** "audit": a request to change the order waits for the merchant's review. */
  other_type?: string
  /** State of the change request: 0 open, 1 agreed, 2 refused, 3 timed out. */
  is_audit?: number
  error?: { type?: Flag; tips?: string }
  monitor_remind?: { content?: string; color?: string }
  /** The order must be accepted before this time; 0: no deadline. */
  confirm_timeout: number

  ctime: number
  order_time: number
  send_time: number
  delivery_time: number
  /** When a courier was called. */
  delivery_ctime: number
  /** When a courier took the order. */
  confirm_time: number
  pickup_time: number

  real_name: string
  nick_name?: string
  /** May contain "*" for masked digits and "_" before an extension, or be a hint instead of a number. */
  phone: string
  /** Phone of the booker (预定人), who ordered for the receiver. */
  phone_extend?: string
  backup_phone?: string
  secret_phone?: string
  map_address: string
  address: string
  /** In metres; 0 or less: unknown. */
  delivery_distance: number
  longitude?: number
  latitude?: number
  gcj02_longitude?: number
  gcj02_latitude?: number

  is_remark: Flag
  /** The customer's remark. It may contain HTML. */
  user_remark?: string
  /** Greeting on the cake, text of the greeting card, candles, accessories, in this order. */
  extra: string[]
  /** The merchant's own remark. It may contain HTML. */
  system_remark?: string
  card?: string
  goods_total: number
  goods: OrderGoods[]
  flower_cabinet?: { storage_code?: string }

  /** What the merchant receives, in fen. */
  balance_price: number
  /** Tip for the current delivery, in yuan. */
  tip: number
  /** Staff can add a tip for the courier. */
  is_tips: Flag
  has_tip: Flag
  /** Only matters with `has_tip`: staff can add a further tip. */
  is_diff_tip: Flag
  print_num: number

  /** The current delivery; an empty record or missing if there is none. */
  delivery?: Partial<OrderDelivery>
  show_track: Flag
  show_courier_photo: number
  /** Finishing the delivery by hand also reports the phone's position. */
  is_location_tip?: Flag
  is_again_delivery_limit?: Flag
  is_open_rider?: Flag
  /** 1: the meal wasn't reported as ready yet, and the client warns before couriers are called. */
  show_meal_confirm: number
  cancel_disabled?: number
  send_disabled?: number
  ignore_auto_confirm?: Flag

  /** The customer's cancel request; an empty record if there is none. `status` 1: agreed, above: refused. */
  cancel: { reason?: string; status?: number }
  /** Kind of the customer's request: 0 cancel, 1 refund, above 1 after-sale request. */
  after_service_type: number
  /** 0: the request waits for the merchant; 20: the goods come back and the refund waits for the merchant. */
  cancel_status: number
  source_cancel_id?: string
  able_claim?: Flag

  remind: OrderRemind[]
  /** 1: the merchant can still answer the latest reminder. */
  is_remind: number

  meal_btn_show: Flag
  /** Above 0: the meal was reported as ready. In the monitoring lists this is a text. */
  meal_status: number | string
  /** Before this time the meal can't be reported as ready. */
  meal_countdown_time: number
  meal_warning_time: number
  meal_warning_time_show?: Flag

  media_btn_show: Flag
  monitor_status?: string | Flag
  /** How often photos of the goods were sent to the customer. */
  media_update_times: number
  media_images: (string | OrderPhoto)[]
  order_transfer?: OrderTransfer

  /** Set by the client: the tick in batch mode, and the order's album for the photo sheet. */
  is_checked?: boolean
  show_system_album?: Flag
  system_album_id?: number | string
}

export interface OrderTag {
  abbr: string
  color: string
  border_color: string
  bg_color: string
}

export interface OrderGoods {
  id?: number | string
  goods_name: string
  thumb: string
  thumbnail: string
  number: number | string
  /** Per piece, in fen. */
  goods_price?: number
  secret_upc?: string
  shelf_number?: string
  sku_code?: string
  material?: string
  label_title?: string
  /** Only for extra orders: how the goods are to be made. */
  make_desc?: string
  /** Further things that go with the goods, shown as 商品需要. */
  worry_free_kitchen?: string[]
  worry_free_kitchen_title?: string
  show_part_refund_tag?: number
  part_refund_title?: string
  is_privacy?: number
  privacy_package_title?: string
  sku_attributes?: { name: string; number: number | string; sku_attr_group_id?: number | string }[]
  sku_attributes_group?: { id: number | string; name: string }[]
  order_id?: number | string
  channel_id?: number | string
}

export interface OrderDelivery {
  id: number | string
  /** Names the courier company. Deliveries with "oneself" and "other" are finished by hand. */
  logistic_tag: string
  logistic_name: string
  delivery_name: string
  delivery_phone: string
  /** Latest progress of the delivery, as text. */
  track: string
  /** Below 50: the courier's name and phone are shown; 53: the goods are on their way back to the shop. */
  status: number
}

export interface OrderRemind {
  /** Begins with "e" if the reminder is on the second back end. */
  id: string
  /** 1: the merchant has answered. */
  status: number
  content: string
}

export interface OrderPhoto {
  src: string
  source_type?: number
}

/** The state of an extra order, which a booker passed on to this merchant. */
export interface OrderTransfer {
  confirm_time: number
  /** Above 0: the booker must confirm photos of the goods before couriers are called. */
  is_order_media: number
  /** State of the photos. 0: not sent, 1: waiting for the booker, 2: confirmed, 3: booker wants a change. */
  media_confirm_status: number
}

/** Why a merchant refuses a cancel or refund request. With the value 99 staff type the reason themselves. */
export interface CancelReason {
  name: string
  value: number | string
}
