import { formFields } from '@/api/formFields'
import { orderRoot } from '@/api/orderRoot'
import type { Fields } from '@/api/HttpRequest'
import { totalOf } from '@/components/order/goodsSelect/selection'
import { SELF_PICKUP, TAKE_GOODS, type OrderFormRecord } from '@/types/orderForm'
import { writeJson } from '@/utils/data'
import { joinPhone, splitPhone } from '@/utils/phone'

/** Reply of "/order/getEditDetail/". The unmasked data are in the `unencrypted_...` fields. */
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

/** Whether the form still has the phone number that was loaded. Before an extension it may have "," or "_". */
const isLoadedPhone = (record: OrderFormRecord, order: EditedOrder) =>
  joinPhone(record) === joinPhone(splitPhone(order.phone))

/** Why an order can't be saved yet, as text for the user; undefined if nothing is missing. */
export function faultOf(record: OrderFormRecord, order: EditedOrder) {
  const role = isMode(record, TAKE_GOODS) ? '联系人' : '收货人'
  if (!record.map_address && !isMode(record, SELF_PICKUP)) return `请选择${role}地址`
  if (!record.real_name) return `请输入${role}姓名`
  if (!record.phone) return `请输入${role}手机号`
  // The service recognises a masked number only if it comes back exactly as it was sent.
  if (record.phone.includes('*') && !isLoadedPhone(record, order)) return '请检查手机号格式'
}

/** The customer's unmasked data: for a new order, the service can't find out what masked data stand for. */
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
  /** The order as it was loaded; `{}` for a new one. */
  order: EditedOrder
  /** The order was opened on the second back end. */
  isEleme: boolean
  /** The form makes a new order from the loaded one: a courier fetches its goods from the customer (帮我取货). */
  isCopy: boolean
  isBaidu: boolean
  isDispatch: boolean
  times: { delivery_time: number; delivery_end: number }
}

/** The request that saves the order, and the order's id with the "e" of the second back end; empty for a new one. */
export function orderRequest(record: OrderFormRecord, save: Save) {
  const { order, isEleme, isCopy, isBaidu, isDispatch, times } = save
  // Take-goods orders are always on the main back end, where the same number belongs to a different order.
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

/** Whether place or time of a merged order change. Both are the same for all orders in it. */
export const changesMerged = (fields: Fields, order: EditedOrder) =>
  Number(order.is_group) === 1 &&
  ['map_address', 'address', 'delivery_time'].some(
    (field) => String(fields[field] ?? '') !== String(order[field] ?? ''),
  )
