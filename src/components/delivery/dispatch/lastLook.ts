import { goOnWith, holdOrder, isUnderWay, nameOrders, orderIsFree } from '@/components/order/changeOrder'
import type { DispatchContext, DispatchEntry, DispatchGroup } from '@/types/delivery'
import type { Order } from '@/types/order'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { $confirmNew, askYesNo } from '@/utils/dialog'
import { onThisPage } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { $loading, underMask } from '@/utils/toast'
import { getContext } from './context'

/*
 * The last check before a request that calls or cancels couriers. While a view, sheet or dialog was open here, a
 * colleague may have called a courier on another phone: then the user is told, and asked whether to go on.
 */

type Lists = Pick<DispatchContext, 'logistic' | 'wait_take_logistic' | 'wait_pickup_logistic'>

/**
 * An order as the user sees it: its id (with the "e" of the second back end), and its record from a list or the
 * dispatch context. An id alone means: as far as the user knows, no courier was called.
 */
export interface SeenOrder extends Lists, Partial<Pick<Order, 'status' | 'delivery'>> {
  id: string
  /** Names of the courier companies to call. If one of them was called already, the user is asked. */
  chosen?: string[]
}

/** A courier company that was called. `name` is empty if the service sends none, as for some platforms' couriers. */
interface Called {
  name: string
  /** "delivery": no courier has accepted yet, "pickup": one is on the way, "done": the order is finished. */
  status: string
}

/** Lists who was called for an order. A courier of whom only the order's status tells is included. */
export function calledFor({ status, delivery, ...lists }: Omit<SeenOrder, 'id'>): Called[] {
  const called = (name = '', state = '') => ({ name, status: state === 'delivering' ? 'pickup' : state })
  const entries = listOf<DispatchEntry | DispatchGroup>(lists.logistic).flatMap((each) =>
    'items' in each ? listOf<DispatchEntry>(each.items) : each,
  )
  const state = called(delivery?.logistic_name, status)
  const listed = [
    ...entries.map((each) => called(each.name, each.status)),
    ...listOf<DispatchEntry>(lists.wait_pickup_logistic).map(({ name }) => called(name, 'pickup')),
    ...listOf<DispatchEntry>(lists.wait_take_logistic).map(({ name }) => called(name, 'delivery')),
  ]
  const all = listed.some((each) => each.status === state.status) ? listed : [state, ...listed]
  return all.filter((each) => ['delivery', 'pickup', 'done'].includes(each.status))
}

const nameCourier = ({ name }: Called) => (name ? `“${escapeText(name)}”` : '配送员')

/** Names the couriers who have accepted an order, as HTML; empty if there are none. */
export function acceptedFor(order: SeenOrder) {
  const called = calledFor(order).filter(({ status }) => status === 'pickup')
  return [...new Set(called.map(nameCourier))].join('、')
}

/** Loads the latest state of an order. It waits for the order's running request and blocks new ones meanwhile. */
async function look(id: string): Promise<SeenOrder> {
  while (isUnderWay(id)) await orderIsFree(id)
  return { ...(await holdOrder(id, () => getContext(id, 1))), id }
}

/**
 * Like `look`, but before couriers are cancelled. A finished order has none to cancel, and neither has one about
 * which the service refuses to tell, such as a deleted one.
 */
async function lookWhomToCancel(id: string): Promise<SeenOrder> {
  const now = await look(id).catch((error: Failure): SeenOrder => {
    if (error.errno === undefined) throw error
    return { id }
  })
  return now.status === 'done' ? { id } : now
}

/** An order whose couriers are to be cancelled, as it is now; as it was shown, if that can't be told. */
export async function latestOf(order: SeenOrder): Promise<SeenOrder> {
  return { ...order, ...(await lookWhomToCancel(order.id).catch(() => order)) }
}

/**
 * Finds a courier company that the view didn't show as called, or whose courier has accepted the order meanwhile: to
 * call him off can cost money. Before a call, it can also be one that would be called twice.
 */
function newsOf(now: SeenOrder, { chosen = [], ...shown }: SeenOrder) {
  const known = calledFor(shown)
  const isKnown = ({ name, status }: Called) =>
    known.some((each) => (!name || each.name === name) && each.status === status)
  return calledFor(now).findLast((each) => chosen.includes(each.name) || !isKnown(each))
}

function tell(called: Called, isCall: boolean) {
  const { name, status } = called
  if (status === 'done') return '已完成'
  if (status === 'pickup' && !isCall) return `已有${nameCourier(called)}接单`
  return name ? `已发“${escapeText(name)}”` : '已发配送'
}

/** A single order is called "当前订单" in the question; several are listed by name. */
const namesFor = ({ length }: SeenOrder[]) =>
  length > 1 ? (id: string) => escapeText(nameOrders([id])) : () => '当前订单'

/** Loads the orders and asks the user until no called courier is news. Gives the ids of the orders that may go on. */
async function settle(orders: SeenOrder[], isCall: boolean, nameOf = namesFor(orders)): Promise<string[]> {
  const isHere = onThisPage()
  const latest = await Promise.all(orders.map(({ id }) => (isCall ? look : lookWhomToCancel)(id)))
  const news = latest.flatMap((now, at) => {
    const called = newsOf(now, orders[at]!)
    return called ? [{ id: now.id, text: nameOf(now.id) + tell(called, isCall) }] : []
  })
  if (!news.length) return latest.map(({ id }) => id)
  if (!isHere()) throw 'close'
  // The caller's loading mask would cover the question.
  $loading.close()
  const title = `${news.map(({ text }) => text).join('，')}，确认${isCall ? '再次发单' : '一并取消'}么？`
  const question = { title, titleAlign: 'center' } as const
  const others = latest.filter(({ id }) => !news.some((each) => each.id === id))
  if (!others.length) await $confirmNew(question)
  else if (!(await askYesNo(question))) return settle(others, isCall, nameOf)
  return settle(latest, isCall, nameOf)
}

/**
 * To be called directly before a request that calls couriers, after all other questions. Gives the ids of the
 * orders for which couriers may be called. If there are none, it rejects with how the user left the question.
 */
export async function agreeToCall(...orders: SeenOrder[]) {
  const ids = await settle(orders, true)
  // The user now knows who was called, so the request needn't wait until the order list shows it.
  ids.forEach(goOnWith)
  return ids
}

/**
 * Like `agreeToCall`, but before all couriers of some orders are cancelled. Call it when the user is asked whether
 * to cancel: it notes which couriers there are. After a yes, call the function that it returns: that one asks
 * again if more couriers were called meanwhile, or one has accepted.
 */
export function agreeToCancel(...orders: SeenOrder[]) {
  const meant = orders.map(async (order) => {
    const now = await latestOf(order)
    return now.status === order.status ? now : order
  })
  return () => underMask(async () => settle(await Promise.all(meant), false))
}
