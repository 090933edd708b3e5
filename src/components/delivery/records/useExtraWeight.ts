import { shallowReactive } from 'vue'
import { showFailure } from '@/api'
import { useDeliveryStore } from '@/store/modules/delivery'
import { level } from '@/styles/tokens'
import type { DeliveryRecord, WeightChoice } from '@/types/delivery'
import type { Reply } from '@/types/reply'
import { highlight } from '@/utils/markup'
import { openSheet, type PopupButton, type PopupOptions } from '@/utils/popup'
import { throttle } from '@/utils/timing'
import { $loading, $toast } from '@/utils/toast'

/** Pays a courier for goods that are heavier than declared. */
export function useExtraWeight() {
  /** Answers with the service's reply once it is paid. */
  async function addPrice({ id }: DeliveryRecord, { weight, amount = 0, error_tips }: WeightChoice) {
    if (!weight || !(Number(weight) > 0)) return void $toast('请选择续重重量')
    if (error_tips) return void $toast('计价失败，请重新选择重量加价')
    $loading.open()
    try {
      return await useDeliveryStore().payAddWeightFee({ delivery_id: id, weight, amount })
    } catch (error) {
      showFailure(error)
    } finally {
      $loading.close()
    }
  }

  /** `paid` takes the service's reply, also once the sheet was left. */
  const addWeightFee = (record: DeliveryRecord, paid: (reply: Reply) => void) =>
    openSheet<void>((sheet) => {
      let choice: WeightChoice = {}
      // Each choice starts the interval anew: what is paid has stood on screen for a moment.
      const payButton = (): PopupButton => ({
        text: '立即加价',
        class: Number(choice.weight) > 0 ? 'primary' : 'default',
        cb: throttle(async () => {
          const reply = await addPrice(record, choice)
          if (!reply) return
          sheet.answer()
          paid(reply)
        }, 1500),
      })
      const weight = highlight(Number(record.weight) || 1)
      const options = shallowReactive<NonNullable<PopupOptions['options']>>({
        params: record,
        tips: `提示：当前商品重量${weight}千克，根据平台规则增加重量后收取相应的服务费`,
        buttons: [payButton()],
      })
      return {
        title: '续重加价(kg)',
        component: () => import('./Weight.vue'),
        options,
        events: {
          changed(chosen: WeightChoice) {
            choice = chosen
            options.buttons = [payButton()]
          },
        },
        showFooter: true,
        zIndex: level.delivery,
      }
    })

  return { addWeightFee }
}
