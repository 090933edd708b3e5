import { shallowReactive } from 'vue'
import { orderLabel } from '@/components/order/card/orderFacts'
import { orderNames } from '@/components/order/changeOrder'
import { orderSorts } from '@/lib/const/orderFilter'
import type { Order } from '@/types/order'
import { withLists } from '@/utils/data'

/** The second back end ("eleme") holds the orders of one sales platform, 饿了么. */
export type BackEnd = 'main' | 'eleme'

type Numeric = number | string | undefined

/** Which back ends to ask for the orders of a platform, or of all. */
export function backEndsOf(source = '', isEleme?: Numeric): BackEnd[] {
  if (source === 'eleme') return ['eleme']
  return !source && Number(isEleme) > 0 ? ['main', 'eleme'] : ['main']
}

/** Names the orders that couldn't be loaded, as text for the user. */
export function missingText(missing: BackEnd[], asked: BackEnd[]) {
  if (missing.length === asked.length) return '订单'
  return missing.includes('eleme') ? '饿了么订单' : '饿了么以外的订单'
}

/** Compares two orders by a sort code; without a code the newest order comes first. */
export function orderBy(code: Numeric) {
  const [field, direction] = orderSorts[code as keyof typeof orderSorts] ?? (['order_time', -1] as const)
  return (a: Order, b: Order) => direction * ((Number(a[field]) || 0) - (Number(b[field]) || 0))
}

/** A page of a back end's list. `of`: number of the request that loaded it; a higher number is newer. */
export interface OrderPage {
  orders: Order[]
  of: number
}

/** The pages that each back end has sent. */
export type OrderPages = Partial<Record<BackEnd, OrderPage[]>>

/**
 * Merges the lists of both back ends, page by page. Each page is sorted by itself, so that the orders above
 * it keep their place. An order that is on two pages is shown only on the first.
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
  /** Further pages follow this one. */
  isFull: boolean
  sort: (a: Order, b: Order) => number
  /** Whether a page must be asked for again. */
  isStale: (page?: OrderPage) => boolean
}

/**
 * Puts a page that was just loaded into a back end's list. Orders that it no longer has have left the list, or
 * moved to the page before or after. Until that page is reloaded too, they are shown at its edge.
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

/** Each order as text, as the service sent it: tells later whether the service has changed the order. */
const sent = new WeakMap<Order, string>()

/** Fields that are read as true or false: as a text, "0" would count as true. */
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

/** Makes the record of a loaded order. Cards write into it, and everything that shows the order is updated. */
export function readOrder<T extends Order>(record: T): T {
  const order: T = shallowReactive({ ...record, id: String(record.id), is_checked: false })
  withLists<Order>(order, 'extra', 'goods', 'remind', 'media_images')
  for (const name of flags) if (typeof order[name] === 'string') order[name] = Number(order[name])
  sent.set(order, JSON.stringify(record))
  orderNames.set(order.id, orderLabel(order))
  return order
}

/** An order that the service hasn't changed keeps its record and its card. A changed one keeps its tick. */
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

/** How many orders there are under each tab, and in total. */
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

/** The tabs whose lists change when an order gets this status. */
export function statusMachine(status: string, former?: string) {
  if (status === 'delete' || status === 'edit') return former ? [former] : []
  return stale[status] ?? []
}

/** Tabs with orders of any status. */
const mixedTabs = ['subscribe', 'remind', 'meal', 'media', 'card', 'audit']

/** A dispatched order can be cancelled, sent again or delivered by the shop: it can leave any of these tabs. */
const roadTabs = ['confirm', 'delivery', 'pickup', 'delivering', 'expect']

/** Whether a tab must be reloaded after an order event. An event that names no tab may concern all tabs. */
export function isStale(tab: string, status = '', former?: string) {
  const named = statusMachine(status, former)
  const isOnRoad = [...roadTabs, 'done'].includes(status)
  const left = former ? [former] : isOnRoad ? roadTabs : []
  return !named.length || [...named, ...left, ...mixedTabs].includes(tab)
}
