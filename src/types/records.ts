/** Records of single features that the phone keeps between runs. Any field may be missing. */

export type Flag = 0 | 1

/** Spoken notices per order event. */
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

/** The filter of an order list or of the production board. */
export interface OrderFilter {
  /** Card style. */
  type?: number
  /** Sort code by tab key. */
  sort?: Record<string, string | number>
  source?: string
  city?: string
  dispatch?: string | number
  /** Comma list of shop ids; empty for all shops. */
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

/** The production assistant's login. */
export interface MakeConfig {
  isOpen?: boolean
  access_token?: string
  duty_status?: number
  role_type?: number
  [field: string]: unknown
}

/** The button that the staff chose for confirmed orders. */
export interface OrderCardAction {
  /** Access id that the account needs; 0 for none. */
  id: number
  icon: string
  name: string
  value: 'edit' | 'print' | 'ignore' | 'delivery_oneself' | 'none'
  tips: string
  /** What the order card runs. */
  callback: string
}
