import { $api } from '@/api'
import type { DeliveryQuote, DispatchEntry, ServicePackage } from '@/types/delivery'
import type { Failure } from '@/types/reply'
import { $toast } from '@/utils/toast'
import { extrasKey } from './extras'
import { quoteRequest, takeFailure, takeQuote, type DispatchForm } from './quotes'
import type { DispatchStyle } from './style'

/**
 * Requests prices for one order and writes them into the courier companies' entries. `onPriced` runs after each
 * answer to `requestPrice`.
 */
export function usePricing(orderId: string, style: DispatchStyle, form: DispatchForm, onPriced: () => void) {
  let requestCount = 0

  async function requestQuote(entry: DispatchEntry) {
    const { url, fields } = quoteRequest(orderId, entry, form, style)
    return (await $api.call<Partial<DeliveryQuote>>(url, fields)).data ?? {}
  }

  /**
   * If several requests run for one entry, only the latest answer counts. With `isAnew`, service packages get their
   * preset ticks again.
   */
  async function requestPrice(entry: DispatchEntry, isAnew: boolean) {
    const request = (entry.asked = ++requestCount)
    entry.pricedFor = extrasKey(entry)
    const quote = await requestQuote(entry).catch(() => undefined)
    if (entry.asked !== request) return
    entry.asked = undefined
    if (quote) takeQuote(entry, quote, style, isAnew)
    else takeFailure(entry)
    onPriced()
  }

  /** Requests the price with other packages. Rejects with the reason if there is no price. */
  async function priceWith(entry: DispatchEntry, service_pkg_list: ServicePackage[]) {
    const quote = await requestQuote({ ...entry, service_pkg_list })
    if (quote.code || quote.amount === undefined) throw { message: quote.message } satisfies Failure
    return quote
  }

  function takePackages(entry: DispatchEntry, packages: ServicePackage[], quote: Partial<DeliveryQuote>) {
    // A running price request was sent with the former packages: its answer is ignored.
    entry.asked = undefined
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
      const quote = await priceWith(entry, packages)
      if (isWanted()) takePackages(entry, packages, quote)
    } catch (error) {
      if (isWanted()) $toast((error as Failure).message || '计价失败')
    }
    if (entry.asked === request) entry.asked = undefined
  }

  return { requestPrice, priceWith, takePackages, togglePackage }
}
