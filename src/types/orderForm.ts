import type { MapPlace } from './map'
import type { ShopDetail } from './shop'

type Id = number | string

/** One line of a hand-made order's goods, as the service takes it. Prices are in fen. */
export interface GoodsLine {
  /** In a stored order; 0: new. */
  id: Id
  /** In the merchant's catalogue; 0: typed in. */
  sku_id: Id
  /** The SKU's own name. */
  spec?: string
  sku_code: string
  /** The platform's id of the SKU in the online shop. */
  source_id: Id
  goods_id: Id
  name: string
  /** When it was picked. */
  price?: number
  /** What one piece costs in this order. */
  goods_price: number
  number: number
  thumb: string
  thumbnail: string
  goods_channel_id?: Id
  isDisabled?: boolean
}

/** Goods as the merchant's catalogue and online shops list them, to be picked for an order. */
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
  /** Fen. */
  price: number
  code: string
  source_id?: Id
}

export const DELIVERY = 0
export const SELF_PICKUP = 1
/** A courier fetches goods from the address and brings them to the shop. */
export const TAKE_GOODS = 9

/** An order that staff make or change by hand; all of it goes to the service, further keys too. */
export interface OrderFormRecord {
  /** With the "e" of the second back end; 0: a new order. */
  id: Id
  /** The dispatch shop; 0: none, or the nearest. */
  shop_id: Id
  city: Id
  /** The online shop that it belongs to. */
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
  /** The booker's. */
  phone_extend: string
  /** The place; `address` is the house number in it. */
  map_address: string
  address: string
  longitude: number
  latitude: number
  use_gcj02: 0 | 1
  gcj02_longitude: number
  gcj02_latitude: number
  /** Fen. */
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
  /** Written on a cake. */
  tablet: string
  /** Text of the greeting card. */
  card: string
  candle: string
  [field: string]: unknown
}

/** Who ordered before. The order form takes over every field that it knows. */
export interface HistoryCustomer {
  user_id?: Id
  name: string
  phone: string
  map_address: string
  [field: string]: unknown
}

export type ChosenPlace = MapPlace | HistoryCustomer

/** What the form shows as the dispatch shop: a shop, or in its place a word about what is missing. */
export type FormShop = Partial<ShopDetail> & { empty?: boolean }

/** An online shop to which an order can belong. */
export interface ChannelName {
  value: Id
  name: string
  /** The platform's key. */
  tag: string
}
