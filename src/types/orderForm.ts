import type { MapPlace } from './map'
import type { ShopDetail } from './shop'

type Id = number | string

/** One line of goods in an order made by hand, as the service expects it. Prices are in fen. */
export interface GoodsLine {
  /** Id of the line in a saved order; 0: a new line. */
  id: Id
  /** Id of the SKU in the merchant's catalogue; 0: staff typed in the goods. */
  sku_id: Id
  /** The SKU's own name. */
  spec?: string
  sku_code: string
  /** The platform's id of the SKU in the online shop. */
  source_id: Id
  goods_id: Id
  name: string
  /** The SKU's price when staff chose it for the order. */
  price?: number
  /** Price of one piece in this order. */
  goods_price: number
  number: number
  thumb: string
  thumbnail: string
  goods_channel_id?: Id
  isDisabled?: boolean
}

/** Goods in the merchant's catalogue or online shops, from which staff choose for an order. */
export interface CatalogGoods {
  id: Id
  name: string
  thumb?: string
  small_thumb?: string
  thumbnail?: string
  goods_channel_id?: Id
  skus?: CatalogSku[]
}

export interface CatalogSku {
  id: Id
  name: string
  /** In fen. */
  price: number
  code: string
  source_id?: Id
}

export const DELIVERY = 0
export const SELF_PICKUP = 1
/** A courier fetches goods from the address and brings them to the shop. */
export const TAKE_GOODS = 9

/** An order that staff make or change by hand. All fields go to the service, also those not named here. */
export interface OrderFormRecord {
  /** Begins with "e" if the order is on the second back end; 0: a new order. */
  id: Id
  /** The shop that sends the order; 0: none, or the nearest one. */
  shop_id: Id
  city: Id
  /** The online shop that the order belongs to. */
  channel_id: Id
  remark_id: Id
  extend_code: string
  real_name: string
  nick_name: string
  send_time: string
  delivery_type: number
  /** Unix seconds. */
  delivery_time: number
  delivery_end: number
  phone: string
  phone_ext: string
  /** Phone of the booker (预定人), who ordered for the receiver. */
  phone_extend: string
  /** The place on the map; `address` is the house number there. */
  map_address: string
  address: string
  longitude: number
  latitude: number
  use_gcj02: 0 | 1
  gcj02_longitude: number
  gcj02_latitude: number
  /** In fen. */
  total_price: number
  user_remark: string
  /** The merchant's own remark. It starts as the number 0, which the service expects. */
  system_remark: string | number
  is_hand: number
  invoice_title: Id
  taxer_id: Id
  pay_type: Id
  goods: GoodsLine[]
  extra: string[]
  auto_confirm: 0 | 1
  parts: string
  /** Greeting on the cake. */
  tablet: string
  /** Text of the greeting card. */
  card: string
  candle: string
  [field: string]: unknown
}

/** A customer from earlier orders. The order form takes over all fields that it has itself. */
export interface HistoryCustomer {
  user_id?: Id
  name: string
  phone: string
  map_address: string
  [field: string]: unknown
}

export type ChosenPlace = MapPlace | HistoryCustomer

/** What the order form shows as the sending shop: a shop, or a text such as "none chosen yet" (`empty`). */
export type FormShop = Partial<ShopDetail> & { empty?: boolean }

/** An online shop to which an order can belong. */
export interface ChannelName {
  value: Id
  name: string
  /** Key of the sales platform. */
  tag: string
}
