import { ref } from 'vue'
import { $api, showFailure } from '@/api'
import Picker from '@/components/kit/Picker.vue'
import { sendFrom } from '@/composables/sendButtons'
import { API_GOODS } from '@/config/settings'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** What becomes of a price's last digit, by the service's number for it. */
export const centsLabels = ['不做处理', '分位取9', '分位抹零', '分位进位']

/** The one rule for the last digit of all prices. */
export function useCents() {
  const cents = ref(0)
  $api
    .call<{ type?: number | string }>(`${API_GOODS}/set/quantileInfo/`)
    .then(({ data }) => (cents.value = Number(data?.type ?? 0)))
    .catch(showFailure)

  /** The list stays open until a choice was saved. */
  async function ruleShow() {
    cents.value = await openSheet<number>((sheet) => {
      const { confirm, beforeClose } = sendFrom(sheet, async (type: number) => {
        await $api.call(`${API_GOODS}/set/quantileSave/`, { type })
        return type
      })
      return {
        title: '金额设置',
        titleCenter: true,
        showClose: false,
        component: Picker,
        options: { itemData: centsLabels, value: cents.value },
        events: { confirm },
        beforeClose,
        zIndex: level.sheet,
      }
    })
    $toast('金额设置成功')
  }

  return { cents, ruleShow }
}
