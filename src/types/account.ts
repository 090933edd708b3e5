/** The staff member who is signed in, as stored on the phone. */
export interface AccountInfo {
  id?: string | number
  merchant_id?: string | number
  /** Role "1" to "9"; "1" is the super administrator. */
  type?: string | number
  type_str?: string
  account_name?: string
  real_name?: string
  mobile?: string
  /** "0" for all shops, otherwise their ids with commas between them. */
  shop_id?: string
  /** Ids of rights, with commas between them. Compare whole ids: "44" does not contain "4". */
  access?: string
  other_access?: Partial<
    Record<'query_all_shop' | 'query_order_fee' | 'wallet_query_balance' | 'wallet_juhe_recharge', number>
  >
  is_chain?: number
  chain_id?: string | number
  cancel_account?: number
  is_manager?: number
  is_show_take_goods?: number
  is_show_media?: boolean
  is_create_order_limit?: boolean
  /** The login token. */
  token?: string
}

export interface MerchantInfo {
  id?: string | number
  /** 1: Quelvor's customer service answers the merchant inside the app. */
  customer_type?: number
  /** Line of business, such as "xianhua" (flowers) or "chaoshi" (supermarket). */
  category?: string
  is_eleme?: number
  shop_num?: number
  /** True: the user has switched off the reminder that finishing a delivery by hand sends the phone's position. */
  donePopupRemind?: boolean
}

/** What the phone remembers of the last login. Each login replaces the whole record. */
export interface LoginInfo {
  userName?: string
  /** "captcha": the login by SMS code; "password": the one by password. */
  type?: string
  isComplyAgreement?: boolean
  isNotifyAgreement?: boolean
}
