/** A delivery of an order for which a provider can be asked for compensation. */
export interface ClaimableDelivery {
  delivery_id: number | string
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
