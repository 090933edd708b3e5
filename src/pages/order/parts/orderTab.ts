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
  // It can be chosen and seen there alone: elsewhere it would hide orders without a word.
  const dispatch_status = (status === 'delivery' && dispatch) || 0
  return { ...place, source, city, shop_id, dispatch_status }
}

/** Asks for the first orders of a tab before its page is there. */
export function askFirstPage(status: string, filters: OrderQuery) {
  const asked = backEndsOf(filters.source, useSettingStore().getSettingConfig.is_eleme)
  return Promise.all(asked.map((backEnd) => askEarly(paths[backEnd], pageQuery(status, 1, filters), 'get')))
}

/** A load that is done by then, in milliseconds, doesn't cover the screen. */
const SOON = 200
let newestMask = 0

/** Covers the screen until the load is done, or a later one that covers it too. */
async function maskLongLoad(load: Promise<void>) {
  const mask = ++newestMask
  const timer = setTimeout(() => mask === newestMask && $loading.open(), SOON)
  await load
  clearTimeout(timer)
  if (mask === newestMask) $loading.close()
}

/** The orders of both back ends under one tab, as far down as the user has been. */
export function createOrderTab({ value: status, title }: OrderTab, filters: OrderQuery) {
  const settings = useSettingStore()
  const tab = shallowReactive({
    status,
    title,
    rows: [] as Order[],
    /** No page follows. */
    isEnded: true,
    /** Nothing has changed since the rows came. */
    isLoaded: false,
    /** An answer or a failure has come: without rows there is nothing to show. */
    isAnswered: false,
    /** Names the orders that could not be brought up to date. */
    missing: '',

    /** The rows stand on the screen. */
    shown() {
      for (const tell of untold.splice(0)) tell()
    },

    /** The user has come to these orders, the first and the last in sight: old ones are brought up to date. */
    look(first: string, last: string) {
      // While a finger holds back the news, rows on show may have left the list or moved within it.
      const seen = [first, last].flatMap((id) => pageOf.get(id) ?? [])
      // A last page without orders may have some by now.
      if (last === tab.rows.at(-1)?.id) seen.push(Math.max(depth - 1, 0))
      if (seen.length) sight = { from: Math.min(...seen), to: Math.max(...seen) }
      if (!isBusy) void catchUp()
    },

    untick: () => tab.rows.forEach((order) => (order.is_checked = false)),

    /** From the first page, with nothing ticked. */
    reload(isMasked = true) {
      tab.untick()
      sight = { from: 0, to: 0 }
      const loading = load(0, 0, { isAsked: true, isAnew: true })
      return isMasked ? maskLongLoad(loading) : loading
    },

    /** Brings the orders in sight up to date, unseen. The others follow when the user comes to them. */
    async renew() {
      if (isBusy) isBehind = true
      else await renewSight()
    },

    /** The user asks once more for what is missing, and hears of it when that fails again. */
    retry() {
      isTold = false
      return tab.renew()
    },

    /** One further page. */
    async next() {
      if (!isGrowing && !tab.isEnded) await load(depth, depth)
    },

    /** The tab comes on show: answers with the load that it needs, if any. */
    open() {
      if (tab.isLoaded || isBusy) return
      return tab.isAnswered ? tab.renew() : tab.reload()
    },

    /** Something has changed: the next `open` asks again. */
    expire() {
      tab.isLoaded = false
      changed = newest
      if (isBusy) isBehind = true
    },

    /** Another filter: nothing of what is here, or on its way, belongs to it. */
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
  /** Which page each order stands on. */
  let pageOf = new Map<string, number>()
  /** How many pages the user has asked for. */
  let depth = 0
  /** The pages of the orders on show. */
  let sight = { from: 0, to: 0 }
  /** The user knows that some orders are missing or old. */
  let isTold = false
  let newest = 0
  /** Earlier requests belong to another filter. */
  let oldest = 0
  /** The newest request for orders that were there before, and the latest that each back end has answered. */
  let renewal = 0
  const answered: Partial<Record<BackEnd, number>> = {}
  /** Requests up to this one don't know of the latest change. */
  let changed = 0
  let isBusy = false
  /** The load under way brings a further page, or starts the list over. */
  let isGrowing = false
  /** Something changed while a load was under way, which may not know of it. */
  let isBehind = false
  const isStale = (known?: OrderPage) => !known || known.of <= changed

  /** Tell that orders have come, once the user sees them. */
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
  /** And has sent something for each page. */
  const isWhole = (backEnd: BackEnd) =>
    isHeard(backEnd) && everyPage().every((at) => pages[backEnd]?.[at]?.of)

  /** The pages that a back end has sent take their place, unless a newer request has brought them already. */
  function take(backEnd: BackEnd, from: number, got: Order[][], of: number) {
    const known = new Map(tab.rows.map((order) => [order.id, order]))
    const sort = orderBy(sortCode())
    for (const [index, records] of got.entries()) {
      const at = from + index
      // The user may have started the list over meanwhile.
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
    // Whoever has just failed may have sent a full page before.
    const last = Object.values(pages).reduce((sum, known) => sum + (known[depth - 1]?.orders.length ?? 0), 0)
    tab.isEnded = last < PAGE_SIZE
  }

  /**
   * Loads the pages from one index to another. A back end that fails keeps the orders that it had; one that answers
   * after a newer load has begun is still heard, or a slow one would never be while news keep coming.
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
    // The merchant may have left a platform meanwhile, and with it a back end.
    pages = Object.fromEntries(asked.map((backEnd) => [backEnd, pages[backEnd] ?? []]))

    await askBackEnds(
      asked,
      (backEnd) => Promise.all(numbers.map((number) => getPage(backEnd, number))),
      ({ came, missing, message }) => {
        if (request < oldest) return
        if (request === newest && missing.length < asked.length) {
          depth = isAnew ? 1 : Math.max(depth, to + 1)
          if (isAnew) for (const backEnd of asked) pages[backEnd]!.splice(1)
          // Else it would be asked for the same page again at once.
          for (const backEnd of missing) answered[backEnd] = 0
        }
        const news = from < Math.max(depth, 1) ? asked.filter((backEnd) => came[backEnd]) : []
        for (const backEnd of news) {
          take(backEnd, from, came[backEnd]!, request)
          answered[backEnd] = Math.max(answered[backEnd] ?? 0, request)
          // An order on another page is still shown as it was.
          const isNew = (id: string) => (pages[backEnd]?.[pageOf.get(id)!]?.of ?? request) >= request
          untold.push(() => tell[backEnd](isNew))
        }
        if (news.length) show()
        // The newer one tells what is missing.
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
    // Nobody waits for these: under a mask the list would stay covered as long as news keep coming.
    if (isBehind) void renewSight()
    else void catchUp()
  }

  const renewSight = () => load(sight.from, sight.to)

  /**
   * Asks for what is in sight and older than the latest change, and for pages that never came. A back end that is down
   * isn't asked for its own sake.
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
