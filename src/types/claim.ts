import type { Picture } from './picture'

type Id = number | string

/** A delivery of an order for which the courier company can be asked for compensation. */
export interface ClaimableDelivery {
  delivery_id: Id
  /** The order id as the client writes it: with "e" for the second back end. */
  order_id: string
  /** "url": the courier company takes claims on its own page, at `link`. */
  claim_type: string
  link?: string
  logistic_name: string
  ctime_fmt: string
  /** The courier company's number for the delivery. */
  source_no?: string
}

/** What the pictures of a claim can prove. The claim's lists of pictures have the same names. */
export type ClaimProof = 'order_proves' | 'damage_proves' | 'value_proves'

/** A choice of one option. `value` is the option's code. */
export interface ClaimChoice {
  options: { name: string; value: string }[]
  value: string
}

/** The account that gets the money. */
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

/** The form of a claim, as the service fills it in. Fields that aren't named here are sent back unchanged. */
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
  /** Notes on the proofs that the service still wants to see, each with the `key` of its proof. */
  error_tip?: { key: string; text: string }[]
  [field: string]: unknown
}

/** A claim that was sent. Its amounts are in yuan. */
export interface ClaimRecord {
  apply_no: string
  /** The order id as the client writes it: with "e" for the second back end. */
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
  /** What the merchant can do with the claim now. */
  operates?: { flag: string; text: string }[]
}
