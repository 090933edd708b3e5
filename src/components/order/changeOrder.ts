import { orderRoot } from '@/api/orderRoot'
import { eventBus } from '@/utils/eventBus'

/** Full ids of the orders for which something is under way. */
const held = new Set<string>()
/** Orders that were changed, until their new state stands on the screen. */
const changed = new Map<string, symbol>()

/**
 * Runs something that a tap asks of an order, one at a time for each order; further taps do nothing. Questions come
 * before: an order that waits for an answer would stay locked.
 */
export async function holdOrder<T>(id: string, run: () => Promise<T>): Promise<T | undefined> {
  if (held.has(id)) return
  held.add(id)
  try {
    return await run()
  } finally {
    held.delete(id)
  }
}

/** Tells everybody that orders were changed here. They take no further change until a list shows what they are now. */
export function orderChanged(id: string, tag?: string) {
  changed.set(id, Symbol(id))
  eventBus.$emit('resetOrder', { id, tag })
}

/**
 * Sends a request that changes an order, unless another change is under way or not on show yet. Answers whether it was
 * done; `request` may answer false when it was not.
 */
export async function changeOrder(id: string, request: () => Promise<unknown>) {
  if (changed.has(id)) {
    // The list that should show the change may have been lost on the way.
    eventBus.$emit('resetOrder', { id })
    return false
  }
  const isDone = await holdOrder(id, async () => (await request()) !== false)
  if (isDone) orderChanged(id)
  return !!isDone
}

/** What the same tap does next with an order that it has changed needn't wait for a list. */
export const goOnWith = (id: string) => void changed.delete(id)

/**
 * Whoever asks a back end for a list of orders says so before, and calls the function given back once the answer stands
 * on the screen: from then on orders that were changed before can be changed again.
 */
export function ordersAsked(isEleme: boolean) {
  const known = [...changed].filter(([id]) => orderRoot(id).isEleme === isEleme)
  return () => {
    for (const [id, change] of known) if (changed.get(id) === change) changed.delete(id)
  }
}
