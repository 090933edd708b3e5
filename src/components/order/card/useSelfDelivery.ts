import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { useLink } from '@/composables/useLink'
import { level } from '@/styles/tokens'
import type { Courier, CourierGuide } from '@/types/courier'
import type { Order } from '@/types/order'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { changeOrder } from '@/components/order/changeOrder'

interface SendInfo {
  delivery_name?: string
  delivery_phone?: string
}

/** Deliveries by the merchant's own people, whom the staff names. */
export function useSelfDelivery() {
  const { openLink } = useLink()

  /** Asks who brings an order and tells the service. `sent` runs when that is done, also once the sheet was left. */
  async function orderDeliveryOneself(
    { id, shop_id }: Pick<Order, 'id' | 'shop_id'>,
    tips: CourierGuide | undefined,
    sent: () => void,
  ) {
    const { baseUrl, orderId } = orderRoot(id)
    const query = { order_id: orderId, tag: 'oneself' }
    const { data } = await $api.call<SendInfo>(`${baseUrl}/delivery/getSendInfoByTag/`, query)
    const proposed = { name: data?.delivery_name ?? '', phone: data?.delivery_phone ?? '' }

    await openSheet<void>((sheet) => {
      let { name, phone } = proposed

      async function send() {
        if (!name) return $toast('填写骑手姓名')
        if (!phone) return $toast('填写骑手电话')
        const fields = { id: orderId, shop_id, delivery_name: name, delivery_phone: phone }
        try {
          const call = () => $api.call(`${baseUrl}/delivery/oneselfSend/`, fields)
          if (!(await changeOrder(id, call))) return
          $toast('发单成功')
          sent()
          sheet.answer()
        } catch (error) {
          showFailure(error)
        }
      }

      return {
        title: '填写骑手信息',
        component: () => import('@/components/delivery/pickers/oneself/AppointForm.vue'),
        options: {
          appoint: proposed,
          tips,
          buttons: [
            { text: '取消', cb: () => sheet.close('cancel') },
            { text: '确认', class: 'primary', cb: send },
          ],
        },
        events: {
          changed: (courier: Courier) => void ({ name, phone } = courier),
          openGuide: ({ url }: CourierGuide) => openLink(url),
        },
        showFooter: true,
        zIndex: level.drawer,
      }
    })
  }

  return { orderDeliveryOneself }
}
