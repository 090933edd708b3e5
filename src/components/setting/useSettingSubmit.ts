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

export const useSettingSubmit = () => ({ settingSubmit })
