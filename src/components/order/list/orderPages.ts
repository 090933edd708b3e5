import { shallowReactive } from 'vue'
import { orderLabel } from '@/components/order/card/orderFacts'
import { orderNames } from '@/components/order/changeOrder'
import { orderSorts } from '@/lib/const/orderFilter'
import type { Order } from '@/types/order'
import { withLists } from '@/utils/data'

/** The second back end holds the orders of one sales platform. */
export type BackEnd = 'main' | 'eleme'

type Numeric = number | string | undefined

/** Which back ends to ask for the orders of a platform, or of all. */
export function backEndsOf(source = '', isEleme?: Numeric): BackEnd[] {
  if (source === 'eleme') return ['eleme']
  return !source && Number(isEleme) > 0 ? ['main', 'eleme'] : ['main']
}

/** Whose orders can't be shown. */
export function missingText(missing: BackEnd[], asked: BackEnd[]) {
  if (missing.length === asked.length) return '订单'
  return missing.includes('eleme') ? '饿了么订单' : '饿了么以外的订单'
}

/** Compares two orders as the sort code says; without one the newest is first. */
export function orderBy(code: Numeric) {
  const [field, direction] = orderSorts[code as keyof typeof orderSorts] ?? (['order_time', -1] as const)
  return (a: Order, b: Order) => direction * ((Number(a[field]) || 0) - (Number(b[field]) || 0))
}

/** A page of a back end's list, with the number of the request that brought it: later ones know more. */
export interface OrderPage {
  orders: Order[]
  of: number
}

/** What came from each back end, page by page. */
export type OrderPages = Partial<Record<BackEnd, OrderPage[]>>

/**
 * The orders of all, page by page. Each page is sorted by itself, so that those above it keep their place; an order
 * stands only where it comes first.
 */
export function joinPages({ main = [], eleme = [] }: OrderPages, code: Numeric) {
  const ids = new Set<string>()
  return Array.from({ length: Math.max(main.length, eleme.length) }, (_, page) =>
    [...(main[page]?.orders ?? []), ...(eleme[page]?.orders ?? [])]
      .sort(orderBy(code))
      .filter(({ id }) => !ids.has(id) && ids.add(id)),
  )
}

interface News extends OrderPage {
  /** Index of the page. */
  at: number
  /** The list goes on after it. */
  isFull: boolean
  sort: (a: Order, b: Order) => number
  /** Whether a page must be asked for again. */
  isStale: (page?: OrderPage) => boolean
}

/**
 * A back end's list with a page that it has just sent. Orders that stood there and don't any more have left the list,
 * or moved to a page that wasn't asked for since: at its edge they stay on show until that one has answered.
 */
export function takePage(known: OrderPage[], { at, orders, of, isFull, sort, isStale }: News) {
  const pages = Array.from({ length: Math.max(known.length, at + 1) }, (_, page) => known[page] ?? noPage)
  const left = pages[at]!.orders.filter((order) => !orders.some(({ id }) => id === order.id))
  const [first, last] = [orders[0], orders.at(-1)]
  pages[at] = { orders, of }
  const up = at > 0 && isStale(pages[at - 1]) ? left.filter((order) => !first || sort(order, first) <= 0) : []
  const down = last && isFull && isStale(pages[at + 1]) ? left.filter((order) => sort(order, last) >= 0) : []
  if (up.length) pages[at - 1] = { ...pages[at - 1]!, orders: [...pages[at - 1]!.orders, ...up] }
  const next = pages[at + 1] ?? noPage
  if (down.length) pages[at + 1] = { ...next, orders: [...down, ...next.orders] }
  return pages
}

const noPage: OrderPage = { orders: [], of: 0 }

/** The record of an order as it came, to tell later whether the service has changed it. */
const sent = new WeakMap<Order, string>()

/** They are read by their truth: as a text, "0" would be on. */
const flags = [
  'need_pickup_code',
  'is_remark',
  'is_tips',
  'has_tip',
  'is_diff_tip',
  'show_track',
  'is_again_delivery_limit',
  'is_open_rider',
  'ignore_auto_confirm',
  'meal_btn_show',
  'meal_warning_time_show',
  'media_btn_show',
] as const

/** Cards write into their record, and everything that shows it follows. */
export function readOrder<T extends Order>(record: T): T {
  const order: T = shallowReactive({ ...record, id: String(record.id), is_checked: false })
  withLists<Order>(order, 'extra', 'goods', 'remind', 'media_images')
  for (const name of flags) if (typeof order[name] === 'string') order[name] = Number(order[name])
  sent.set(order, JSON.stringify(record))
  orderNames.set(order.id, orderLabel(order))
  return order
}

/** An order that the service hasn't changed keeps its record, and with it its card; a changed one its tick. */
export function renewOrder<T extends Order>(order: T, known?: T) {
  if (!known || known === order) return order
  if (sent.get(known) === sent.get(order)) return known
  order.is_checked = known.is_checked
  return order
}

const counters = [
  'created',
  'confirm',
  'subscribe',
  'delivery',
  'pickup',
  'delivering',
  'expect',
  'remind',
  'cancel',
  'meal',
  'audit',
  'media',
  'card',
] as const

/** How many orders stand under each tab, and in all. */
export type OrderCounters = Record<(typeof counters)[number] | 'total', number>

export interface CounterReply {
  count?: Record<string, number | string>
  total?: number | string
}

export function sumCounters(replies: CounterReply[]) {
  const sum = (read: (reply: CounterReply) => Numeric) =>
    replies.reduce((total, reply) => total + (Number.parseInt(String(read(reply))) || 0), 0)
  return Object.fromEntries([
    ['total', sum(({ total }) => total)],
    ...counters.map((name) => [name, sum(({ count }) => count?.[name])]),
  ]) as OrderCounters
}

const stale: Record<string, string[] | undefined> = {
  created: ['created'],
  confirm: ['created', 'confirm'],
  delivery: ['confirm', 'delivery'],
  pickup: ['delivery', 'pickup'],
  delivering: ['pickup', 'delivering'],
  expect: ['delivery', 'pickup', 'delivering', 'expect'],
  cancel: ['created', 'confirm', 'delivery', 'pickup', 'delivering', 'expect', 'cancel', 'remind'],
  remind: ['remind'],
  done: ['confirm', 'delivering', 'expect'],
}

/** The tabs whose lists an order has changed by reaching a status. */
export function statusMachine(status: string, former?: string) {
  if (status === 'delete' || status === 'edit') return former ? [former] : []
  return stale[status] ?? []
}

/** Orders of any status stand under these as well. */
const mixedTabs = ['subscribe', 'remind', 'meal', 'media', 'card', 'audit']

/** An order on its way is also called off, sent again or brought by the shop: it can come from any of these. */
const roadTabs = ['confirm', 'delivery', 'pickup', 'delivering', 'expect']

/** Whether a tab must be loaded anew after an order event. One that names no tab can have changed any. */
export function isStale(tab: string, status = '', former?: string) {
  const named = statusMachine(status, former)
  const isOnRoad = [...roadTabs, 'done'].includes(status)
  const left = former ? [former] : isOnRoad ? roadTabs : []
  return !named.length || [...named, ...left, ...mixedTabs].includes(tab)
}
