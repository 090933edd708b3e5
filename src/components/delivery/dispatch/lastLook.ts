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
 * The last look before a request that calls or cancels couriers: while a view, a sheet or a question is open here, a
 * colleague can call somebody on another phone.
 */

type Lists = Pick<DispatchContext, 'logistic' | 'wait_take_logistic' | 'wait_pickup_logistic'>

/**
 * An order by its full id, with what the view shows of it: its record in a list, or the context of a dispatch. Without
 * that nobody was called for it, as far as staff know.
 */
export interface SeenOrder extends Lists, Partial<Pick<Order, 'status' | 'delivery'>> {
  id: string
  /** Names of the providers that are to be called. One that is on its way already is asked about. */
  chosen?: string[]
}

/** Somebody who was called. Whom no list names, such as own people of some platforms, has no name. */
interface Called {
  name: string
  /** "delivery": nobody has answered, "pickup": a courier is on the way, "done": the order is finished. */
  status: string
}

/** Who was called for an order. Where the lists don't have them all, its own status tells. */
function calledFor({ status, delivery, ...lists }: SeenOrder): Called[] {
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

/** What has become of an order. Nothing else is asked of it from here in between. */
async function look(id: string): Promise<SeenOrder> {
  while (isUnderWay(id)) await orderIsFree(id)
  return { ...(await holdOrder(id, () => getContext(id, 1))), id }
}

/** A finished order has nobody to call off, nor has one of which the service refuses to tell. */
async function lookWhomToCancel(id: string): Promise<SeenOrder> {
  const now = await look(id).catch((error: Failure) => {
    if (error.errno === undefined) throw error
    return { id, status: undefined }
  })
  return now.status === 'done' ? { id } : now
}

/**
 * Who is there now and wasn't shown, or is to be called again. For a call it is news, too, that somebody who was only
 * asked comes by now.
 */
function newsOf(now: SeenOrder, { chosen = [], ...shown }: SeenOrder, isCall: boolean) {
  const known = calledFor(shown)
  const isKnown = ({ name, status }: Called) =>
    known.some((each) => (!name || each.name === name) && (each.status === status || (!!name && !isCall)))
  return calledFor(now).findLast((each) => chosen.includes(each.name) || !isKnown(each))
}

const tell = ({ name, status }: Called) =>
  status === 'done' ? '已完成' : name ? `已发“${escapeText(name)}”` : '已发配送'

/** One order is the one on show; several are told apart by what staff call them. */
const namesFor = ({ length }: SeenOrder[]) =>
  length > 1 ? (id: string) => escapeText(nameOrders([id])) : () => '当前订单'

/** Asks until nobody is there whom staff don't know of. */
async function settle(orders: SeenOrder[], isCall: boolean, nameOf = namesFor(orders)): Promise<string[]> {
  const isHere = onThisPage()
  const latest = await Promise.all(orders.map(({ id }) => (isCall ? look : lookWhomToCancel)(id)))
  const news = latest.flatMap((now, at) => {
    const called = newsOf(now, orders[at]!, isCall)
    return called ? [{ id: now.id, text: nameOf(now.id) + tell(called) }] : []
  })
  if (!news.length) return latest.map(({ id }) => id)
  if (!isHere()) throw 'close'
  // A mask of the caller would lie over the question.
  $loading.close()
  const title = `${news.map(({ text }) => text).join('，')}，确认${isCall ? '再次发单' : '一并取消'}么？`
  const question = { title, titleAlign: 'center' } as const
  const others = latest.filter(({ id }) => !news.some((each) => each.id === id))
  if (!others.length) await $confirmNew(question)
  else if (!(await askYesNo(question))) return settle(others, isCall, nameOf)
  return settle(latest, isCall, nameOf)
}

/**
 * Comes directly before a request that calls couriers, after all other questions. Answers for which of the orders they
 * may be called; when that is none, it rejects with how the question was left.
 */
export async function agreeToCall(...orders: SeenOrder[]) {
  const ids = await settle(orders, true)
  // The list may show it late; here it is known who comes.
  ids.forEach(goOnWith)
  return ids
}

/**
 * The same before all couriers of some orders are called off. It is called as the question about them opens, since it
 * means those who are there then; what it gives is called once that is answered.
 */
export function agreeToCancel(...orders: SeenOrder[]) {
  const meant = orders.map(async (order) => {
    const now = await lookWhomToCancel(order.id).catch(() => order)
    return now.status === order.status ? now : order
  })
  return () => underMask(async () => settle(await Promise.all(meant), false))
}
