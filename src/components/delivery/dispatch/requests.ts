import { orderRoot } from '@/api/orderRoot'
import type { DispatchEntry } from '@/types/delivery'
import { writeJson } from '@/utils/data'
import { toFen } from '@/utils/money'
import { bookedPackages, chosenExtras } from './extras'
import { extraFields, type DispatchForm } from './quotes'
import type { DispatchStyle } from './style'

export interface DispatchOrder {
  /** Order id, with the "e" of the second back end. */
  orderId: string
  /** The courier companies to call. */
  entries: DispatchEntry[]
  form: DispatchForm
  /** A repeated dispatch: the earlier courier may still be on the way, or have delivered the order. */
  resend?: boolean
  status?: string
}

/** The price in fen. */
const priceOf = ({ fee, amount }: DispatchEntry, { mode }: DispatchStyle) => (mode ? toFen(amount) : fee) || 0

const courierOf = ({ appointId, appointName, appointPhone }: DispatchEntry) => ({
  appointId: appointId || 0,
  appointName: appointName || '',
  appointPhone: appointPhone || '',
})

function oneProvider(entry: DispatchEntry, style: DispatchStyle) {
  return {
    logisticId: entry.id || 0,
    logisticTag: entry.tag || '',
    preId: entry.preId || 0,
    amount: priceOf(entry, style),
    mode: entry.mode || 1,
    name: entry.name || '',
    is_recharge: entry.is_recharge || 0,
    ...courierOf(entry),
    ...extraFields(entry),
    trafficWay: entry.traffic_way || '',
    servicePkg: entry.service_pkg || style.none,
    ...(style.mode && { servicePkgList: writeJson(bookedPackages(entry)) }),
  }
}

/** One of several courier companies in a request. The page names extras "direct", the popup "is_direct". */
function oneOfSeveral(entry: DispatchEntry, style: DispatchStyle) {
  const common = {
    id: entry.id || '',
    tag: entry.tag || '',
    preId: entry.preId || 0,
    amount: priceOf(entry, style),
    ...courierOf(entry),
    trafficWay: entry.traffic_way || style.none,
    servicePkg: entry.service_pkg || style.none,
  }
  if (!style.mode) return { ...common, ...extraFields(entry) }
  const extras = Object.entries(chosenExtras(entry)).map(([extra, isOn]) => [`is_${extra}`, isOn])
  return {
    ...common,
    ...Object.fromEntries(extras),
    service_pkg_list: bookedPackages(entry),
    is_recharge: entry.is_recharge || 0,
  }
}

/** The request that calls one courier company, or several together. */
export function dispatchRequest(
  { orderId, entries, form, resend, status = '' }: DispatchOrder,
  style: DispatchStyle,
) {
  const { baseUrl, orderId: id } = orderRoot(orderId)
  const [first] = entries
  const needsRider = entries.some(({ tag, dispatch_type }) => tag === 'rider' && !(Number(dispatch_type) > 0))
  const common = {
    id,
    dispatcherId: (needsRider && form.rider.id) || 0,
    tip: form.tip,
    remark: form.remark,
    weight: form.weight,
    deliveryTime: form.deliveryTime,
    ...(resend && { resendConfirm: 1, currentStatus: status }),
  }
  if (entries.length === 1) {
    return { url: `${baseUrl}/delivery/submit/`, fields: { ...common, ...oneProvider(first!, style) } }
  }
  const logistics = writeJson(entries.map((entry) => oneOfSeveral(entry, style)))
  const fields = { ...common, logistics, delivery_display_mode: style.mode }
  return { url: `${baseUrl}/delivery/multiSubmit/`, fields }
}

/** The same request for an order whose couriers are offered by an intermediary. */
export function agentRequest(orderId: string, entries: DispatchEntry[], form: DispatchForm) {
  const { baseUrl, orderId: id } = orderRoot(orderId)
  const fields = {
    id,
    logistic_tag: entries.map(({ tag }) => tag).join(','),
    tip: form.tip,
    remark: form.remark,
    delivery_time: form.deliveryTime,
  }
  return { url: `${baseUrl}/agent/submit/`, fields }
}
