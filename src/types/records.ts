/**
 * This file holds the types of records that single features keep on the phone between runs. Any field may be missing.
 */

export type Flag = 0 | 1

/** Which order events and chats are announced aloud. */
export type NotifyConfig = Partial<
  Record<
    | 'created'
    | 'confirm'
    | 'delivery'
    | 'pickup'
    | 'delivering'
    | 'remind'
    | 'cancel'
    | 'done'
    | 'expect'
    | 'im',
    Flag
  >
>

/** The filter of an order list, or of the production assistant (制作助手). */
export interface OrderFilter {
  /** Style of the order cards: `STYLE_SIMPLE`, `STYLE_PICTURES`, `STYLE_BATCH`, or 0 for the detailed one. */
  type?: number
  /** The sort code of each tab, by the tab's key. */
  sort?: Record<string, string | number>
  source?: string
  city?: string
  dispatch?: string | number
  /** Ids of shops, with commas between them; empty for all shops. */
  shop_id?: string
  shop_num?: number
}

export interface PrinterConfig {
  tpl?: number
  number?: number
  bar_code?: Flag
  sn?: Flag
  address?: Flag
  distance?: Flag
  cancel?: Flag
  delivery?: Flag
}

/** The login of the production assistant (制作助手). */
export interface MakeConfig {
  isOpen?: boolean
  access_token?: string
  duty_status?: number
  role_type?: number
  [field: string]: unknown
}

/** The action that the user has chosen for a button on the cards of confirmed orders. */
export interface OrderCardAction {
  /** Id of the right that the account needs; 0 if it needs none. */
  id: number
  icon: string
  name: string
  value: 'edit' | 'print' | 'ignore' | 'delivery_oneself' | 'none'
  tips: string
  /** Stored with the record, but not read: the order card goes by `value`. */
  callback: string
}
