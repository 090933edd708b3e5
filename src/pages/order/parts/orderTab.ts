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
  readOrder,
  renewOrder,
  type BackEnd,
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
async function underMask(load: Promise<void>) {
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

    untick: () => tab.rows.forEach((order) => (order.is_checked = false)),

    /** From the first page, with nothing ticked. */
    reload(isMasked = true) {
      tab.untick()
      return isMasked ? underMask(load(1, 1, true)) : load(1, 1, true)
    },

    /** Brings the pages on show up to date, unseen. */
    async renew() {
      if (isBusy) isBehind = true
      else await load(1, Math.max(page, 1))
    },

    /** The user asks once more for what is missing, and hears of it when that fails again. */
    retry() {
      behind = []
      return tab.renew()
    },

    async next() {
      if (!isBusy && !tab.isEnded) await load(page + 1, page + 1)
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
      renewal = ++newest
      renewed = { main: renewal, eleme: renewal }
      isBusy = false
      pages = {}
      page = 0
      behind = []
      Object.assign(tab, { rows: [], isEnded: true, isLoaded: false, isAnswered: false, missing: '' })
    },
  })

  let pages: OrderPages = {}
  /** The last page that came. */
  let page = 0
  /** Whose orders are missing or old. */
  let behind: BackEnd[] = []
  let newest = 0
  /** The newest load from the first page on, and the one that each back end's orders are of. */
  let renewal = 0
  let renewed: Partial<Record<BackEnd, number>> = {}
  /** Loads up to this one don't know of the latest change. */
  let changed = 0
  let isBusy = false
  /** Something changed while a load was under way, which may not know of it. */
  let isBehind = false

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

  /** A back end's orders with the pages that it has just sent, as far down as the list goes. */
  function withPages(backEnd: BackEnd, from: number, got: Order[][]) {
    const known = new Map(tab.rows.map((order) => [order.id, order]))
    const all = [...(pages[backEnd] ?? [])]
    for (const [index, orders] of got.entries())
      all[from - 1 + index] = orders.map((order) => renewOrder(order, known.get(order.id)))
    return all.slice(0, page || 1)
  }

  /** Whether a back end has sent all that is on show since the newest load from the first page on. */
  const isWhole = (backEnd: BackEnd) =>
    renewed[backEnd] === renewal && Array.from({ length: page }).every((_, at) => pages[backEnd]?.[at])

  /**
   * Loads one further page, or all from the first on. A back end that fails keeps the orders that it had; one that
   * answers after a newer load has begun is still heard, or a slow one would never be while news keep coming.
   */
  async function load(from: number, to: number, isAsked = false) {
    const request = ++newest
    if (from === 1) renewal = request
    const asked = backEndsOf(filters.source, settings.getSettingConfig.is_eleme)
    const numbers = Array.from({ length: to - from + 1 }, (_, index) => from + index)
    isBusy = true
    isBehind = false
    const answered = { main: ordersAsked(false), eleme: ordersAsked(true) }
    // The merchant may have left a platform meanwhile, and with it a back end.
    pages = Object.fromEntries(asked.map((backEnd) => [backEnd, pages[backEnd] ?? []]))

    await askBackEnds(
      asked,
      (backEnd) => Promise.all(numbers.map((number) => getPage(backEnd, number))),
      ({ came, missing, message }) => {
        if (request === newest && missing.length < asked.length) {
          page = to
          tab.isEnded = Object.values(came).reduce((sum, got) => sum + got.at(-1)!.length, 0) < PAGE_SIZE
        }
        const news = asked.filter((backEnd) => came[backEnd] && request >= (renewed[backEnd] ?? 0))
        for (const backEnd of news) {
          pages[backEnd] = withPages(backEnd, from, came[backEnd]!)
          untold.push(answered[backEnd])
          if (from === 1) renewed[backEnd] = request
        }
        if (news.length) tab.rows = joinPages(pages, sortCode())
        // The newer one tells what is missing.
        if (request < renewal) return

        const wasBehind = behind.length > 0
        behind = asked.filter((backEnd) => !isWhole(backEnd))
        tab.missing = behind.length ? missingText(behind, asked) : ''
        tab.isLoaded = !behind.length && renewal > changed
        tab.isAnswered = true
        if (message && (isAsked || !wasBehind))
          $toast(`${message}\n${missingText(missing, asked)}暂时无法更新`)
      },
    )
    if (request !== newest) return
    isBusy = false
    // Nobody waits for this one: under a mask the list would stay covered as long as news keep coming.
    if (isBehind) void load(1, Math.max(page, 1))
  }

  return tab
}

export type OrderTabList = ReturnType<typeof createOrderTab>
