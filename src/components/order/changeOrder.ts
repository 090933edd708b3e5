/** Long enough for the page to show what a request has changed. */
const SETTLE_MS = 500

/** Full ids of the orders that are being changed, and "id action" of what was done a moment ago. */
const taken = new Set<string>()

/**
 * Sends a request that changes an order, one at a time for each order; a second tap acts no more than one did.
 * Answers whether it was done; `request` may answer false when it was not. Questions come before: one that a logout
 * takes away is never answered, and the order would stay locked.
 */
export async function changeOrder(id: string, action: string, request: () => Promise<unknown>) {
  const repeated = `${id} ${action}`
  if (taken.has(id) || taken.has(repeated)) return false
  taken.add(id)
  try {
    if ((await request()) === false) return false
  } finally {
    taken.delete(id)
  }
  taken.add(repeated)
  setTimeout(() => taken.delete(repeated), SETTLE_MS)
  return true
}
