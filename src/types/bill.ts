type Code = number | string

/** What a shop earned in one bill, in yuan. */
export interface FinanceBill {
  id: Code
  shop_name: string
  /** The day of its orders. */
  ctime?: string
  /** Number of orders in the bill. */
  total: Code
  total_fee: Code
}

/** An order of a bill. */
export interface FinanceOrder {
  source_order_id: string
  pay_time: string
  total_fee: Code
  goods?: { goods_name: string; number: Code; amount: Code }[]
}
