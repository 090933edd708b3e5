import type { Flag, OrderTag } from './order'

type Id = number | string

/** An order as the map shows it, before it is merged with others. */
export interface MapOrder {
  /** With the "e" of the second back end. */
  id: Id
  /** The shop's own serial number. */
  sn: Id
  is_subscribe?: Flag
  order_tags?: Pick<OrderTag, 'abbr'>[]
  longitude?: Id
  latitude?: Id
  gcj02_longitude?: Id
  gcj02_latitude?: Id
}

/** Orders that one courier brings in one go, and who could carry them. */
export interface OrderGroup {
  orders?: GroupedOrder[]
  logistics?: GroupProvider[]
}

export interface GroupedOrder {
  id: Id
  sn: Id
  address?: string
  real_name?: string
  phone?: string
  /** In words. */
  delivery_time?: string
}

export interface GroupProvider {
  /** Of the provider's account. */
  id: Id
  /** "rider": the merchant's own riders. */
  tag: string
  name: string
  is_default?: Id
  /** It can't carry the group. */
  error?: Flag
}

/** What a provider asks for a group. Yuan. */
export interface GroupQuote {
  amount?: Id
  coupon?: Id
  /** Holds the price. */
  preId?: Id
  /** Other than 0: there is no price, for the reason in `message`. */
  code?: Id
  message?: string
  /** Own riders, above 0: they pick their orders themselves. */
  dispatch_type?: Id
}
