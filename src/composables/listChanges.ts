import { $api, countFailures } from '@/api'

interface List {
  renew: () => unknown
  /** When it came on show. */
  since: number
}

/** Those on show. */
const lists = new Set<List>()
/** Counts what lists and buttons do, to tell what came first. */
let now = 0

/** Has the lists on show read again: all, or those that have come since. Resolves once they show what has come. */
export const renewLists = (since = 0) =>
  Promise.allSettled([...lists].filter((list) => list.since > since).map((list) => list.renew()))

/** Has a list follow from now on; the function given back ends that. */
export function follow(renew: () => unknown) {
  const list = { renew, since: ++now }
  lists.add(list)
  return () => void lists.delete(list)
}

/** How much of what buttons send is under way, on all pages. */
let sending = 0
/** So many calls had failed when all lists were read again. */
let known = 0

/**
 * Sends something, and the lists on show are read again once it is done or has failed: whoever sends it may have gone by
 * then, another phone may have been faster, or the answer been lost. With `readsOwn` the sender does it himself after
 * a success, and only those follow that have come since.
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
 * Ends what is being read, for whoever goes on to something else. What a button has sent is not taken back: nobody would
 * learn whether it was done.
 */
export const cancelReading = () => void (sending || $api.callCancel())
