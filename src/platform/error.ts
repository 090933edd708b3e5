/** UNSUPPORTED: this browser can't do it. REFUSED: it could, but the user or the system said no. */
export const UNSUPPORTED = -1
export const REFUSED = -2

/** Why a service of the phone failed. A user who cancels is no failure: that answers null or an empty list. */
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
