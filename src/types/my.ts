type Flag = number | string
type Id = number | string

export interface HubAdvert {
  id?: Id
  thumb?: string
  url?: string
}

/** What the service switches on in the page "我的". Records without content may come as an empty list. */
export interface MenuData {
  /** The state of the page's entries. An entry below 1 asks for attention. */
  check_status?: Record<string, Flag>
  wallet?: object
  banners?: HubAdvert[]
  banner?: HubAdvert
  customer_type?: Flag
  task_center?: { flag?: string; link?: string; status?: Flag }[]
  invite_register?: { show?: Flag; url?: string }
  invite_active?: { show?: Flag; name?: string; url?: string }
  privacy_mobile_auth?: { is_show?: Flag; path?: string }
  h5?: { b2b_store_decorate?: { is_open?: Flag; url?: string } }
  is_open_rider?: Flag
  is_open_stock?: Flag
  is_open_product?: Flag
  is_open_reviews?: Flag
  is_open_claim?: Flag | boolean
  is_show_make?: Flag
  is_open_make?: Flag
}

/** An account from which deliveries are paid. */
export interface DeliveryAccount {
  /** "juhe" and "pps" are wallets at the service; any other tag is a courier company's. */
  tag: string
  tag_name?: string
  id?: Id
  shop_id?: Id
  badge?: string
}

export interface DeliveryAccounts {
  recharge_guide?: unknown
  balance?: DeliveryAccount[]
}

export interface Balance {
  /** Yuan. */
  balance?: Id
  /** Shown instead of the balance, if a courier company tells no amount. */
  tips?: string | number
}
