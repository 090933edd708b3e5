import { formFields } from '@/api/formFields'
import { orderRoot } from '@/api/orderRoot'
import type { Fields } from '@/api/HttpRequest'
import { totalOf } from '@/components/order/goodsSelect/selection'
import { SELF_PICKUP, TAKE_GOODS, type OrderFormRecord } from '@/types/orderForm'
import { writeJson } from '@/utils/data'
import { joinPhone, splitPhone } from '@/utils/phone'

/** What "/order/getEditDetail/" tells of an order. The real data come beside masked ones. */
export type EditedOrder = Partial<
  OrderFormRecord & {
    status: string
    /** 1: a merged order. */
    is_group: number
    unencrypted_phone: string
    unencrypted_phone_extend: string
    unencrypted_map_address: string
    unencrypted_address: string
  }
>

const isMode = ({ delivery_type }: OrderFormRecord, mode: number) => Number(delivery_type) === mode

/** Whether the form still holds the number that was loaded, whatever stands before its extension. */
const isLoadedPhone = (record: OrderFormRecord, order: EditedOrder) =>
  joinPhone(record) === joinPhone(splitPhone(order.phone))

/** What keeps an order from being saved, in the words for the user; nothing when all is there. */
export function faultOf(record: OrderFormRecord, order: EditedOrder) {
  const role = isMode(record, TAKE_GOODS) ? '联系人' : '收货人'
  if (!record.map_address && !isMode(record, SELF_PICKUP)) return `请选择${role}地址`
  if (!record.real_name) return `请输入${role}姓名`
  if (!record.phone) return `请输入${role}手机号`
  // The service knows a masked number again, but only as it gave it.
  if (record.phone.includes('*') && !isLoadedPhone(record, order)) return '请检查手机号格式'
}

/** The customer's real data in place of masked ones: for a new order the service has none to know again. */
function realCustomer(record: OrderFormRecord, order: EditedOrder) {
  const real = (field: 'address' | 'map_address' | 'phone_extend') =>
    (record[field] === order[field] && order[`unencrypted_${field}`]) || record[field]
  const phone = isLoadedPhone(record, order) && order.unencrypted_phone
  return {
    address: real('address'),
    map_address: real('map_address'),
    phone_extend: real('phone_extend'),
    phone: joinPhone(phone ? splitPhone(phone) : record),
  }
}

interface Save {
  /** As it was loaded; `{}` for a new one. */
  order: EditedOrder
  /** It was opened on the second back end. */
  isEleme: boolean
  /** A take-goods order is made from it. */
  isCopy: boolean
  isBaidu: boolean
  isDispatch: boolean
  times: { delivery_time: number; delivery_end: number }
}

/** What is sent to save the record, and the full id of the order that it changes: an empty one for a new order. */
export function orderRequest(record: OrderFormRecord, save: Save) {
  const { order, isEleme, isCopy, isBaidu, isDispatch, times } = save
  // Take-goods orders live on the main back end, where the number of one of the second is another order.
  const isMoved = isEleme && isMode(record, TAKE_GOODS)
  const isNew = isCopy || isMoved || Number(record.id) === 0
  const { baseUrl, orderId } = orderRoot(isNew ? 0 : `${isEleme ? 'e' : ''}${orderRoot(record.id).orderId}`)
  const fields: Fields = {
    ...formFields(record),
    phone: joinPhone(record),
    ...(isNew && realCustomer(record, order)),
    ...times,
    id: orderId,
    use_gcj02: isBaidu ? 0 : 1,
    total_price: Math.round(totalOf(record.goods).price),
    goods: writeJson(record.goods),
    auto_confirm: isDispatch ? 1 : record.auto_confirm,
  }
  return { baseUrl, fields, id: isNew ? '' : `${baseUrl && 'e'}${orderId}` }
}

/** The orders that a merged one bundles go to one place at one time. */
export const changesMerged = (fields: Fields, order: EditedOrder) =>
  Number(order.is_group) === 1 &&
  ['map_address', 'address', 'delivery_time'].some(
    (field) => String(fields[field] ?? '') !== String(order[field] ?? ''),
  )
