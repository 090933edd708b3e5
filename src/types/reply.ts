/** The form in which all servers of the service reply. */
export interface Reply<T = unknown> {
  errno?: number | string
  /** Some replies have this field in place of `errno`. */
  status?: number | string
  /** The success code in replies for the production assistant (制作助手). */
  code?: number | string
  message?: string
  data?: T
}

/**
 * What a failed call rejects with: the service's reply, a transport error, or, when the call was
 * cancelled or ended the login, an empty record.
 */
export interface Failure<T = unknown> extends Reply<T> {
  /** Set if the server has answered with an HTTP error. */
  response?: { status: number; data: unknown }
  /** True: the phone was offline, so the request was never sent. */
  isUnsent?: boolean
}
