import { orderRoot } from '@/api/orderRoot'
import type { DeliveryQuote, DispatchEntry } from '@/types/delivery'
import type { DispatchRider } from '@/types/courier'
import { currentDay } from '@/utils/currentDay'
import { dateFormat } from '@/utils/date'
import type { PickedTime } from '../pickers/useDeliveryPickers'
import { chosenExtras, presetPackages } from './extras'
import type { DispatchStyle } from './style'

/** What the user enters for a dispatch. It applies to all courier companies. */
export interface DispatchForm {
  /** Yuan. */
  tip: number
  /** Kilograms. */
  weight: number
  remark: string
  /** When a courier shall come, in Unix seconds; 0: now. */
  deliveryTime: number
  /** The merchant's own rider that the user has chosen. */
  rider: Partial<DispatchRider>
}

/** Error code: the merchant's account with the courier company is empty. The price is known all the same. */
export const ACCOUNT_EMPTY = 8100

const dates = ['今天', '明天', '后天']
const DAY = 86_400_000

/** A picked time in Unix seconds; 0: now. "今天" and "明天" count from `now`, when the picker was opened. */
export function getDeliveryTime({ date, time }: PickedTime, now: Date) {
  const [hours, minutes] = time.split(':').map(Number)
  if (hours === undefined || minutes === undefined) return 0
  const day = now.getDate() + Math.max(dates.indexOf(date), 0)
  return new Date(now.getFullYear(), now.getMonth(), day, hours, minutes).getTime() / 1000
}

/** The names of a time in the picker, as of the current day; `none` stands for now. */
export function pickedTime(deliveryTime: number, none: string): PickedTime {
  if (!deliveryTime) return { date: dates[0]!, time: none }
  const at = new Date(deliveryTime * 1000)
  const date = dates[Math.round((new Date(at).setHours(0, 0, 0, 0) - currentDay.value) / DAY)]
  return { date: date ?? dateFormat(at, 'MM-dd'), time: dateFormat(at, 'hh:mm') }
}

/** The chosen extras, with the field names that requests use. */
export function extraFields(entry: DispatchEntry) {
  const { from_door: fromDoor, to_door: toDoor, door_service: doorService, ...extras } = chosenExtras(entry)
  return { ...extras, fromDoor, toDoor, doorService }
}

/** The request for a courier company's price. */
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
    deliveryTime: form.deliveryTime,
    isJuhe: entry.is_juhe || 0,
  }
  return { url: baseUrl + path, fields }
}

/** An amount in yuan; undefined if there is no price. */
export const amountOf = (value: unknown) => {
  const amount = Number.parseFloat(String(value))
  return Number.isNaN(amount) ? undefined : Math.round(amount * 100) / 100
}

/** Writes a courier company's price into its entry. With `isAnew`, service packages get their preset ticks again. */
export function takeQuote(
  entry: DispatchEntry,
  quote: Partial<DeliveryQuote>,
  style: DispatchStyle,
  isAnew = true,
) {
  const isColumn = style.mode === 1
  const code = Number(quote.code) || undefined
  // With any other error code the amount means nothing.
  const amount = !code || code === ACCOUNT_EMPTY ? amountOf(quote.amount) : undefined
  // In the popup, a company whose account is empty stays ticked; the dispatch then leads to the recharge.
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

/** Marks an entry whose price request failed. */
export const takeFailure = (entry: DispatchEntry) =>
  Object.assign(entry, {
    amount: undefined,
    code: undefined,
    error_tips: '',
    message: '计价失败',
    is_checked: false,
    isFailed: true,
  })
