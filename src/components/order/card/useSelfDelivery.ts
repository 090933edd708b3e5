/*
 * Lets staff enter who delivers an order and sends that to the back end the order belongs to. The
 * name and phone that the service proposes fill a form in a sheet. Edits in the form replace the
 * local `name` and `phone`, and the send action checks these before it submits the change.
 */
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { agreeToCall } from '@/components/delivery/dispatch/lastLook'
import { sendButtons } from '@/composables/sendButtons'
import { useLink } from '@/composables/useLink'
import { level } from '@/styles/tokens'
import type { Courier, CourierGuide } from '@/types/courier'
import type { Order } from '@/types/order'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { submitChange } from '@/components/order/changeOrder'

interface SendInfo {
  delivery_name?: string
  delivery_phone?: string
}

/** Deliveries by the merchant's own people, whose name and phone staff enter. */
export function useSelfDelivery() {
  const { openLink } = useLink()

  /** Asks who delivers the order, and tells the service. */
  async function orderDeliveryOneself(order: Order, tips?: CourierGuide) {
    const { id, shop_id } = order
    const { baseUrl, orderId } = orderRoot(id)
    const query = { order_id: orderId, tag: 'oneself' }
    const { data } = await whileHere($api.call<SendInfo>(`${baseUrl}/delivery/getSendInfoByTag/`, query))
    const proposed = { name: data?.delivery_name ?? '', phone: data?.delivery_phone ?? '' }

    await openSheet<void>((sheet) => {
      // The form reports edits only through `changed`, so these start with the proposal: sent
      // untouched, it goes out as proposed.
      let { name, phone } = proposed

      async function send() {
        if (!name) throw { message: '填写骑手姓名' }
        if (!phone) throw { message: '填写骑手电话' }
        const fields = { id: orderId, shop_id, delivery_name: name, delivery_phone: phone }
        // Has to come before `submitChange`, which locks the order at once. If this rejects,
        // nothing is sent.
        await agreeToCall(order)
        // The lock goes by the full `id`, such as `e7`, while the request carries the bare
        // `orderId`, here `7`.
        await submitChange(id, () => $api.call(`${baseUrl}/delivery/oneselfSend/`, fields))
        $toast('发单成功')
      }
      const { buttons, beforeClose } = sendButtons(sheet, send)

      return {
        title: '填写骑手信息',
        component: () => import('@/components/delivery/pickers/oneself/AppointForm.vue'),
        options: { appoint: proposed, tips, buttons },
        events: {
          changed: (courier: Courier) => void ({ name, phone } = courier),
          openGuide: ({ url }: CourierGuide) => openLink(url),
        },
        showFooter: true,
        beforeClose,
        zIndex: level.drawer,
      }
    })
  }

  return { orderDeliveryOneself }
}
