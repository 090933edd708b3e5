import { showFailure } from '@/api'
import { useSettingStore, type SettingChange } from '@/store/modules/setting'
import { $toast, underMask } from '@/utils/toast'

/** Saves keys of the merchant's settings, one after the other, and says so. Answers whether all were saved. */
async function saveAll(...changes: SettingChange[]) {
  const settings = useSettingStore()
  const save = async () => {
    for (const change of changes) await settings.settingSubmit(change)
  }
  try {
    await underMask(save)
  } catch (error) {
    showFailure(error)
    return false
  }
  $toast('设置成功')
  settings.getSetting(true).catch(() => {})
  return true
}

const settingSubmit = (change: SettingChange) => saveAll(change)

/**
 * Saves how many minutes before a time something happens, and first from which time they count: "..._time" and
 * "..._time_type".
 */
const saveLeadTime = (change: SettingChange, countedFrom: string | number) =>
  saveAll({ ...change, field: `${change.field}_type`, val: countedFrom }, change)

export const useSettingSubmit = () => ({ settingSubmit, saveLeadTime })
