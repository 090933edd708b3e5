import type { Reply } from '@/types/reply'
import { service } from '@/utils/service'
import { $api } from './index'
import type { Fields } from './HttpRequest'

/** An answer that nobody takes by then, in milliseconds, is out of date. */
const FRESH = 3000
const replies = new Map<string, Promise<Reply>>()
/** With the login: an answer to the former one is nobody's. */
const keyOf = (url: string, params: Fields = {}) => service.getToken() + url + JSON.stringify(params)

/** At the start of the client: asks for data while the code that takes them is still loading. */
export async function askEarly(url: string, params?: Fields, method?: string) {
  const key = keyOf(url, params)
  const reply = $api.call(url, params, method)
  replies.set(key, reply)
  setTimeout(() => replies.delete(key), FRESH)
  // Whoever takes the answer hears of a failure.
  await reply.catch(() => {})
}

/** The answer to the same call, if it was asked for early; it is given once. */
export function takeEarly<T>(url: string, params?: Fields) {
  if (!replies.size) return
  const key = keyOf(url, params)
  const reply = replies.get(key)
  replies.delete(key)
  return reply as Promise<Reply<T>> | undefined
}
