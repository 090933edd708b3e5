/*
 * Each handler opens a sheet, waits for the answer and writes it into the `form` it was given.
 * Tip, time and weight then call `requote` with the name of what changed, while a remark requests
 * no prices. The form is written first, so that new prices can be based on the new value.
 */
import { ref } from 'vue'
import { showFailure } from '@/api'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import type { DispatchContext } from '@/types/delivery'
import { followDay } from '@/utils/currentDay'
import { getDeliveryTime, pickedTime, type DispatchForm } from './quotes'
import type { DispatchStyle } from './style'
import type { Providers } from './useProviders'

const tips = [0, 1, 2, 3, 4, 5, 6, 10]

interface Inputs {
  context: () => DispatchContext
  form: DispatchForm
  style: DispatchStyle
  requote: Providers['requote']
  click: (module: string) => void
}

/** Tip, time, remark and weight, each chosen in a sheet. Closing the sheet without a choice changes nothing. */
export function useDispatchExtras({ context, form, style, requote, click }: Inputs) {
  const pickers = useDeliveryPickers()
  const isTimeChosen = ref(false)

  // A rejected sheet skips the assignments behind its `await` and ends in `showFailure`.
  const asking =
    (ask: () => Promise<void>, module = '') =>
    () => {
      // Weight passes no module, so its taps are never counted.
      if (module && !style.mode) click(module)
      ask().catch(showFailure)
    }

  return {
    isTimeChosen,

    openTip: asking(async () => {
      const { amount } = await pickers.openAmountSelector({
        title: '设置小费',
        amount: form.tip,
        amountList: tips,
        customItemText: '不加小费',
      })
      form.tip = amount
      requote('tips')
    }, 'DeliveryAmount'),

    openTime: asking(async () => {
      followDay()
      // Taken before the sheet opens, so the pick is converted by the opening moment, however long
      // the user takes.
      const now = new Date()
      const picked = await pickers.openDeliveryTimeSelector({
        ...pickedTime(form.deliveryTime, style.now),
        firstTime: style.now,
      })
      form.deliveryTime = getDeliveryTime(picked, now)
      isTimeChosen.value = true
      requote('delivery_time')
    }, 'DeliveryTime'),

    openRemark: asking(async () => {
      form.remark = await pickers.openRemarkSelector({ remark: form.remark })
    }, 'DeliveryRemark'),

    openWeight: asking(async () => {
      const { min, max } = context().fix_weight_range ?? {}
      // Missing, zero or non-numeric bounds fall back: min 0 and max "20" give 1 to 20.
      const bounds = { min: Number(min) || 1, max: Number(max) || 50 }
      form.weight = await pickers.openWeightSelector({ weight: form.weight, ...bounds })
      requote('weight')
    }),
  }
}
