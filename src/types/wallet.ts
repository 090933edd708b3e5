import type { Balance } from './my'

type Flag = number | string | boolean
type Id = number | string

/** A service of the product wallet that is paid by use. */
export interface WalletService {
  /** The key of the paid service. `WALLET_SERVICE_TYPE_MAP` has the keys that the client knows. */
  flag: string
  name?: string
  description?: string
  /** The price of the service. It is shown as it is sent, followed by `unit`. */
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

/** A wallet that pays couriers who are booked through the service. Its amounts are shown as they are sent. */
export interface DeliveryWallet {
  /** Yuan. */
  balance?: Id
  open_recharge?: Flag
  invoice_show?: Flag
}

/** What a wallet has paid on one day for one kind of expense. */
export interface Settlement {
  /** The whole entry as text, because the service sends none. */
  id?: string
  day?: Id
  month?: Id
  type_str?: string
  remark?: string
  amount?: Id
  /** With this and `cdate` the details of the settlement are requested. */
  type?: Id
  cdate?: string
}

/** A recharge of the product wallet, or another purchase. */
export interface JournalRecharge {
  ctime?: string
  title?: string
  /** Yuan. */
  amount?: Id
  num?: Id
  type_str?: string
  /** Such as "purchase" or "wechat". */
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

/** One page of a settlement's charges. Rows are read by position: 0 the kind, 2 what for, 3 the time, 5 the amount. */
export interface SettlementDetail {
  list?: Record<number, string>[]
  total?: Id
}

export interface RefundTip {
  /** Lines of text that may contain HTML. */
  instruction?: string[]
  special?: string
  /** "url": a tap opens the refund page; with any other type it makes a phone call. */
  button?: { title?: string; type?: string }
  refund_url?: string
  customer_phone?: string
}

/** One of the merchant's accounts at courier companies, as a card of the recharge centre. */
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
  /** The shop for which the account is recharged. */
  shop_id?: Id
  shop_name?: string
  shops?: { shop_id: Id; shop_name?: string; cost_amount?: Id }[]
  /** The cost of the last week, in yuan. */
  cost_amount?: Id
  rechargeable?: Flag
  refund_tip?: RefundTip
  recharge_price_list?: {
    config?: { name?: string; key?: string; [field: string]: unknown }[]
    recharge_protocol_url?: string
    title?: string
  }
  /** 2: an account of the service itself with this courier company, paid from the merchant's 聚合送钱包. */
  mode?: Id
  /** How the account is recharged: "app", "url" or "url_with_params". */
  recharge_mode?: string
}

export interface InstructionGroup {
  title?: string
  items?: { label?: string; content?: string }[]
}

/** Where and how an account at a courier company is recharged. */
export interface RechargeInfo {
  url?: string
  app_pname?: string
  app_scheme?: string
  /** Where an iPhone gets the company's app. */
  app_open_url?: string
  recharge_guide?: InstructionGroup[]
}
