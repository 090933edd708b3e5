import { shallowReactive } from 'vue'
import { $api } from '@/api'
import { askEarly, takeEarly } from '@/api/early'
import { API_ELEME } from '@/config/settings'
import { useSettingStore } from '@/store/modules/setting'
import type { Order } from '@/types/order'
import type { OrderTab } from '@/types/setting'
import { $loading, $toast } from '@/utils/toast'
import { ordersAsked } from '@/components/order/changeOrder'
import { askBackEnds } from '@/components/order/list/askBackEnds'
import {
  backEndsOf,
  joinPages,
  missingText,
  orderBy,
  readOrder,
  renewOrder,
  takePage,
  type BackEnd,
  type OrderPage,
  type OrderPages,
} from '@/components/order/list/orderPages'
import type { OrderQuery } from '@/components/order/list/useOrderFilter'

const PAGE_SIZE = 10
const paths = { main: '/order/list/', eleme: `${API_ELEME}/order/index/` }

function pageQuery(status: string, page: number, { source, dispatch, city, shop_id, sort }: OrderQuery) {
  const place = { status, count: PAGE_SIZE, page, last_index: 0, order: sort[status] ?? 0 }
  // Only the tab "delivery" shows this filter: elsewhere it would hide orders without the user noticing.
  const dispatch_status = (status === 'delivery' && dispatch) || 0
  return { ...place, source, city, shop_id, dispatch_status }
}

/** Requests the first orders of a tab while the order list is still being set up, so that they come sooner. */
export function askFirstPage(status: string, filters: OrderQuery) {
  const asked = backEndsOf(filters.source, useSettingStore().getSettingConfig.is_eleme)
  return Promise.all(asked.map((backEnd) => askEarly(paths[backEnd], pageQuery(status, 1, filters), 'get')))
}

/** Milliseconds that a load may take before a mask covers the screen. */
const SOON = 200
let newestMask = 0

/** Covers the screen with a mask if the load takes long. If a later load does so too, the mask stays until its end. */
async function maskLongLoad(load: Promise<void>) {
  const mask = ++newestMask
  const timer = setTimeout(() => mask === newestMask && $loading.open(), SOON)
  await load
  clearTimeout(timer)
  if (mask === newestMask) $loading.close()
}

