import { API_UPLOAD } from '@/config/settings'
import { PlatformError } from '@/platform'
import type { Failure, Reply } from '@/types/reply'
import { readJson } from '@/utils/json'
import { isAddress } from '@/utils/link'
import { $toast } from '@/utils/toast'
import { DAL } from './DAL'
import type { Fields, Query } from './HttpRequest'

export { http } from './HttpRequest'

/** The reply when it is a record. One that is missing or unreadable fails without a word. */
const record = <T>(reply: unknown) => (reply && typeof reply === 'object' ? reply : {}) as Reply<T>

let failures = 0
/** How many calls have failed. Whoever sends something compares: a failure may reach him in other words, or not at all. */
export const countFailures = () => failures

/** A call that was cancelled, and one that ended the login, says nothing, and is none. */
function fail(failure: Failure): never {
  if (failure.message) failures++
  throw failure
}

function call<T>(url: string, params: Query | undefined, method: 'get'): Promise<Reply<T>>
function call<T>(url: string, params?: Fields, method?: string): Promise<Reply<T>>
async function call<T>(url: string, params?: Query, method?: string) {
  const reply = record<T>(await DAL.call(url, params, method).catch(fail))
  if (Number(reply.errno || reply.status) === 1) return reply
  return fail(reply)
}

/** The way to the service. What a failed call rejects with, `showFailure` can show. */
export const $api = {
  /** Calls a path of the main service, or a full address on another root. */
  call,

  /** A signed call to the production assistant. */
  async callSign<T>(url: string, params: object = {}) {
    const reply = record<T>(await DAL.callSign(url, params).catch(fail))
    if (reply.data && typeof reply.data === 'string') reply.data = readJson<T>(reply.data)
    if (Number.parseInt(String(reply.code)) === 200) return reply
    return fail(reply)
  },

  /** Posts a file or several. The reply isn't judged: look into its `data`. */
  async callUpload<T>(url: string, file: Blob | Blob[], extra: Fields = {}) {
    const reply = await DAL.callUpload(isAddress(url) ? url : API_UPLOAD + url, file, extra)
    if (reply === undefined) throw {} satisfies Failure
    return record<T>(reply)
  },

  /** Cancels every pending call of the app; they reject with an empty record. */
  callCancel: DAL.callCancel,

  /** The client has no options to set. */
  setOption(_options = {}) {},
  initOption(_options = {}) {},
}

/** Whether a call failed without an answer of the service: what it asked for may have been done all the same. */
export function isUnanswered(error: unknown) {
  if (!error || typeof error !== 'object' || error instanceof Error) return false
  const { errno, status, code, response, isUnsent } = error as Failure
  return !isUnsent && (errno ?? status ?? code) === undefined && !(response && response.status < 500)
}

/** Tells the user why something failed, if there is anything to tell. Faults of the client go to the error report. */
export function showFailure(error: unknown) {
  if (error instanceof Error && !(error instanceof PlatformError)) return reportError(error)
  const { message } = (error ?? {}) as Failure
  if (message) $toast(message)
}
