import type { Flag, Order } from './order'

/** A short word about the customer, in its own colours. */
export interface UserTag {
  text: string
}

/** A place in the coordinates of both kinds of map. */
export interface Place {
  longitude?: number | string
  latitude?: number | string
  gcj02_longitude?: number | string
  gcj02_latitude?: number | string
}

/** What the customer paid and the merchant gets; fen. */
export interface OrderFee {
  send_fee?: number
  package_fee?: number
  user_fee?: number
  coupon_fee?: number
  /** Names of free gifts. */
  gift?: string[]
}

/** All about one order, or about one of those that a merged order bundles. Amounts are in fen. */
export interface OrderDetail extends Omit<Order, 'delivery' | 'flower_cabinet'> {
  /** The sales channel's order number. */
  source_id?: string
  /** Where the order stands, in a word. */
  status_tips?: { status?: string }
  shop_name?: string
  shop?: Place
  /** Copyable. */
  goods_copy?: string
  label_print_count?: number
  /** Set when the customer wants something written or added. */
  tablet?: string
  candle?: string
  parts?: string
  total_price?: number
  fee?: OrderFee
  invoice_title?: string
  taxer_id?: string
  user_tags?: UserTag[]
  /** Colours of the `user_tags`. */
  color?: string
  border_color?: string
  bg_color?: string
  order_time_format?: string
  delivery_time_format?: string
  finished_time?: string
  /** Unix seconds: when the customer collects the order. */
  picker_time?: number
  /** Where it is missing, the client works it out. */
  picker_time_format?: string
  delivery?: Order['delivery'] & {
    /** Fen. */
    send_fee?: number
    tip?: number
  }
  /** How often couriers were called. */
  delivery_num?: number
  /** Chat with the customer; `button_jump` opens a web page in place of it. */
  call_im_button?: { is_show?: number; button_jump?: string }
  flower_cabinet?: { storage_code?: string; guide_url?: string }
  /** Above 0: so many days too old to be sent again or taken back. */
  expired_days?: number
  unencrypted_phone?: string
  unencrypted_phone_extend?: string
  unencrypted_map_address?: string
  unencrypted_address?: string
  /** The orders that a merged one bundles: read with `subOrders`. */
  group_list?: Record<string, OrderDetail>
}

/** Where a delivery is: the reply of "/delivery/trail/". */
export interface DeliveryTrail {
  /** The courier. */
  dispatcher?: Place
  /** Where the courier takes the goods. */
  sender?: Place
  distance?: string
  /** The distance leads to the customer, not to the shop. */
  is_dispatch?: Flag
}
