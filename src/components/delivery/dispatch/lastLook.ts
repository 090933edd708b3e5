import { goOnWith, holdOrder, isUnderWay, nameOrders, orderIsFree } from '@/components/order/changeOrder'
import type { DispatchContext, DispatchEntry, DispatchGroup } from '@/types/delivery'
import type { Order } from '@/types/order'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { dateFormat } from '@/utils/date'
import { $confirmNew, askYesNo } from '@/utils/dialog'
import { hasLayers, onThisView } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { $toast, underMask } from '@/utils/toast'
import { getContext } from './context'

/*
 * The last check before a request that calls or cancels couriers. While a view, sheet or dialog was open here, a
 * colleague may have called a courier on another phone: then the user is told, and asked whether to go on.
 */

/**
 * An order as the user sees it: its id (with the "e" of the second back end), and its record from a list or the
 * dispatch context. An id alone means: as far as the user knows, no courier was called. Without `delivery`, the user
 * sees the order's state, but not who delivers it.
 */
export interface SeenOrder
  extends Pick<DispatchContext, 'logistic'>, Partial<Pick<Order, 'status' | 'delivery'>> {
  id: string
  wait_take_logistic?: { name: string }[]
  wait_pickup_logistic?: { name: string }[]
  /** Names of the courier companies to call. If one of them was called already, the user is asked. */
  chosen?: string[]
  /** The answer that the dispatch shows. If the order has moved since, a call rejects with `OrderMoved`. */
  loaded?: DispatchContext
}

