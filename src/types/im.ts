type Id = number | string

/** A chat with a customer, as the service sends it. */
export interface Conversation {
  id: Id
  /** The online shop through which the customer writes. */
  channel_id?: Id
  channel_tag?: string
  channel_name?: string
  /** The customer's id on the sales platform. */
  source_id?: Id
  open_receive_id?: Id
  session_id?: Id
  /** The order's number on the sales platform. */
  order_source_id?: Id
  name?: string
  real_name?: string
  gender?: Id
  /** The last digits of the customer's phone number. */
  tail_num?: string
  last_msg_id?: Id
}
