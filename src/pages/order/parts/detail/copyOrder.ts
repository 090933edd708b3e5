import { h } from 'vue'
import { $api, isUnanswered } from '@/api'
import { formFields } from '@/api/formFields'
import { submitChange } from '@/components/order/changeOrder'
import { sendOrWarn } from '@/composables/sendOrWarn'
import type { OrderDetail } from '@/types/orderDetail'
import { $confirmNew, askEither } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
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

/** Orders that may have a copy already: no answer came when it was made. */
const lost = new Set<string>()

/** Copies the order, with the customer's unmasked data if the service sent them. Resolves with the new order's id. */
export async function copyOrder(order: OrderDetail) {
  if (lost.has(order.id)) {
    await $confirmNew({
      title: '是否再次复制该订单？',
      message: '上次复制后没有收到服务器的回复，新订单可能已在订单列表中',
      confirmBtnText: '再次复制',
    })
  }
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
  const copy = () =>
    $api.call<{ order_id?: number | string }>('/order/copy/', fields).catch((error) => {
      if (isUnanswered(error)) {
        lost.add(order.id)
        // The list in which the user looks must show the copy, also where it is only reloaded by hand.
        eventBus.$emit('resetOrder', { id: order.id })
      }
      throw error
    })
  const { data } = await submitChange(order.id, () => sendOrWarn(copy, '订单列表中是否已有复制的订单'))
  lost.delete(order.id)
  $toast('订单复制成功')
  return String(data?.order_id)
}
