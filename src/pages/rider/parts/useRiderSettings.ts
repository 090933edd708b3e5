import { shallowRef } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { askOption } from '@/components/rider/askOption'
import { titleOf } from '@/components/rider/options'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { useMissed } from '@/composables/useMissed'
import { useRiderStore } from '@/store/modules/rider'
import type { RiderSetting, RiderSettingRow } from '@/types/rider'
import { $toast } from '@/utils/toast'

/** The merchant's settings for its own riders. Each setting is saved at once. */
export function useRiderSettings() {
  const router = useRouter()
  const riders = useRiderStore()

  const setting = shallowRef<RiderSetting>({})
  async function renew(): Promise<void> {
    const before = setting.value
    const answer = await riders.getSetting().catch(showFailure)
    // A setting was saved during this request, and the reply may still have its old value.
    if (setting.value !== before) return renew()
    if (answer) setting.value = answer
  }
  /** If the values can't be loaded, the rows are shown all the same, since some of them open pages. */
  const groups = useLoad(async () => {
    const [rows] = await Promise.all([riders.getSettingTpl(), renew()])
    return rows
  })
  useFresh(renew)
  // If the answer to a change got lost, the settings may have failed to load after that, too.
  useMissed(renew)

  async function save({ field }: RiderSettingRow, val: RiderSetting[string]) {
    await $api.call('/rider/settingSubmit/', { field, val })
    setting.value = { ...setting.value, [field]: val }
  }

  async function open(row: RiderSettingRow) {
    if (row.type === 'page') return router.push(`/rider/${row.field}`)
    if (row.type !== 'select') return
    const title = titleOf(row)
    await askOption({ title, options: row.options, value: setting.value[row.field] }, async (val) => {
      // The settings didn't load, and nothing was tapped.
      if (val === undefined) throw 'close'
      await save(row, val)
      $toast(`${title}设置成功`)
    })
  }

  return { groups, setting, save, open }
}
