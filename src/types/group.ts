import type { Flag, OrderTag } from './order'

type Id = number | string

/** An order on the map of the merge page (地图拼单), before it is merged with others. */
export interface MapOrder {
  /** Begins with "e" if the order is on the second back end. */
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

/** Orders that one courier delivers in one trip, and the courier companies that could take them. */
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
  /** As text, ready to be shown. */
  delivery_time?: string
}

export interface GroupProvider {
  /** Id of the account at the courier company. */
  id: Id
  /** "rider": the merchant's own riders. */
  tag: string
  name: string
  is_default?: Id
  /** The courier company can't take this group. */
  error?: Flag
}

/** A courier company's price for the whole group, in yuan. */
export interface GroupQuote {
  amount?: Id
  coupon?: Id
  /** Id of the quote: sent along with the dispatch, it keeps the price. */
  preId?: Id
  /** Other than 0: there is no price, and `message` says why. */
  code?: Id
  message?: string
  /** Only for the merchant's own riders. Above 0: they pick their orders themselves. */
  dispatch_type?: Id
}
