/*
 * Counts dispatches in local storage; the second one saves `show_vertical_quick` as 1, after which
 * the count stops.
 */
import { showFailure } from '@/api'
import { useSettingStore } from '@/store/modules/setting'
import { getAppLocalStorage, localStorage } from '@/utils/storage'

const KEY = 'deliveryDisplayMode'

/** Who has dispatched in the popup twice is no longer offered the page. */
export async function countColumnUse() {
  const settings = useSettingStore()
  const { show_vertical_quick: isSettled } = settings.getSettingConfig
  // The negated comparison also returns for a value that isn't a number.
  if (isSettled === undefined || !(Number(isSettled) < 1)) return
  const { times, num = 0 } = getAppLocalStorage<{ times: number; num: number }>(KEY)
  if (times !== 1 || num < 1 || num >= 2) return localStorage(KEY, { times: 1, num: 1 })
  try {
    // If this fails, the count stays at 1, so the next dispatch tries again.
    await settings.settingSubmit({ type: 'setting', field: 'show_vertical_quick', val: 1 })
  } catch (error) {
    return showFailure(error)
  }
  localStorage(KEY, { times: 1, num: 2 })
  settings.getSettingConfig.show_vertical_quick = 1
}
