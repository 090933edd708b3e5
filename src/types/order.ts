/** On or off: 0, an empty text or nothing is off. */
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
 * An order as the service sends it. Numbers may come as numeric texts. Times are Unix seconds, `balance_price`
 * is in fen; texts marked as markup are shown through `RichText`.
 */
export interface Order {
  /** An id that begins with "e" lives on the second order back end: see `orderRoot`. */
  id: string
  /** The shop's own serial number. */
  sn: string
  /** The sales channel's serial number. */
  source_sn?: string
  shop_id: number | string

  channel_tag: string
  /** Names the platform's icon in place of `channel_tag`. */
  source_tag?: string
  /** The online shop that took the order; `status` 0: it was deleted. */
  channel: { name: string; status: number }
  channel_name?: string
  origin_tag_name?: string
  /** Above 0: entered by hand. */
  is_hand: number
  order_tags: OrderTag[]
  /** Markup: the service's hint for the card's header. */
  tips?: string

  /** 9: errand order, 16: extra order passed on by a booker; else an ordinary one. */
  delivery_type: number
  origin_delivery_type?: number
  /** Above 0: reservation for a later time. */
  is_subscribe: number
  /** Above 0: the customer collects the order. */
  is_picker: number
  need_pickup_code?: Flag
  /** 1: merged order with goods per sub-order; 2 with `pid` 0: head of a group of deliveries. */
  is_group: number
  pid?: number
  order_group?: { appointment_num: number; total_num: number }

  status: OrderStatus
  /** "audit": a change request awaits the merchant's review. */
  other_type?: string
  /** Of that request: 0 open, 1 agreed, 2 refused, 3 timed out. */
  is_audit?: number
  error?: { type?: Flag; tips?: string }
  monitor_remind?: { content?: string; color?: string }
  /** Until when the order must be accepted; 0: no deadline. */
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
  /** May hold "*" for masked digits, "_" before an extension, or a hint in place of a number. */
  phone: string
  /** The booker's phone. */
  phone_extend?: string
  backup_phone?: string
  secret_phone?: string
  map_address: string
  address: string
  /** Metres; 0 or less: unknown. */
  delivery_distance: number
  longitude?: number
  latitude?: number
  gcj02_longitude?: number
  gcj02_latitude?: number

  is_remark: Flag
  /** Markup. */
  user_remark?: string
  /** Cake greeting, greeting card, candles, accessories, in this order. */
  extra: string[]
  /** Markup: the merchant's own remark. */
  system_remark?: string
  card?: string
  goods_total: number
  goods: OrderGoods[]
  flower_cabinet?: { storage_code?: string }

  /** What the merchant receives, in fen. */
  balance_price: number
  /** Yuan, added to the current delivery. */
  tip: number
  /** A tip can be added. */
  is_tips: Flag
  has_tip: Flag
  /** With `has_tip`: more can be added. */
  is_diff_tip: Flag
  print_num: number

  /** The current delivery, perhaps an empty record when there is none. */
  delivery?: Partial<OrderDelivery>
  show_track: Flag
  show_courier_photo: number
  /** Finishing by hand asks for the current position. */
  is_location_tip?: Flag
  is_again_delivery_limit?: Flag
  is_open_rider?: Flag
  /** 1: the meal has not been reported; dispatching first warns. */
  show_meal_confirm: number
  cancel_disabled?: number
  send_disabled?: number
  ignore_auto_confirm?: Flag

  /** The customer's cancel request; an empty record when there is none. `status` 1: agreed, above: refused. */
  cancel: { reason?: string; status?: number }
  /** 0: cancel, 1: refund, above: after-sale request. */
  after_service_type: number
  /** 0: awaits the merchant, 20: the goods come back and the refund awaits the merchant. */
  cancel_status: number
  source_cancel_id?: string
  able_claim?: Flag

  remind: OrderRemind[]
  /** 1: the latest reminder can be answered. */
  is_remind: number

  meal_btn_show: Flag
  /** Above 0: reported. A text in the monitoring lists. */
  meal_status: number | string
  /** Before this time the meal can't be reported. */
  meal_countdown_time: number
  meal_warning_time: number
  meal_warning_time_show?: Flag

  media_btn_show: Flag
  monitor_status?: string | Flag
  /** How often photos went to the customer. */
  media_update_times: number
  media_images: (string | OrderPhoto)[]
  order_transfer?: OrderTransfer

  /** Written by the client alone: ticked in batch mode, and what the photo panel asks for. */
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
  /** How the goods of an extra order are to be made. */
  make_desc?: string
  /** What else the goods need. */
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
  /** "oneself" and "other" are finished by hand. */
  logistic_tag: string
  logistic_name: string
  delivery_name: string
  delivery_phone: string
  /** Latest progress. */
  track: string
  /** Below 50 the courier is shown; 53: the goods are on their way back to the shop. */
  status: number
}

export interface OrderRemind {
  /** With the "e" of the second back end. */
  id: string
  /** 1: answered. */
  status: number
  content: string
}

export interface OrderPhoto {
  src: string
  source_type?: number
}

/** Of an extra order. */
export interface OrderTransfer {
  confirm_time: number
  /** Above 0: photos must be confirmed before dispatch. */
  is_order_media: number
  /** 0: not sent, 1: awaits the booker, 2: confirmed, 3: the booker asks for a change. */
  media_confirm_status: number
}

/** Why a merchant refuses a cancel or refund request. 99: the staff types the name. */
export interface CancelReason {
  name: string
  value: number | string
}
