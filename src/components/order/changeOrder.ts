import { shallowReactive } from 'vue'
import { isUnanswered, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { Failure } from '@/types/reply'
import { warnOfUnanswered } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { escapeText } from '@/utils/markup'
import { $toast } from '@/utils/toast'

/** What is under way for an order, by its full id. */
const held = shallowReactive(new Map<string, Promise<unknown>>())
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

/** The same for one thing of its kind, so that a slow printer holds up nothing else. Failures are toasted. */
export async function runTap(id: string, kind: string, run: () => unknown) {
  try {
    await holdOrder(`${kind} ${id}`, async () => run())
  } catch (error) {
    showFailure(error)
  }
}

export const isUnderWay = (id: string) => held.has(id)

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

/** What staff call the orders that were listed. */
export const orderNames = new Map<string, string>()
/** Names orders in a message about them: others may stand in their place by now. */
export const nameOrders = (ids: string[]) => ids.flatMap((id) => orderNames.get(id) ?? []).join('、')

/** Orders about which the user is still to be warned. */
let lost: string[] = []
let isWarning = false

/** Not a toast: the next one, or a hasty second try, would come before it has been read. */
async function warn(ids: string[]) {
  $toast.close()
  lost.push(...ids)
  if (isWarning) return
  isWarning = true
  while (lost.length) {
    const names = nameOrders(lost)
    lost = []
    await warnOfUnanswered(`${escapeText(names)}订单`).catch(() => {})
  }
  isWarning = false
}

/** Whether a call failed without an answer: what it asked for may have been done all the same, and the user is told so. */
export function mayBeDone(error: unknown, id: string | string[]) {
  if (!isUnanswered(error)) return false
  // A call that was cancelled, mostly by a logout, has none.
  if ((error as Failure).message) void warn([id].flat())
  return true
}

/**
 * Sends a request that changes orders and tells everybody. What had no answer may have been done all the same: only a
 * list knows more, and the handler ends as if the user had left.
 */
async function tellChange<T>(id: string | string[], request: () => Promise<T>, tag?: string) {
  try {
    const reply = await request()
    if (reply !== false) orderChanged(id, tag)
    return reply
  } catch (error) {
    if (!mayBeDone(error, id)) {
      // The order may not be what its list shows.
      eventBus.$emit('refreshOrder')
      throw error
    }
    orderChanged(id, tag)
    throw 'close'
  }
}

/** Whether no list shows an order's latest change yet. The one that should may have been lost on the way. */
function waitsForList(id: string) {
  if (changed.has(id)) eventBus.$emit('resetOrder', { id })
  return changed.has(id)
}

/**
 * Sends a request that changes an order, unless another change is under way or not on show yet. Answers whether it was
 * done; `request` may answer false when it was not.
 */
export async function changeOrder(id: string, request: () => Promise<unknown>, tag?: string) {
  if (waitsForList(id)) return false
  return !!(await holdOrder(id, async () => (await tellChange(id, request, tag)) !== false))
}

/**
 * The same for what the user has filled in or agreed to, which is not dropped without a word: it resolves with the
 * reply, or rejects with the reason why nothing was sent. Takes several orders too.
 */
export async function submitChange<T>(id: string | string[], request: () => Promise<T>, tag?: string) {
  const ids = [id].flat()
  if (ids.filter(waitsForList).length || ids.some(isChanging)) {
    throw { message: '订单正在更新，请稍后再试' } satisfies Failure
  }
  const sending = tellChange(id, request, tag)
  for (const each of ids) holdOrder(each, () => sending).catch(() => {})
  return sending
}

/** What the same tap does next with an order that it has changed needn't wait for a list. */
export const goOnWith = (id: string) => void changed.delete(id)

function asked(isAmong: (id: string) => boolean) {
  const known = [...changed].filter(([id]) => isAmong(id))
  return (isShown = (_id: string) => true) => {
    for (const [id, change] of known) if (changed.get(id) === change && isShown(id)) changed.delete(id)
  }
}

/**
 * Whoever asks a back end for a list of orders says so before, and calls the function given back once the answer stands
 * on the screen: from then on orders that were changed before can be changed again.
 */
export const ordersAsked = (isEleme: boolean) => asked((id) => orderRoot(id).isEleme === isEleme)

/** The same for a page that shows one order, which no list need hold. */
export const orderAsked = (order: string) => asked((id) => id === order)
