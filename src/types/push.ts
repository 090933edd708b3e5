/** The content of a push. Some of its fields are records, or the JSON text of one. */
export interface PushPayload {
  type?: string
  event?: string
  msg?: string
  data?: unknown
  id?: string | number
  path?: string
  delay_time?: number
  expire_time?: number
  msg_id?: string | number
}

export interface ImPush {
  type?: 'initiate_chat' | 'msg' | 'notify' | 'read_msg' | 'remind'
  data?: unknown
}

/** Reminds the staff that a customer is waiting for an answer. */
export interface ImReminder {
  remind_msg?: string
}

export interface TransferPush {
  /** How many orders the merchant can take over (转单). */
  number?: number
  msg?: string
}
