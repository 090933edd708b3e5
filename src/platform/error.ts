/** UNSUPPORTED: this browser can't do what was asked. REFUSED: the user or the system said no. */
export const UNSUPPORTED = -1
export const REFUSED = -2

/**
 * Why a service of the phone failed. If the user cancels, that is no failure: the service answers null or an
 * empty list.
 */
export class PlatformError extends Error {
  override readonly name = 'PlatformError'

  constructor(
    /** `UNSUPPORTED`, `REFUSED`, or the HTTP status of a download. */
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}
