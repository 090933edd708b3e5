import type { Flag, Order } from './order'

/** A short label for the customer, such as 常客. */
export interface UserTag {
  text: string
}

/** A place in both systems of coordinates: map platforms need one or the other. */
export interface Place {
  longitude?: number | string
  latitude?: number | string
  gcj02_longitude?: number | string
  gcj02_latitude?: number | string
}

/** The parts of an order's price, in fen. */
export interface OrderFee {
  send_fee?: number
  package_fee?: number
  user_fee?: number
  coupon_fee?: number
  /** Names of free gifts. */
  gift?: string[]
}

/** Everything about one order, or about one of the orders in a merged order. Amounts are in fen. */
export interface OrderDetail extends Omit<Order, 'delivery' | 'flower_cabinet'> {
  /** The sales platform's order number. */
  source_id?: string
  /** The order's state as text. */
  status_tips?: { status?: string }
  shop_name?: string
  shop?: Place
  /** All goods as one text, for the copy button. */
  goods_copy?: string
  label_print_count?: number
  /** These three are set if the customer ordered them: a greeting on the cake, candles, accessories. */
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
  /** `picker_time` as text. If it is missing, the client formats `picker_time` itself. */
  picker_time_format?: string
  delivery?: Order['delivery'] & {
    /** In fen. */
    send_fee?: number
    tip?: number
  }
  /** How often couriers were called. */
  delivery_num?: number
  /** The button for a chat with the customer. If `button_jump` is set, it opens that web page instead. */
  call_im_button?: { is_show?: number; button_jump?: string }
  flower_cabinet?: { storage_code?: string; guide_url?: string }
  /** Above 0: the order is older than this many days, so it can't be dispatched again or go back to 待配送. */
  expired_days?: number
  unencrypted_phone?: string
  unencrypted_phone_extend?: string
  unencrypted_map_address?: string
  unencrypted_address?: string
  /** The orders in a merged order: read them with `subOrders`. */
  group_list?: Record<string, OrderDetail>
}

/** Where a delivery is now: the reply of "/delivery/trail/". */
export interface DeliveryTrail {
  /** Where the courier is. */
  dispatcher?: Place
  /** Where the courier picks up the goods. */
  sender?: Place
  distance?: string
  /** `distance` is the way to the customer; otherwise it is the way to the shop. */
  is_dispatch?: Flag
}
