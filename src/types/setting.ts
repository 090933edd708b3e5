/** May come as a number or as a text, so compare it as a number. */
export type SettingValue = number | string

/**
 * The settings of the merchant, together with those of the signed-in account. The service defines the keys;
 * only those that many screens read are named here. 1 means on.
 */
export interface SettingConfig {
  /** The merchant also has orders on the second back end. */
  is_eleme?: SettingValue
  /** The order list shows its filters in a bar. This setting is stored on the phone only, never sent. */
  show_order_filter?: SettingValue
  /** The sales platform's serial number of an order is shown instead of the shop's. */
  show_sn?: SettingValue
  /** Style of the order cards: 1 short, 0 detailed. */
  simple_show?: SettingValue
  /** Goods are shown with pictures. */
  is_thumb?: SettingValue
  /** Delivery times are shown as a span, such as "12:00-12:30". */
  time_interval?: SettingValue
  /** Times on the order cards: 0 all, 1 when the customer expects the order, 2 when it should leave. */
  list_delivery_time_type?: SettingValue
  /** 1: the shop cooks ("出餐"), 2: it picks goods ("拣货"). */
  show_meal_type?: SettingValue
  auto_confirm?: SettingValue
  auto_refresh?: SettingValue
  /** Before a refund is agreed to, the user is asked a second time. */
  is_refund_confirm?: SettingValue
  /** Customers' data come masked and can be revealed. */
  encrypt_user_info?: SettingValue
  /** Orders can be merged on the map. */
  is_merge?: SettingValue
  /** Greeting cards can be printed. */
  print_card?: SettingValue
  /** Labels can be printed. */
  print_label?: SettingValue
  /** Notices are spoken. Each order event also has a key "order_EVENT_play_times": 0, 1 or 3 times. */
  open_tips?: SettingValue
  /** Delivery exceptions are shown as a notice. */
  is_notify?: SettingValue
  /** The dispatch screen opens as 0: a page, 1: a popup. */
  delivery_display_mode?: SettingValue
  /** Orders can be dispatched with one tap. */
  quick_delivery?: SettingValue
  /** Scan boxes are used for dispatch. */
  scan_delivery?: SettingValue
  /** This account may see the income from orders. */
  query_order_fee?: SettingValue
  /** This account may see the wallet's bills. */
  wallet_query_balance?: SettingValue
  /** The merchant has a product wallet, which pays for services by use. */
  is_wallet?: SettingValue
  [key: string]: SettingValue | undefined
}

/** A tab of the order list. The merchant decides the order of the tabs. */
export interface OrderTab {
  /** An order status, or a value that only the order list has: subscribe, meal, media, card, audit. */
  value: string
  title: string
}
