import type { Balance } from './my'

type Flag = number | string | boolean
type Id = number | string

/** A service of the product wallet that is paid by use. */
export interface WalletService {
  /** Its key: see `WALLET_SERVICE_TYPE_MAP`, which need not know it. */
  flag: string
  name?: string
  description?: string
  /** Shown as they come. */
  amount?: Id
  unit?: string
  icon?: string
  /** 1: on. */
  open_status?: Id
}

export interface ProductWallet {
  wallet?: { balance?: Id }
  button?: { show_refund?: Flag; show_balance?: Flag; show_recharge?: Flag }
  service_list?: WalletService[]
}

/** A wallet that pays couriers who are booked through the service. Amounts are shown as they come. */
export interface DeliveryWallet {
  /** Yuan. */
  balance?: Id
  open_recharge?: Flag
  invoice_show?: Flag
}

/** What was taken on one day for one kind of thing. */
export interface Settlement {
  day?: Id
  month?: Id
  type_str?: string
  remark?: string
  amount?: Id
  /** These two name it in its detail. */
  type?: Id
  cdate?: string
}

/** A recharge of the product wallet, or what else was bought. */
export interface JournalRecharge {
  ctime?: string
  title?: string
  /** Yuan. */
  amount?: Id
  num?: Id
  type_str?: string
  /** "purchase", "wechat" ... */
  type?: string
  platform_sn?: string
  trade_sn?: string
  merchant_name?: string
}

/** A recharge of a delivery wallet. */
export interface WalletRecharge {
  platform_fmt?: string
  platform_pay_no?: string
  ctime_fmt?: string
  amount?: Id
}

/** One page of a settlement. Rows are read by position: 0 the kind, 2 what for, 3 the time, 5 the amount. */
export interface SettlementDetail {
  list?: Record<number, string>[]
  total?: Id
}

export interface RefundTip {
  /** Markup, a line each. */
  instruction?: string[]
  special?: string
  /** "url" opens the refund page, any other type calls. */
  button?: { title?: string; type?: string }
  refund_url?: string
  customer_phone?: string
}

/** One of the merchant's accounts with a provider, as a card of the recharge centre. */
export interface RechargeAccount extends Balance {
  logistic_id?: Id
  logistic_tag?: string
  logistic_tag_name?: string
  link?: string
  link_text?: string
  level?: string
  level_points?: Id
  account_mobile?: string
  account_name?: string
  /** The shop that is recharged for. */
  shop_id?: Id
  shop_name?: string
  shops?: { shop_id: Id; shop_name?: string; cost_amount?: Id }[]
  /** Yuan of the last week. */
  cost_amount?: Id
  rechargeable?: Flag
  refund_tip?: RefundTip
  recharge_price_list?: {
    config?: { name?: string; key?: string; [field: string]: unknown }[]
    recharge_protocol_url?: string
    title?: string
  }
  /** 2: paid from the wallet for aggregated delivery. */
  mode?: Id
  /** "app", "url" or "url_with_params". */
  recharge_mode?: string
}

export interface InstructionGroup {
  title?: string
  items?: { label?: string; content?: string }[]
}

/** Where and how a provider's account is recharged. */
export interface RechargeInfo {
  url?: string
  app_pname?: string
  app_scheme?: string
  /** Where an iPhone gets the app. */
  app_open_url?: string
  recharge_guide?: InstructionGroup[]
}
