import { $api } from '@/api'
import Picker from '@/components/kit/Picker.vue'
import { useFresh } from '@/composables/useFresh'
import { sendFrom } from '@/composables/sendButtons'
import { useLoad } from '@/composables/useLoad'
import { API_GOODS } from '@/config/settings'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** What happens to the last digit of a price. The index is the service's code. */
export const centsLabels = ['不做处理', '分位取9', '分位抹零', '分位进位']

/** The one rule for the last digit of all prices. */
export function useCents() {
  const cents = useLoad(async () => {
    const { data } = await $api.call<{ type?: number | string }>(`${API_GOODS}/set/quantileInfo/`)
    return Number(data?.type ?? 0)
  })
  useFresh(cents.load)

  /** The sheet stays open until the choice has been saved. */
  const ruleShow = () =>
    openSheet<void>((sheet) => {
      const { confirm, beforeClose } = sendFrom(sheet, async (type: number) => {
        await $api.call(`${API_GOODS}/set/quantileSave/`, { type })
        $toast('金额设置成功')
      })
      return {
        title: '金额设置',
        titleCenter: true,
        showClose: false,
        component: Picker,
        options: { itemData: centsLabels, value: cents.data ?? 0 },
        events: { confirm },
        beforeClose,
        zIndex: level.sheet,
      }
    })

  return { cents, ruleShow }
}
