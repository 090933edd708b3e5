import { orderRoot } from '@/api/orderRoot'
import type { DeliveryQuote, DispatchEntry } from '@/types/delivery'
import type { DispatchRider } from '@/types/courier'
import { chosenExtras, presetPackages } from './extras'
import type { DispatchStyle } from './style'

/** What goes with the order, whoever takes it. */
export interface DispatchForm {
  /** Yuan. */
  tip: number
  /** Kilograms. */
  weight: number
  remark: string
  /** "今天", "明天" or "后天". */
  date: string
  time: string
  /** The own rider who was chosen. */
  rider: Partial<DispatchRider>
}

/** The provider's account is empty; the price is known all the same. */
export const ACCOUNT_EMPTY = 8100

const dates = ['今天', '明天', '后天']

/** When the order is to leave, in Unix seconds; 0: now. The days count from the moment of the request. */
export function getDeliveryTime({ date, time }: Pick<DispatchForm, 'date' | 'time'>, now = new Date()) {
  const [hours, minutes] = time.split(':').map(Number)
  if (hours === undefined || minutes === undefined) return 0
  const day = now.getDate() + Math.max(dates.indexOf(date), 0)
  return new Date(now.getFullYear(), now.getMonth(), day, hours, minutes).getTime() / 1000
}

/** The extras under the names that requests give them. */
export function extraFields(entry: DispatchEntry) {
  const { from_door: fromDoor, to_door: toDoor, door_service: doorService, ...extras } = chosenExtras(entry)
  return { ...extras, fromDoor, toDoor, doorService }
}

/** The question for a provider's price. */
export function quoteRequest(
  orderId: string,
  entry: DispatchEntry,
  form: DispatchForm,
  { none }: DispatchStyle,
) {
  const { baseUrl, orderId: id } = orderRoot(orderId)
  const path = Number(entry.type) === 4 ? '/delivery/ckPrice/' : '/delivery/price/'
  const fields = {
    id,
    tip: form.tip,
    logisticId: entry.id || 0,
    logisticTag: entry.tag || '',
    ...extraFields(entry),
    trafficWay: entry.traffic_way || none,
    servicePkg: entry.service_pkg || none,
    weight: form.weight,
    deliveryTime: getDeliveryTime(form),
    isJuhe: entry.is_juhe || 0,
  }
  return { url: baseUrl + path, fields }
}

/** Yuan; nothing when there is no price. */
export const amountOf = (value: unknown) => {
  const amount = Number.parseFloat(String(value))
  return Number.isNaN(amount) ? undefined : Math.round(amount * 100) / 100
}

/** Takes over what a provider has answered. Packages that were chosen stay, unless all is chosen anew. */
export function takeQuote(
  entry: DispatchEntry,
  quote: Partial<DeliveryQuote>,
  style: DispatchStyle,
  isAnew = true,
) {
  const isColumn = style.mode === 1
  const code = Number(quote.code) || undefined
  // Beside another reason an amount means nothing.
  const amount = !code || code === ACCOUNT_EMPTY ? amountOf(quote.amount) : undefined
  // The popup keeps whoever only lacks money; the dispatch then leads to the recharge.
  const isRefused = !!code && !(isColumn && code === ACCOUNT_EMPTY)
  const isWorthless = !!entry.is_checked && entry.tag !== 'rider' && !amount
  const { fee, distance, distance_fmt, coupon, preId, error_tips = '' } = quote
  const { compensation_info, compensation_explain, dispatch_type, service_pkg_list = [] } = quote
  Object.assign(entry, {
    amount,
    fee,
    distance,
    distance_fmt,
    coupon,
    preId,
    error_tips,
    compensation_info,
    compensation_explain,
    code,
    message: code ? quote.message || '计价失败' : '',
    [style.badge]: (!isColumn && entry.status_text) || quote[style.badge] || '',
    is_checked: !!entry.is_checked && !isRefused && !isWorthless,
    isFailed: isRefused || (isColumn && isWorthless),
  })
  if (entry.tag === 'rider') entry.dispatch_type = dispatch_type
  if (!isColumn || !isAnew || !service_pkg_list.length) return
  entry.service_pkg_list = service_pkg_list
  presetPackages(entry)
}

/** There was no answer that says anything. */
export const takeFailure = (entry: DispatchEntry) =>
  Object.assign(entry, {
    amount: undefined,
    code: undefined,
    error_tips: '',
    message: '计价失败',
    is_checked: false,
    isFailed: true,
  })
