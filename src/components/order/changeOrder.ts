import { showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { Failure } from '@/types/reply'
import { eventBus } from '@/utils/eventBus'

/** What is under way for an order, by its full id. */
const held = new Map<string, Promise<unknown>>()
/** Orders that were changed, or may have been, until their new state stands on the screen. */
const changed = new Map<string, symbol>()

/**
 * Runs something that a tap asks of an order, one at a time for each order; further taps do nothing. Questions come
 * before: an order that waits for an answer would stay locked.
 */
export async function holdOrder<T>(id: string, run: () => Promise<T>): Promise<T | undefined> {
  if (held.has(id)) return
  const running = run()
  held.set(id, running)
  try {
    return await running
  } finally {
    held.delete(id)
  }
}

/** Settles once nothing is under way for an order. */
export const orderIsFree = async (id: string) => void (await held.get(id)?.catch(() => {}))

/** Whether an order is being changed, or was and no list shows it yet. */
export const isChanging = (id: string) => held.has(id) || changed.has(id)

/**
 * Tells everybody that an order, or several, were changed here. They take no further change until a list shows what they
 * are now.
 */
export function orderChanged(id: string | string[], tag?: string) {
  for (const each of [id].flat()) changed.set(each, Symbol(each))
  if (typeof id === 'string') eventBus.$emit('resetOrder', { id, tag })
  else eventBus.$emit('resetOrder')
}

/** Whether a call failed without an answer: what it asked for may have been done all the same. */
export function isUnanswered(error: unknown) {
  if (typeof error !== 'object' || error instanceof Error) return false
  const { errno, status } = (error ?? {}) as Failure
  return (errno ?? status) === undefined
}

/**
 * Sends a request that changes orders and tells everybody. What had no answer may have been done all the same: only a
 * list knows more, and the handler ends as if the user had left.
 */
export async function tellChange<T>(id: string | string[], request: () => Promise<T>, tag?: string) {
  try {
    const reply = await request()
    if (reply !== false) orderChanged(id, tag)
    return reply
  } catch (error) {
    if (!isUnanswered(error)) throw error
    orderChanged(id, tag)
    showFailure(error)
    throw 'close'
  }
}

/**
 * Sends a request that changes an order, unless another change is under way or not on show yet. Answers whether it was
 * done; `request` may answer false when it was not.
 */
export async function changeOrder(id: string, request: () => Promise<unknown>, tag?: string) {
  if (changed.has(id)) {
    // The list that should show the change may have been lost on the way.
    eventBus.$emit('resetOrder', { id })
    return false
  }
  return !!(await holdOrder(id, async () => (await tellChange(id, request, tag)) !== false))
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
