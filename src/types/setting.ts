/** May come as a number or as its text: compare as numbers. */
export type SettingValue = number | string

/**
 * The merchant's switches, numbers and texts, with those of the signed-in account. The service defines the keys;
 * named here are the ones that many screens read. 1 is on.
 */
export interface SettingConfig {
  /** Orders live on the second back end too. */
  is_eleme?: SettingValue
  /** The device's own: never sent. */
  show_order_filter?: SettingValue
  /** The sales channel's serial numbers are shown in place of the shop's. */
  show_sn?: SettingValue
  /** Card style: 1 short, 0 detailed. */
  simple_show?: SettingValue
  /** Goods with pictures. */
  is_thumb?: SettingValue
  /** Delivery times as a span. */
  time_interval?: SettingValue
  /** Times on the cards: 0 all, 1 when the customer expects the order, 2 when it should leave. */
  list_delivery_time_type?: SettingValue
  /** 1: the shop cooks ("出餐"), 2: it picks goods ("拣货"). */
  show_meal_type?: SettingValue
  auto_confirm?: SettingValue
  auto_refresh?: SettingValue
  /** Agreeing to a refund asks a second time. */
  is_refund_confirm?: SettingValue
  /** Customers' data come masked and can be revealed. */
  encrypt_user_info?: SettingValue
  /** Orders can be merged on the map. */
  is_merge?: SettingValue
  /** Greeting cards can be printed. */
  print_card?: SettingValue
  /** Labels can be printed. */
  print_label?: SettingValue
  /** Notices are spoken. Each order event has its "order_EVENT_play_times": 0, 1 or 3. */
  open_tips?: SettingValue
  /** Delivery exceptions are shown as a notice. */
  is_notify?: SettingValue
  /** Dispatch opens as 0 a page, 1 a popup. */
  delivery_display_mode?: SettingValue
  /** Orders can be dispatched with one tap. */
  quick_delivery?: SettingValue
  /** Scan boxes are used for dispatch. */
  scan_delivery?: SettingValue
  /** This account may see what orders bring in. */
  query_order_fee?: SettingValue
  /** This account may see the wallet's bills. */
  wallet_query_balance?: SettingValue
  /** The merchant has a product wallet. */
  is_wallet?: SettingValue
  [key: string]: SettingValue | undefined
}

/** A status tab of the order list, in the merchant's own order. */
export interface OrderTab {
  /** An order status, or one of the list's own: subscribe, meal, media, card, audit. */
  value: string
  title: string
}
