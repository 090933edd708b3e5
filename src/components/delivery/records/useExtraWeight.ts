/*
 * Lets the user choose an extra weight in a sheet and pays for it. The weight component reports
 * each choice through `changed`, which stores it and recolours the pay button; a tap on that
 * button sends the stored choice through `addPrice`. A message thrown there keeps an unusable
 * choice from being paid.
 */
import { shallowReactive } from 'vue'
import { submitChange } from '@/components/order/changeOrder'
import { sendButtons } from '@/composables/sendButtons'
import { useDeliveryStore } from '@/store/modules/delivery'
import { level } from '@/styles/tokens'
import type { DeliveryRecord, WeightChoice } from '@/types/delivery'
import { highlight } from '@/utils/markup'
import { openSheet, type PopupOptions } from '@/utils/popup'

async function addPrice({ id, order_id }: DeliveryRecord, { weight, amount = 0, error_tips }: WeightChoice) {
  // Written as a negated comparison so that a missing weight fails too: `Number(undefined)` is
  // NaN, and NaN > 0 is false.
  if (!(Number(weight) > 0)) throw { message: '请选择续重重量' }
  // A quote with an error may come with amount 0, so it has to stop here, before the payment.
  if (error_tips) throw { message: '计价失败，请重新选择重量加价' }
  await submitChange(order_id, () =>
    useDeliveryStore().payAddWeightFee({ delivery_id: id, weight: weight!, amount }),
  )
}

/** Pays a courier for goods that are heavier than declared. Resolves once it is paid. */
export const addWeightFee = (record: DeliveryRecord) =>
  openSheet<void>((sheet) => {
    // Read by the pay callback at the moment of the tap, so the latest reported choice is the one
    // paid.
    let choice: WeightChoice = {}
    const { buttons, beforeClose } = sendButtons(sheet, () => addPrice(record, choice), '立即加价')
    const [, pay] = buttons
    // A weight that is missing, zero or not a number is shown as 1.
    const weight = highlight(Number(record.weight) || 1)
    // Only the top-level fields are reactive. The open sheet notices a new `buttons` array, but
    // not a change inside the old one.
    const options = shallowReactive<NonNullable<PopupOptions['options']>>({
      params: record,
      tips: `提示：当前商品重量${weight}千克，根据平台规则增加重量后收取相应的服务费`,
      buttons: [{ ...pay!, class: 'default' }],
    })
    return {
      title: '续重加价(kg)',
      component: () => import('./Weight.vue'),
      options,
      events: {
        changed(chosen: WeightChoice) {
          choice = chosen
          // Spreading `pay` keeps its callback, so only the colour depends on the choice. A tap
          // without a weight is still answered, by the message from `addPrice`.
          options.buttons = [{ ...pay!, class: Number(chosen.weight) > 0 ? 'primary' : 'default' }]
        },
      },
      showFooter: true,
      beforeClose,
      zIndex: level.delivery,
    }
  })