/** The orders of both back ends under one tab, as far as the user has scrolled. "Page": a page of rows. */
export function createOrderTab({ value: status, title }: OrderTab, filters: OrderQuery) {
  const settings = useSettingStore()
  const tab = shallowReactive({
    status,
    title,
    rows: [] as Order[],
    /** No further page follows. */
    isEnded: true,
    /** Nothing has changed since the orders were loaded. */
    isLoaded: false,
    /** An answer or a failure has arrived: if there are no orders, the list can say so. */
    isAnswered: false,
    /** Names the orders that couldn't be updated, as text for the user. */
    missing: '',
    /** The user has set a filter, which may hide orders of this tab. */
    get isFiltered() {
      const { source, city, shop_id, dispatch_status } = pageQuery(status, 1, filters)
      return [source, city, shop_id, dispatch_status].some(Boolean)
    },

    /** Called once the orders are on the screen: then changed ones can be changed again (`ordersAsked`). */
    shown() {
      for (const tell of untold.splice(0)) tell()
    },

    /** Called with the first and the last order in view: orders that are out of date are loaded again. */
    look(first: string, last: string) {
      // Rows stay on the screen while a finger is on it, even if they have left the list or moved to another page.
      const seen = [first, last].flatMap((id) => pageOf.get(id) ?? [])
      // The last page may have been empty, but have orders by now.
      if (last === tab.rows.at(-1)?.id) seen.push(Math.max(depth - 1, 0))
      if (seen.length) sight = { from: Math.min(...seen), to: Math.max(...seen) }
      if (!isBusy) void catchUp()
    },

    untick: () => tab.rows.forEach((order) => (order.is_checked = false)),

    /** Starts again at the first page, with no order ticked. */
    reload(isMasked = true) {
      tab.untick()
      sight = { from: 0, to: 0 }
      const loading = load(0, 0, { isAsked: true, isAnew: true })
      return isMasked ? maskLongLoad(loading) : loading
    },

    /** Updates the orders in view, without a mask. The others are updated when the user scrolls to them. */
    async renew() {
      if (isBusy) isBehind = true
      else await renewSight()
    },

    /** The user tries again to load missing orders, and is told if that fails again. */
    retry() {
      isTold = false
      return tab.renew()
    },

    /** Loads one further page. */
    async next() {
      if (!isGrowing && !tab.isEnded) await load(depth, depth)
    },

    /** Called when the tab is opened. Returns the load that it needs, if any. */
    open() {
      if (tab.isLoaded || isBusy) return
      return tab.isAnswered ? tab.renew() : tab.reload()
    },

    /** Something has changed: the next `open` loads the orders again. */
    expire() {
      tab.isLoaded = false
      changed = newest
      if (isBusy) isBehind = true
    },

    /** The filter was changed: removes all orders, and ignores replies that are still on their way. */
    clear() {
      oldest = renewal = ++newest
      isBusy = isGrowing = false
      pages = {}
      depth = 0
      sight = { from: 0, to: 0 }
      isTold = false
      Object.assign(tab, { rows: [], isEnded: true, isLoaded: false, isAnswered: false, missing: '' })
    },
  })

  let pages: OrderPages = {}
  /** The index of the page on which each order is shown. */
  let pageOf = new Map<string, number>()
  /** The number of pages that the user has requested. */
  let depth = 0
  /** The first and the last page with orders in view. */
  let sight = { from: 0, to: 0 }
  /** The user was told that some orders are missing or out of date. */
  let isTold = false
  let newest = 0
  /** Requests before this one belong to a former filter. */
  let oldest = 0
  /** Number of the newest request that reloads known pages. `answered`: the latest one answered by each back end. */
  let renewal = 0
  const answered: Partial<Record<BackEnd, number>> = {}
  /** Requests up to this number were sent before the latest change. */
  let changed = 0
  let isBusy = false
  /** The running load brings a further page, or starts the list again. */
  let isGrowing = false
  /** Something has changed while a load was running, whose reply may not show it yet. */
  let isBehind = false
  const isStale = (known?: OrderPage) => !known || known.of <= changed

  /** To be called once the loaded orders are on the screen: then changed ones can be changed again (`ordersAsked`). */
  const untold: (() => void)[] = []

  const sortCode = () => filters.sort[status] ?? 0

  async function getPage(backEnd: BackEnd, number: number) {
    const path = paths[backEnd]
    const query = pageQuery(status, number, filters)
    const early = tab.isAnswered ? undefined : takeEarly<Order[]>(path, query)
    const { data } = await (early ?? $api.call<Order[]>(path, query, 'get'))
    return Array.isArray(data) ? data.map(readOrder) : []
  }

  const everyPage = (end = depth) => Array.from({ length: end }, (_, at) => at)

  /** Whether a back end has answered the newest request. */
  const isHeard = (backEnd: BackEnd) => (answered[backEnd] ?? 0) >= renewal
  /** Whether a back end has answered the newest request, and has sent every page. */
  const isWhole = (backEnd: BackEnd) =>
    isHeard(backEnd) && everyPage().every((at) => pages[backEnd]?.[at]?.of)

  /** Stores the pages that a back end has sent, unless a newer request has loaded them already. */
  function take(backEnd: BackEnd, from: number, got: Order[][], of: number) {
    const known = new Map(tab.rows.map((order) => [order.id, order]))
    const sort = orderBy(sortCode())
    for (const [index, records] of got.entries()) {
      const at = from + index
      // The user may have started the list again in the meantime.
      if (at >= Math.max(depth, 1) || (pages[backEnd]?.[at]?.of ?? 0) > of) continue
      const orders = records.map((order) => renewOrder(order, known.get(order.id)))
      const isFull = records.length >= PAGE_SIZE
      pages[backEnd] = takePage(pages[backEnd] ?? [], { at, orders, of, isFull, sort, isStale })
    }
  }

  function show() {
    const joined = joinPages(pages, sortCode())
    pageOf = new Map(joined.flatMap((orders, at) => orders.map(({ id }) => [id, at])))
    tab.rows = joined.flat()
    // A back end that has just failed may have sent a full page before: then further orders follow.
    const last = Object.values(pages).reduce((sum, known) => sum + (known[depth - 1]?.orders.length ?? 0), 0)
    tab.isEnded = last < PAGE_SIZE
  }

  /**
   * Loads the pages from index `from` to `to`. A back end that fails keeps its old orders. A reply counts
   * even if a newer load has begun: otherwise a slow back end would never count while news keep coming.
   */
  async function load(from: number, to: number, { isAsked = false, isAnew = false } = {}) {
    const request = ++newest
    isBusy = true
    isGrowing = isAnew || to >= depth
    if (from < Math.max(depth, sight.to + 1)) renewal = request
    if (from <= sight.from) isBehind = false
    const asked = backEndsOf(filters.source, settings.getSettingConfig.is_eleme)
    const numbers = Array.from({ length: to - from + 1 }, (_, index) => from + index + 1)
    const tell = { main: ordersAsked(false), eleme: ordersAsked(true) }
    // If the merchant no longer has orders on one of the back ends, its old orders are removed here.
    pages = Object.fromEntries(asked.map((backEnd) => [backEnd, pages[backEnd] ?? []]))

    await askBackEnds(
      asked,
      (backEnd) => Promise.all(numbers.map((number) => getPage(backEnd, number))),
      ({ came, missing, message }) => {
        if (request < oldest) return
        if (request === newest && missing.length < asked.length) {
          depth = isAnew ? 1 : Math.max(depth, to + 1)
          if (isAnew) for (const backEnd of asked) pages[backEnd]!.splice(1)
          // Otherwise the back end that failed would get the same request again at once.
          for (const backEnd of missing) answered[backEnd] = 0
        }
        const news = from < Math.max(depth, 1) ? asked.filter((backEnd) => came[backEnd]) : []
        for (const backEnd of news) {
          take(backEnd, from, came[backEnd]!, request)
          answered[backEnd] = Math.max(answered[backEnd] ?? 0, request)
          // An order on a page that wasn't loaded now still shows its old state, so it can't be changed again yet.
          const isNew = (id: string) => (pages[backEnd]?.[pageOf.get(id)!]?.of ?? request) >= request
          untold.push(() => tell[backEnd](isNew))
        }
        if (news.length) show()
        // The reply to the newer request will tell what is missing.
        if (request < renewal) return

        const behind = asked.filter((backEnd) => !isWhole(backEnd))
        tab.missing = behind.length ? missingText(behind, asked) : ''
        tab.isLoaded = !behind.length && renewal > changed
        tab.isAnswered = true
        if (message && (isAsked || !isTold)) $toast(`${message}\n${missingText(missing, asked)}暂时无法更新`)
        isTold = behind.length > 0
      },
    )
    if (request !== newest) return
    isBusy = isGrowing = false
    // Not awaited: the loading mask closes when this load ends, and steady news would keep it open.
    if (isBehind) void renewSight()
    else void catchUp()
  }

  const renewSight = () => load(sight.from, sight.to)

  /**
   * Loads pages in view that are older than the latest change, and pages that never arrived. A back end that
   * is down gets no extra requests.
   */
  async function catchUp() {
    if (renewal <= changed) return
    const heard = (Object.keys(pages) as BackEnd[]).filter(isHeard)
    const isDue = (at: number, known?: OrderPage) =>
      at >= sight.from && at <= sight.to ? isStale(known) : !known?.of
    const due = everyPage(Math.max(depth, sight.to + 1)).filter((at) =>
      heard.some((backEnd) => isDue(at, pages[backEnd]![at])),
    )
    if (due.length) await load(due[0]!, due.at(-1)!)
  }

  return tab
}

export type OrderTabList = ReturnType<typeof createOrderTab>
