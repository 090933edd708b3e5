/** What a push says. Some of its fields are records, or the JSON text of one. */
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

/** The customer's part of a chat message. */
export interface ImChatData {
  real_name?: string
  channel_tag?: string
  order_id?: string
  gender?: string | number
  remind_msg?: string
}

export interface TransferPush {
  /** How many orders were transferred. */
  number?: number
  msg?: string
}
