/** The staff member who is signed in, as the phone keeps it. */
export interface AccountInfo {
  id?: string | number
  merchant_id?: string | number
  /** Role "1" to "9"; "1" is the super administrator. */
  type?: string | number
  type_str?: string
  account_name?: string
  real_name?: string
  mobile?: string
  /** "0" for all dispatch shops, else a comma list of ids. */
  shop_id?: string
  /** Comma list of access ids: "44" does not contain "4". */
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
  /** 1: customers are served inside the app. */
  customer_type?: number
  /** Line of business, such as "xianhua" (flowers) or "chaoshi" (supermarket). */
  category?: string
  is_eleme?: number
  shop_num?: number
  /** The reminder before completing a delivery by hand is switched off. */
  donePopupRemind?: boolean
}

/** What the login page remembers; every login writes it anew. */
export interface LoginInfo {
  userName?: string
  /** "captcha" for the way by SMS code. */
  type?: string
  isComplyAgreement?: boolean
  isNotifyAgreement?: boolean
}
