import { h } from 'vue'
import { $api } from '@/api'
import { formFields } from '@/api/formFields'
import { submitChange } from '@/components/order/changeOrder'
import type { OrderDetail } from '@/types/orderDetail'
import { askEither } from '@/utils/dialog'
import { writeJson } from '@/utils/data'
import { $toast } from '@/utils/toast'
import CopyOffer from './CopyOffer.vue'

const refused = { done: '不支持原订单继续呼叫配送', rollback: '不支持撤销操作' }

/** Offers to copy an order that is too old. Resolves with whether the copy should be dispatched as well. */
export const offerCopy = (kind: keyof typeof refused, days: number) =>
  askEither({
    body: () => h(CopyOffer, { days, refused: refused[kind] }),
    confirmBtn: { text: '复制并配送' },
    cancelBtn: { text: '创建新订单' },
  })

/** Copies the order, with the customer's unmasked data if the service sent them. Resolves with the new order's id. */
export async function copyOrder(order: OrderDetail) {
  const fields = {
    ...formFields(order),
    goods: writeJson(order.goods ?? []),
    extra: writeJson(order.extra ?? []),
    phone: order.unencrypted_phone || order.phone,
    phone_extend: order.unencrypted_phone_extend || order.phone_extend || '',
    map_address: order.unencrypted_map_address || order.map_address,
    address: order.unencrypted_address || order.address,
  }
  // The main back end copies orders of both back ends.
  const copy = () => $api.call<{ order_id?: number | string }>('/order/copy/', fields)
  const { data } = await submitChange(order.id, copy)
  $toast('订单复制成功')
  return String(data?.order_id)
}
