/** Values come as numbers or as texts: compare them as numbers. */
export type SettingValue = number | string

/** The merchant's switches, numbers and texts. The service defines the keys; these are the ones read by name. */
export interface SettingConfig {
  [key: string]: SettingValue | undefined
}

/** A status tab of the order list, in the merchant's own order. */
export interface OrderTab {
  /** An order status, or one of the list's own: subscribe, meal, media, card, audit. */
  value: string
  title: string
}