/** A colleague has moved the order to another shop, place or day. */
export interface OrderMoved extends Failure {
  /** What has changed, as the user calls it. */
  moved: string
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

/** Names those of the called couriers who have accepted, as HTML; empty if there are none. */
function nameAccepted(called: Called[]) {
  const accepted = called.filter(({ status }) => status === 'pickup')
  return [...new Set(accepted.map(({ name }) => (name ? `“${escapeText(name)}”` : '配送员')))].join('、')
}

export const acceptedFor = (order: SeenOrder) => nameAccepted(calledFor(order))

/** Milliseconds after which the last look is given up. It changes nothing, and blocks the order until its answer. */
const LONGEST_LOOK = 30_000

async function readSoon(id: string) {
  const controller = new AbortController()
  const timer = setTimeout(() => controller.abort(), LONGEST_LOOK)
  try {
    return await getContext(id, 1, controller)
  } catch (error) {
    throw controller.signal.aborted ? ({ message: '网络开小差' } satisfies Failure) : error
  } finally {
    clearTimeout(timer)
  }
}

const positive = (value: unknown) => (Number(value) > 0 ? Number(value) : undefined)

function dayOf(time: unknown) {
  const seconds = positive(time)
  return seconds && dateFormat(new Date(seconds * 1000), 'yyyyMMdd')
}

/**
 * From where, to where and for when couriers are called, each with the user's word for it. Two places can have the same
 * masked address: then their distance tells them apart, of which 0 or less stands for none.
 */
const marksOf = (order: DispatchContext & Partial<Pick<Order, 'delivery_time'>>) => [
  { name: '发货门店', value: order.shop_id },
  { name: '收货地址', value: order.address },
  { name: '收货地址', value: order.map_address },
  { name: '收货地址', value: positive(order.delivery_distance) },
  { name: '送达时间', value: order.is_subscribe },
  { name: '送达时间', value: dayOf(order.delivery_time) },
]

/** Compares what both answers have. */
function needSame(shown: DispatchContext, now: DispatchContext) {
  const latest = marksOf(now)
  const moved = marksOf(shown).find(({ value }, at) => {
    const other = latest[at]!.value
    return String(value ?? other) !== String(other ?? value)
  })
  if (moved) {
    throw { message: `${moved.name}已修改，请核对后再发单`, moved: moved.name } satisfies OrderMoved
  }
}

/** Loads the latest state of an order. It waits for the order's running request and blocks new ones meanwhile. */
async function look({ id, loaded }: SeenOrder): Promise<SeenOrder> {
  while (isUnderWay(id)) await orderIsFree(id)
  const now = await holdOrder(id, () => readSoon(id))
  if (now && loaded) needSame(loaded, now)
  return { ...now, id, loaded }
}

/**
 * Like `look`, but before couriers are cancelled. A finished order has none to cancel, and neither has one about
 * which the service refuses to tell, such as a deleted one.
 */
async function lookWhomToCancel({ id }: SeenOrder): Promise<SeenOrder> {
  const now = await look({ id }).catch((error: Failure): SeenOrder => {
    if (error.errno === undefined) throw error
    return { id }
  })
  return now.status === 'done' ? { id } : now
}

/** An order whose couriers are to be cancelled, as it is now; as it was shown, if that can't be told. */
export async function latestOf(order: SeenOrder): Promise<SeenOrder> {
  return { ...order, ...(await lookWhomToCancel(order).catch(() => order)) }
}

/**
 * Finds the courier companies that the view didn't show as called, or whose courier has accepted the order meanwhile:
 * to call him off can cost money. Before a call, it also finds those that would be called twice.
 */
function newsOf(now: SeenOrder, { chosen = [], ...shown }: SeenOrder) {
  const known = calledFor(shown)
  const isKnown = ({ name, status }: Called) =>
    known.some((each) => (!name || each.name === name) && each.status === status)
  return calledFor(now).filter((each) => chosen.includes(each.name) || !isKnown(each))
}

/** Before a cancel, who has accepted matters most. */
function tell(news: Called[], isCall: boolean) {
  const accepted = !isCall && nameAccepted(news)
  if (accepted) return `已有${accepted}接单`
  const { name, status } = news.at(-1)!
  if (status === 'done') return '已完成'
  return name ? `已发“${escapeText(name)}”` : '已发配送'
}

/**
 * A single order is called "当前订单" in the question; several are listed by name. So is an order from whose card the user
 * has gone on to something else, such as the dispatch of the next order: that one would be taken for "当前订单".
 */
function namesFor({ length }: SeenOrder[]) {
  const wasCovered = hasLayers()
  return (ids: string[]) =>
    ((length > 1 || (hasLayers() && !wasCovered)) && escapeText(nameOrders(ids))) || '当前订单'
}

/** Ends a task with an open question, whose user has left in the belief that all is done. */
function endUnasked(orders: SeenOrder[], isCall: boolean): never {
  const names = nameOrders(orders.map(({ id }) => id))
  $toast(`${names}${isCall ? '未发单' : '操作未完成'}，请重新操作`)
  throw 'close'
}

/** Loads the orders and asks the user until no called courier is news. Gives the ids of the orders that may go on. */
async function settle(
  orders: SeenOrder[],
  isCall: boolean,
  nameOf = namesFor(orders),
  isHere = onThisView(),
): Promise<string[]> {
  const latest = await Promise.all(orders.map(isCall ? look : lookWhomToCancel))
  const news = latest.flatMap((now, at) => {
    const called = newsOf(now, orders[at]!)
    return called.length ? [{ id: now.id, text: tell(called, isCall) }] : []
  })
  if (!news.length) return latest.map(({ id }) => id)
  if (!isHere()) endUnasked(orders, isCall)
  const told = [...new Set(news.map(({ text }) => text))].map((text) => {
    const same = news.filter((each) => each.text === text)
    return nameOf(same.map(({ id }) => id)) + text
  })
  const title = `${told.join('，')}，确认${isCall ? '再次发单' : '一并取消'}么？`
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
 * again if more couriers were called meanwhile, or if one has accepted whom the order as shown doesn't name.
 */
export function agreeToCancel(...orders: SeenOrder[]) {
  const meant = orders.map(async (order) => {
    const now = await latestOf(order)
    if (now.status !== order.status) return order
    // Of several who still wait, a card shows only one. They cost nothing, so the others need no question.
    const waiting = calledFor(now).filter(({ status }) => status === 'delivery')
    // The status would make a courier without a name known, even if he wasn't on show.
    const status = order.delivery === undefined ? undefined : order.status
    return { ...order, status, wait_take_logistic: waiting }
  })
  return () => {
    const isHere = onThisView()
    return underMask(async () => settle(await Promise.all(meant), false, undefined, isHere))
  }
}
