import { $api, showFailure } from '@/api'
import type { DeliveryQuote, DispatchEntry, ServicePackage } from '@/types/delivery'
import type { Failure } from '@/types/reply'
import { extrasKey } from './extras'
import { quoteRequest, takeFailure, takeQuote, type DispatchForm } from './quotes'
import type { DispatchStyle } from './style'

/**
 * Requests prices for one order and writes them into the courier companies' entries. `onPriced` runs after each
 * answer to `requestPrice`.
 */
export function usePricing(
  orderId: string,
  style: DispatchStyle,
  form: DispatchForm,
  onPriced: (entry: DispatchEntry) => void,
) {
  let requestCount = 0
  /** The running requests, by their entry; "sheet" is the one of the sheet with service packages. */
  const running = new Map<DispatchEntry | 'sheet', AbortController>()
  /** The entries that wait for a price, each with the `isAnew` of its request. */
  const missing = new Map<DispatchEntry, boolean>()
  let isPaused = false

  /**
   * Ends a running request, as nobody needs its answer any more. A courier company may never answer, and the phone has
   * only six connections for all requests.
   */
  function end(key: DispatchEntry | 'sheet') {
    running.get(key)?.abort()
    running.delete(key)
  }

  /** Of the requests with the same key only the latest one runs on. */
  async function requestQuote(entry: DispatchEntry, key: DispatchEntry | 'sheet') {
    end(key)
    const controller = new AbortController()
    running.set(key, controller)
    const { url, fields } = quoteRequest(orderId, entry, form, style)
    try {
      return (await $api.call<Partial<DeliveryQuote>>(url, fields, 'post', controller)).data ?? {}
    } finally {
      if (running.get(key) === controller) running.delete(key)
    }
  }

  /** With `isAnew`, service packages get their preset ticks again. */
  async function requestPrice(entry: DispatchEntry, isAnew: boolean) {
    const request = (entry.asked = ++requestCount)
    entry.pricedFor = extrasKey(entry)
    missing.set(entry, isAnew)
    if (isPaused) return
    const quote = await requestQuote(entry, entry).catch(() => undefined)
    if (entry.asked !== request) return
    entry.asked = undefined
    missing.delete(entry)
    if (quote) takeQuote(entry, quote, style, isAnew)
    else takeFailure(entry)
    onPriced(entry)
  }

  function endAll() {
    // With another number, the end of its request is no answer.
    for (const entry of missing.keys()) entry.asked = ++requestCount
    for (const key of running.keys()) end(key)
  }

  /** Ends all requests without a word. Until `resumePrices`, missing prices stay missing. */
  function pausePrices() {
    isPaused = true
    endAll()
  }

  function resumePrices() {
    if (!isPaused) return
    isPaused = false
    for (const [entry, isAnew] of missing) void requestPrice(entry, isAnew)
  }

  /** Other entries take the place of the present ones. */
  function forgetPrices() {
    endAll()
    missing.clear()
  }

  /** Requests the price with other packages. Rejects with the reason if there is no price. */
  async function priceWith(
    entry: DispatchEntry,
    service_pkg_list: ServicePackage[],
    key: DispatchEntry | 'sheet' = 'sheet',
  ) {
    const quote = await requestQuote({ ...entry, service_pkg_list }, key)
    if (quote.code || quote.amount === undefined) {
      throw { message: quote.message || '计价失败' } satisfies Failure
    }
    return quote
  }

  function takePackages(entry: DispatchEntry, packages: ServicePackage[], quote: Partial<DeliveryQuote>) {
    // A running price request was sent with the former packages.
    entry.asked = undefined
    missing.delete(entry)
    end(entry)
    entry.service_pkg_list = packages
    entry.pricedFor = extrasKey(entry)
    takeQuote(entry, quote, style, false)
  }

  /** Ticks or unticks a package once the new price has come. Without a price nothing changes. */
  async function togglePackage(entry: DispatchEntry, changed: ServicePackage) {
    if (entry.asked) return
    const packages = (entry.service_pkg_list ?? []).map((each) =>
      each === changed ? { ...each, is_checked: !each.is_checked } : each,
    )
    const request = (entry.asked = ++requestCount)
    const isWanted = () => entry.asked === request && entry.is_checked
    try {
      const quote = await priceWith(entry, packages, entry)
      if (isWanted()) takePackages(entry, packages, quote)
    } catch (error) {
      if (isWanted()) showFailure(error)
    }
    if (entry.asked === request) entry.asked = undefined
  }

  return { requestPrice, pausePrices, resumePrices, forgetPrices, priceWith, takePackages, togglePackage }
}
