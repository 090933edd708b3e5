import type { Reply } from '@/types/reply'
import { service } from '@/utils/service'
import { $api } from './index'
import type { Fields } from './HttpRequest'

/** Milliseconds. A reply that nobody has taken by then is out of date, and is dropped. */
const FRESH = 3000
const replies = new Map<string, Promise<Reply>>()
/** Contains the login token, so that the reply to a former login is never used for the next one. */
const keyOf = (url: string, params: Fields = {}) => service.getToken() + url + JSON.stringify(params)

/** Asks for data at the client's start, while the code that uses them is still loading. */
export async function askEarly(url: string, params?: Fields, method?: string) {
  const key = keyOf(url, params)
  const reply = $api.call(url, params, method)
  replies.set(key, reply)
  setTimeout(() => replies.delete(key), FRESH)
  // Failures are left to the caller of `takeEarly`, who gets the same promise.
  await reply.catch(() => {})
}

/** The reply to the same call, if `askEarly` has sent it. Each reply is given out once. */
export function takeEarly<T>(url: string, params?: Fields) {
  if (!replies.size) return
  const key = keyOf(url, params)
  const reply = replies.get(key)
  replies.delete(key)
  return reply as Promise<Reply<T>> | undefined
}
