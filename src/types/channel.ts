type Id = number | string

/** A sales platform as the service offers it to the merchant. */
export interface ChannelTab {
  /** The platform's key. */
  tag: string
  name: string
  /** How many of the merchant's online shops it holds. */
  num?: number
  /** "waiter": the service's staff bind its shops. */
  type?: string
}

/** The merchant's shop on one sales platform. Its orders come in once it is bound. */
export interface OnlineShop {
  id: Id
  /** The platform's key. */
  tag: string
  name: string
  /** The platform's own number for it. */
  source_id: string
  /** Id of the way in which it was bound; see `CONFLICT_FREE`. */
  source_key: Id
  /** The dispatch shop that gets its orders; 0 leaves that to the service. */
  shop_id: Id
  shop_name: string
  /** The dispatch shop from which it comes; 0 for none. */
  plat_shop_id: Id
  category_id: Id
  category_name: string
  /** Above 0: open on the platform. */
  is_online: Id
  /** How it is unbound: 1 at once, 2 on the platform's own page; otherwise it can't be. */
  release_type: Id
}

export interface ShopCategory {
  value: Id
  name: string
}

/** One way to bind a shop. */
export interface ChannelAuthMode {
  /** What the service wants to be told of this way. */
  id: Id
  /** Markup, as is `desc`. */
  title: string
  desc: string
  label?: string
  /** Under which it is counted. */
  flag: string
  /** Of the button that goes this way. */
  text: string
  /** Names the step that does it. */
  callback: string
}

/** What the service tells about binding shops of a platform. */
export interface ChannelAuthInfo {
  name?: string
  tag?: string
  /** Markup, as is `desc`. */
  title?: string
  desc?: string
  /** The first is the usual one. */
  auth_modes?: ChannelAuthMode[]
  /** The platform's page on which the merchant agrees. */
  url?: string
  /** Where the service is subscribed to on the platform. */
  extraUrl?: string
  helpUrl?: string
}

/** Addresses of a platform's pages for binding a shop. */
export interface BindingPages {
  url?: string
  /** A second one: to subscribe to the service, or to bind beside another system. */
  extraUrl?: string
  /** Each kind of shop has its own. */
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

/** Whether a platform's shop is bound already, and to whom. */
export interface ChannelExist {
  status?: Id
  channel?: { merchant_id: Id; name: string }
}
