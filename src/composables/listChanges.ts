import { $api, countFailures } from '@/api'

interface List {
  renew: () => unknown
  /** Value of `now` when the list was shown. */
  since: number
}

/** The lists that are visible now. */
const lists = new Set<List>()
/** Counts up when a list is shown or a button sends something, to tell which came first. */
let now = 0

/**
 * Loads the visible lists again: all of them, or only those shown after `since`. Resolves once they show the new data.
 */
export const renewLists = (since = 0) =>
  Promise.allSettled([...lists].filter((list) => list.since > since).map((list) => list.renew()))

/** Registers a visible list, which is then loaded again after changes. The returned function ends that. */
export function follow(renew: () => unknown) {
  const list = { renew, since: ++now }
  lists.add(list)
  return () => void lists.delete(list)
}

/** Number of requests from buttons that are still running, on all pages. */
let sending = 0
/**
 * Number of failed calls when all lists were last loaded again. If several running buttons notice the same failure, the
 * lists are loaded only once.
 */
let known = 0

/**
 * Sends a request, and loads the visible lists again when it has succeeded or failed: the user may be on another page
 * by then, another phone may have made the change first, or the reply may be lost. With `readsOwn` the caller reloads
 * its own list after a success, and only lists that were shown since the request began are loaded here.
 */
export async function followed<T>(send: () => Promise<T>, readsOwn = false) {
  const began = ++now
  const failures = countFailures()
  let isDone = false
  sending++
  try {
    const answer = await send()
    isDone = true
    return answer
  } finally {
    sending--
    const hasFailed = countFailures() > Math.max(failures, known)
    if (hasFailed) known = countFailures()
    void renewLists((isDone && !readsOwn) || hasFailed ? 0 : began)
  }
}

/**
 * Cancels running requests when the user goes on to something else. While a button is sending, nothing is
 * cancelled: the user would never learn whether that worked.
 */
export const cancelReading = () => void (sending || $api.callCancel())
