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

/** A customer waits for an answer. */
export interface ImReminder {
  remind_msg?: string
}

export interface TransferPush {
  /** How many orders were transferred. */
  number?: number
  msg?: string
}
