/** The envelope in which every server root answers. */
export interface Reply<T = unknown> {
  errno?: number | string
  /** Some replies carry it in place of `errno`. */
  status?: number | string
  /** The production assistant's success code. */
  code?: number | string
  message?: string
  data?: T
}

/**
 * What a failed call rejects with: the service's reply, a transport error, or, when the call was
 * cancelled or ended the login, an empty record.
 */
export interface Failure<T = unknown> extends Reply<T> {
  /** Present when the server answered with an HTTP error. */
  response?: { status: number; data: unknown }
  /** The phone was offline: the request never left it. */
  isUnsent?: boolean
}
