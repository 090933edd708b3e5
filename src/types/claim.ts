import type { Picture } from './picture'

type Id = number | string

/** A delivery of an order for which a provider can be asked for compensation. */
export interface ClaimableDelivery {
  delivery_id: Id
  /** The full order id. */
  order_id: string
  /** "url": the provider takes claims on its own page, at `link`. */
  claim_type: string
  link?: string
  logistic_name: string
  ctime_fmt: string
  /** The provider's number. */
  source_no?: string
}

/** What pictures of a claim can prove: also the names of their lists. */
export type ClaimProof = 'order_proves' | 'damage_proves' | 'value_proves'

/** One of a few, by its code. */
export interface ClaimChoice {
  options: { name: string; value: string }[]
  value: string
}

/** Who gets the money. */
export type ClaimPayee = Record<
  | 'claim_pay_type'
  | 'pay_account_name'
  | 'pay_account_no'
  | 'claim_pay_cardholder'
  | 'claim_pay_card_no'
  | 'claim_pay_bank'
  | 'claim_pay_branch_bank'
  | 'pay_reserve_phone'
  | 'claim_pay_bank_account_type',
  string
>

/** The form of a claim as the service fills it in. Whatever else it holds goes back with it. */
export interface ClaimApplication extends Record<ClaimProof, Picture[]> {
  order_id?: string
  /** "2": the courier was called through the service's own account. */
  logistic_mode: string
  logistic_tag_text?: string
  source_id?: string
  source_no?: string
  linkman?: string
  contact_phone?: string
  claim_type: ClaimChoice
  goods_type: ClaimChoice
  /** Yuan; below 0: not entered yet. */
  apply_claim_amount?: Id
  /** Yuan. */
  pay_insure_amount?: Id
  apply_desc?: string
  able_pay_type?: ClaimChoice
  pay_info: Partial<ClaimPayee>
  /** What the service still wants to see, by proof. */
  error_tip?: { key: string; text: string }[]
  [field: string]: unknown
}

/** A claim on its way. Amounts in yuan. */
export interface ClaimRecord {
  apply_no: string
  /** The full order id. */
  order_id: string
  delivery_id: Id
  source_tag?: string
  source_sn?: string
  shop_name?: string
  /** A code of `CLAIM_STATUS_MAP`. */
  status: Id
  status_text?: string
  tip?: string
  source_id?: string
  source_no?: string
  apply_time_fmt?: string
  linkman?: string
  contact_phone?: string
  claim_type_text?: string
  goods_type_text?: string
  apply_claim_amount?: Id
  claim_amount?: Id
  refuse_reason?: string
  claim_pay_type?: string
  claim_pay_type_txt?: string
  pay_account_name?: string
  pay_account_no?: string
  claim_pay_card_no?: string
  /** What can be done with it now. */
  operates?: { flag: string; text: string }[]
}
