import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { useSettingStore } from '@/store/modules/setting'
import { onThisView } from '@/utils/layers'
import { getAppLocalStorage, localStorage } from '@/utils/storage'
import { $toast, underMask } from '@/utils/toast'

const KEY = 'deliveryDisplayMode'

/** The switch from dispatch popup to dispatch page, offered until the merchant has used the popup twice. */
export function useDisplayMode() {
  const router = useRouter()
  const settings = useSettingStore()
  const save = (field: string, val: number) => settings.settingSubmit({ type: 'setting', field, val })

  /** Saves that the merchant prefers the page, and opens it with the same order, unless the user goes elsewhere. */
  async function changeMode(
    orderId: string,
    { resend, ...input }: { resend?: boolean; known?: string; page: string },
  ) {
    const isHere = onThisView()
    try {
      await underMask(() => save('delivery_display_mode', 0))
    } catch (error) {
      return showFailure(error)
    }
    $toast('切换成功')
    if (isHere())
      void router.push(pageInput('orderDelivery', { orderId, ...input, resend: resend ? 1 : undefined }))
    settings.getSetting(true).catch(showFailure)
    localStorage(KEY, 0)
  }

  /** Counts the dispatches in the popup: after the second one, the switch is no longer offered. */
  async function countUse() {
    const { show_vertical_quick: isSettled } = settings.getSettingConfig
    if (isSettled === undefined || !(Number(isSettled) < 1)) return
    const { times, num = 0 } = getAppLocalStorage<{ times: number; num: number }>(KEY)
    if (times !== 1 || num < 1 || num >= 2) return localStorage(KEY, { times: 1, num: 1 })
    try {
      await save('show_vertical_quick', 1)
    } catch (error) {
      return showFailure(error)
    }
    localStorage(KEY, { times: 1, num: 2 })
  }

  const canSwitch = computed(() => Number(settings.getSettingConfig.show_vertical_quick) !== 1)
  return { canSwitch, changeMode, countUse }
}
