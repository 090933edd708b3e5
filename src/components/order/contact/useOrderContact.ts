import { h } from 'vue'
import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import { withLists } from '@/utils/data'
import { copy, dial } from '@/utils/device'
import { whileHere } from '@/utils/layers'
import { openSheet, Popup, type PopupOptions } from '@/utils/popup'
import { wait } from '@/utils/timing'
import { $loading, $toast } from '@/utils/toast'
import { countGoods, countGroupGoods, type GoodsReply, type GroupGoods } from '@/components/order/goods/goods'
import { phoneEntries, type PhoneEntry, type PhoneRecord } from './phones'

/** The customer's data that the service masks until the user asks for them. */
export type Customer = Partial<
  Pick<
    Order,
    'phone' | 'phone_extend' | 'backup_phone' | 'real_name' | 'nick_name' | 'address' | 'map_address'
  >
>

/** Milliseconds that a call to a number on the screen waits for the service. */
const PATIENCE = 2000

/** What the service had sent in a record in place of the unmasked data that were written into it. */
export const masked = new WeakMap<Customer, Customer>()

/** Loads the customer's unmasked data. `scene` tells the service on which screen they are shown. */
export async function getRealUserInfo(id: string, scene?: string) {
  const { baseUrl, orderId } = orderRoot(id)
  const query = { id: orderId, scene }
  const { data } = await $api.call<Customer>(`${baseUrl}/order/getRealUserInfo/`, query, 'get')
  return data ?? {}
}

const coryText = (text: string | number) => copy(text, () => $toast('复制成功'))

const askNumber = (phones: PhoneEntry[]) =>
  openSheet<PhoneEntry>((sheet) => ({
    title: '联系顾客',
    component: () => import('./UserContact.vue'),
    options: { phones },
    events: { call: sheet.answer },
    zIndex: level.delivery,
  }))

/**
 * Dials the customer, or asks which number when there are several. An unmasked number on the screen is asked for again:
 * it may have been corrected since. If no answer comes soon, it is dialled as it is.
 */
async function callPhoneWithOrder({ order, scene }: { order: PhoneRecord; scene?: string }) {
  const phones = phoneEntries({ ...order, ...masked.get(order) })
  const [first] = phones
  if (!first) return $toast('暂无可拨打的电话')
  if (phones.length === 1 && !first.phone.includes('*')) return dial(first.phone)
  $loading.open()
  // A copy: the record is masked again as soon as a newer one replaces it.
  const shown = { ...order } as Customer
  const isMasked = phoneEntries(order).some(({ phone }) => phone.includes('*'))
  const asked = getRealUserInfo(order.id, scene)
  const soon = () => Promise.race([asked, wait(PATIENCE).then(() => shown)]).catch(() => shown)
  const real = await whileHere(isMasked ? asked : soon()).finally($loading.close)
  const known = phones.map((entry) => ({ ...entry, phone: real[entry.field] ?? entry.phone }))
  dial((known.length === 1 ? known[0]! : await askNumber(known)).phone)
}

/** Shows all goods of an order in a sheet. */
async function checkOrderGoods({
  id,
  is_group,
  delivery_type,
}: Pick<Order, 'id' | 'is_group' | 'delivery_type'>) {
  const { baseUrl, orderId } = orderRoot(id)
  const load = <T>() => whileHere($api.call<T>(`${baseUrl}/order/getOrderGoods/`, { id: orderId }, 'get'))
  $loading.open()
  try {
    if (Number(is_group) === 1) {
      const { data: orders = {} } = await load<GroupGoods>()
      const component = () => import('@/components/order/goods/GroupGoods.vue')
      openGoods(component, { goodsList: orders }, countGroupGoods(orders))
    } else {
      const { data = {} } = await load<GoodsReply>()
      const reply = withLists(data, 'goods', 'gift')
      const { goods: goodsList = [], gift = [], goods_copy } = reply
      const component = () => import('@/components/order/goods/OrderGoods.vue')
      const isExtraOrder = Number(delivery_type) === 16
      openGoods(component, { goodsList, gift, isExtraOrder }, countGoods(reply), goods_copy)
    }
  } catch (error) {
    showFailure(error)
  }
  $loading.close()
}

function openGoods(component: PopupOptions['component'], options: object, count: number, text?: string) {
  const popup = Popup.new({
    component,
    options: { ...options, showGift: true },
    headerComponent: async () => {
      const { default: GoodsCount } = await import('@/components/order/goods/GoodsCount.vue')
      return { render: () => h(GoodsCount, { count, onCopy: text ? () => coryText(text) : undefined }) }
    },
    position: 'bottom',
    showHeader: true,
    showClose: true,
    closeOnClickOverlay: true,
    zIndex: level.drawer,
  })
  popup.show()
}

/** Calls to the customer and the list of goods, for every screen that shows orders. */
export const useOrderContact = () => ({ callPhoneWithOrder, checkOrderGoods, coryText })
