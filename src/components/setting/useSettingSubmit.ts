import { showFailure } from '@/api'
import { useSettingStore, type SettingChange } from '@/store/modules/setting'
import { $toast, underMask } from '@/utils/toast'

/**
 * Saves keys of the merchant's settings one after the other, and toasts the result. Resolves to whether all were saved.
 */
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
 * Saves how many minutes before a reserved order's time its ticket is printed or its reminder comes. First it
 * saves which time that is, "期望发货时间" or "期望送达时间", in the key that ends in "_type".
 */
const saveLeadTime = (change: SettingChange, countedFrom: string | number) =>
  saveAll({ ...change, field: `${change.field}_type`, val: countedFrom }, change)

export const useSettingSubmit = () => ({ settingSubmit, saveLeadTime })
