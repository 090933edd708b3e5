import { shallowReactive } from 'vue'
import { isUnanswered, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { Failure } from '@/types/reply'
import { warnOfUnanswered } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { escapeText } from '@/utils/markup'
import { $toast } from '@/utils/toast'

/** Actions that are running, by order id (with the "e" of the second back end); those of `runTap` by kind and id. */
const held = shallowReactive(new Map<string, Promise<unknown>>())
/** Orders that were changed here, or may have been, until a list shows their new state. */
const changed = new Map<string, symbol>()

/**
 * Runs an action on an order, one at a time for each order: further taps do nothing. Ask the user questions
 * before calling this, or the order stays locked while the question is open.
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

/** Like `holdOrder`, but only for actions of one kind: a slow printer stops nothing else. Toasts failures. */
export async function runTap(id: string, kind: string, run: () => unknown) {
  try {
    await holdOrder(`${kind} ${id}`, async () => run())
  } catch (error) {
    showFailure(error)
  }
}

export const isUnderWay = (id: string) => held.has(id)

/** Resolves once no action is running for an order. */
export const orderIsFree = async (id: string) => void (await held.get(id)?.catch(() => {}))

/** Whether an order is being changed, or was changed and no list shows that yet. */
export const isChanging = (id: string) => held.has(id) || changed.has(id)

/**
 * Tells all screens that one or several orders were changed here. These orders can't be changed again until a
 * list shows their new state: the buttons on the screen still belong to the old one.
 */
export function orderChanged(id: string | string[], tag?: string) {
  for (const each of [id].flat()) changed.set(each, Symbol(each))
  if (typeof id === 'string') eventBus.$emit('resetOrder', { id, tag })
  else eventBus.$emit('resetOrder')
}

/** The names that staff use for orders, by id; set when an order is listed. */
export const orderNames = new Map<string, string>()
/** Names orders in a message: by the time the user reads it, the list may show others in their place. */
export const nameOrders = (ids: string[]) => ids.flatMap((id) => orderNames.get(id) ?? []).join('、')

/** Orders about which the user must still be warned, because a request got no answer. */
let lost: string[] = []
let isWarning = false

/** Uses a dialog: a toast could be replaced, or the user could try again, before it was read. */
async function warn(ids: string[]) {
  $toast.close()
  lost.push(...ids)
  if (isWarning) return
  isWarning = true
  while (lost.length) {
    const names = nameOrders(lost)
    lost = []
    await warnOfUnanswered(escapeText(names) || '订单').catch(() => {})
  }
  isWarning = false
}

/** Whether a request failed without an answer. It may have been carried out, so the user is warned. */
export function mayBeDone(error: unknown, id: string | string[]) {
  if (!isUnanswered(error)) return false
  // A request that was cancelled, mostly by a logout, has no message and needs no warning.
  if ((error as Failure).message) void warn([id].flat())
  return true
}

/**
 * Sends a request that changes orders, and tells all screens. If the answer is lost, the change may have been
 * made and only a list can tell: the promise then rejects as if the user had closed a question.
 */
async function tellChange<T>(id: string | string[], request: () => Promise<T>, tag?: string) {
  try {
    const reply = await request()
    if (reply !== false) orderChanged(id, tag)
    return reply
  } catch (error) {
    if (!mayBeDone(error, id)) {
      // The order may have changed since its list was loaded.
      eventBus.$emit('refreshOrder')
      throw error
    }
    orderChanged(id, tag)
    throw 'close'
  }
}

/** Whether no list shows an order's latest change yet. If so, asks for the list again: its reply may have been lost. */
function waitsForList(id: string) {
  if (changed.has(id)) eventBus.$emit('resetOrder', { id })
  return changed.has(id)
}

/**
 * Sends a request that changes an order, unless another change is running or not yet shown by a list.
 * Resolves with whether it was done; `request` can resolve with false if it wasn't.
 */
export async function changeOrder(id: string, request: () => Promise<unknown>, tag?: string) {
  if (waitsForList(id)) return false
  return !!(await holdOrder(id, async () => (await tellChange(id, request, tag)) !== false))
}

/**
 * Like `changeOrder`, but for what the user has filled in or agreed to, which must not be dropped silently.
 * Resolves with the reply, or rejects with the reason why nothing was sent. Also takes several orders.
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

/** Lets the same tap go on with an order that it has just changed, without waiting for a list. */
export const goOnWith = (id: string) => void changed.delete(id)

function asked(isAmong: (id: string) => boolean) {
  const known = [...changed].filter(([id]) => isAmong(id))
  return (isShown = (_id: string) => true) => {
    for (const [id, change] of known) if (changed.get(id) === change && isShown(id)) changed.delete(id)
  }
}

/**
 * Call this before you request a list of orders from a back end, and call the returned function once the
 * reply is on the screen. Orders that were changed before the request can then be changed again.
 */
export const ordersAsked = (isEleme: boolean) => asked((id) => orderRoot(id).isEleme === isEleme)

/** Like `ordersAsked`, for a page that shows a single order, which may not be in any list. */
export const orderAsked = (order: string) => asked((id) => id === order)
