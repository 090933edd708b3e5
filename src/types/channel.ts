type Id = number | string

/** A sales platform as the service offers it to the merchant. */
export interface ChannelTab {
  /** The platform's key. */
  tag: string
  name: string
  /** Number of the merchant's online shops on this platform. */
  num?: number
  /** "waiter": only the service's staff can bind shops of this platform. */
  type?: string
}

/** The merchant's shop on one sales platform. Its orders come in once it is bound. */
export interface OnlineShop {
  id: Id
  /** The platform's key. */
  tag: string
  name: string
  /** The platform's own number for the shop. */
  source_id: string
  /** Id of the way in which the shop was bound, such as `CONFLICT_FREE`. */
  source_key: Id
  /** The merchant's shop (门店) that gets the orders; 0: the service decides. */
  shop_id: Id
  shop_name: string
  /** The merchant's shop (原始门店) from which this online shop comes; 0: none. */
  plat_shop_id: Id
  category_id: Id
  category_name: string
  /** Above 0: open on the platform. */
  is_online: Id
  /** How the shop can be unbound. 1: at once, 2: on the platform's own page; otherwise it can't be. */
  release_type: Id
}

export interface ShopCategory {
  value: Id
  name: string
}

/** One way to bind a shop. */
export interface ChannelAuthMode {
  /** Sent to the service when a shop is bound in this way. */
  id: Id
  /** May contain HTML, as may `desc`. */
  title: string
  desc: string
  label?: string
  /** Names this way in the client's usage statistics. */
  flag: string
  /** Text of the button for this way. */
  text: string
  /** Key of the function that binds the shop in this way: see `modeSteps`. */
  callback: string
}

/** What the service tells about binding shops of a platform. */
export interface ChannelAuthInfo {
  name?: string
  tag?: string
  /** May contain HTML, as may `desc`. */
  title?: string
  desc?: string
  /** The ways to bind a shop. The first one is selected when the choice opens. */
  auth_modes?: ChannelAuthMode[]
  /** The platform's page on which the merchant authorises the service. */
  url?: string
  /** The platform's page for subscribing to the service. */
  extraUrl?: string
  helpUrl?: string
}

/** Addresses of a platform's pages for binding a shop. */
export interface BindingPages {
  url?: string
  /** A second page: to subscribe to the service, or to bind shops whose orders another system receives too. */
  extraUrl?: string
  /** The pages by kind of shop, if each kind has its own. */
  shop_type?: { name: string; url: string }[]
}

/** A shop as the platform knows it; `value` is its number there. */
export interface PlatformShop {
  name: string
  value: Id
}

/** An account on a platform, and its shop that is to be bound. */
export interface AccountForm {
  account_id: string
  shop_id: string
}

/** Whether a platform's shop is already bound, and to which merchant. */
export interface ChannelExist {
  status?: Id
  channel?: { merchant_id: Id; name: string }
}
