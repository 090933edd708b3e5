import { API_UPLOAD } from '@/config/settings'
import { PlatformError } from '@/platform'
import type { Failure, Reply } from '@/types/reply'
import { readJson } from '@/utils/json'
import { isAddress } from '@/utils/link'
import { $toast } from '@/utils/toast'
import { DAL } from './DAL'
import type { Fields, Query } from './HttpRequest'

export { http } from './HttpRequest'

/** The reply if it is a record. A missing or unreadable reply becomes an empty one, which fails without a message. */
const record = <T>(reply: unknown) => (reply && typeof reply === 'object' ? reply : {}) as Reply<T>

let failures = 0
/**
 * How many calls have failed. By this number `followed`, which reloads lists after a change, notices a failure even if
 * the code that sent the request has hidden it or thrown another error.
 */
export const countFailures = () => failures

/**
 * Counts a failure and throws it. Cancelled calls and calls that ended the login have no message, and aren't counted.
 */
function fail(failure: Failure): never {
  if (failure.message) failures++
  throw failure
}

function call<T>(
  url: string,
  params: Query | undefined,
  method: 'get',
  controller?: AbortController,
): Promise<Reply<T>>
function call<T>(
  url: string,
  params?: Fields,
  method?: string,
  controller?: AbortController,
): Promise<Reply<T>>
async function call<T>(url: string, params?: Query, method?: string, controller?: AbortController) {
  const reply = record<T>(await DAL.call(url, params, method, controller).catch(fail))
  if (Number(reply.errno || reply.status) === 1) return reply
  return fail(reply)
}

/** All requests to the service. `showFailure` can show what a failed call rejects with. */
export const $api = {
  /**
   * Calls a path of the main service, or a full address on another root. With the controller, the caller can cancel it:
   * the call then rejects with an empty record.
   */
  call,

  /** A signed call to the production assistant (制作助手). */
  async callSign<T>(url: string, params: object = {}) {
    const reply = record<T>(await DAL.callSign(url, params).catch(fail))
    if (reply.data && typeof reply.data === 'string') reply.data = readJson<T>(reply.data)
    if (Number.parseInt(String(reply.code)) === 200) return reply
    return fail(reply)
  },

  /** Posts one or more files. Resolves whatever the reply's code says: check its `data`. */
  async callUpload<T>(url: string, file: Blob | Blob[], extra: Fields = {}) {
    const reply = await DAL.callUpload(isAddress(url) ? url : API_UPLOAD + url, file, extra)
    if (reply === undefined) throw {} satisfies Failure
    return record<T>(reply)
  },

  /** Cancels every pending call of the app; they reject with an empty record. */
  callCancel: DAL.callCancel,

  /** These two have no callers and do nothing: the client has no options to set. */
  setOption(_options = {}) {},
  initOption(_options = {}) {},
}

/** Whether a call failed without an answer of the service: the request may have been carried out all the same. */
export function isUnanswered(error: unknown) {
  if (!error || typeof error !== 'object' || error instanceof Error) return false
  const { errno, status, code, response, isUnsent } = error as Failure
  return !isUnsent && (errno ?? status ?? code) === undefined && !(response && response.status < 500)
}

/** Shows the message of a failure as a toast, if it has one. Programming errors go to the error report instead. */
export function showFailure(error: unknown) {
  if (error instanceof Error && !(error instanceof PlatformError)) return reportError(error)
  const { message } = (error ?? {}) as Failure
  if (message) $toast(message)
}
