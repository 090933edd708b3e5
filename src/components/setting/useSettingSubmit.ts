import { showFailure } from '@/api'
import { useSettingStore, type SettingChange } from '@/store/modules/setting'
import { $toast } from '@/utils/toast'

/** Saves one key of the merchant's settings and says so. Answers whether it was saved. */
async function settingSubmit(change: SettingChange) {
  const settings = useSettingStore()
  try {
    await settings.settingSubmit(change)
  } catch (error) {
    showFailure(error)
    return false
  }
  $toast('设置成功')
  settings.getSetting(true).catch(showFailure)
  return true
}

/**
 * Saves how many minutes before a time something happens, and first from which time they count: "..._time" and
 * "..._time_type".
 */
async function saveLeadTime(change: SettingChange, countedFrom: string | number) {
  const settings = useSettingStore()
  const field = `${change.field}_type`
  try {
    await settings.settingSubmit({ type: change.type, field, val: countedFrom })
  } catch (error) {
    showFailure(error)
    return false
  }
  // Saved, whatever becomes of the minutes.
  settings.setting[field] = countedFrom
  return settingSubmit(change)
}

export const useSettingSubmit = () => ({ settingSubmit, saveLeadTime })
