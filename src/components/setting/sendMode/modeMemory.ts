import type { ModeOptionGroup, SendModeEntry, SendModeType } from '@/lib/const/setting_delivery'
import type { SettingValue } from '@/types/setting'

/** The choice in the sheet, which is sent to the service as it is. 0 means that nothing was ever chosen. */
export interface SendModeParams {
  type: SendModeType
  mode: SettingValue
  checked: SettingValue
  interval_time: SettingValue
}

/** Writes the user's choice into `params`. A mode that is selected again gets back the options it had. */
export function modeMemory(params: SendModeParams) {
  const cacheModes = new Map<number, SendModeParams>()
  const remember = () => cacheModes.set(Number(params.mode), { ...params })
  remember()

  function selectMode({ value, children = [] }: SendModeEntry) {
    params.mode = value
    const left = cacheModes.get(value)
    if (left) {
      params.checked = left.checked || 0
      params.interval_time = left.interval_time || 0
    } else {
      for (const { field, options } of children) params[field] = options[0]!.value
      remember()
    }
  }

  function selectOption(field: ModeOptionGroup['field'], value: number) {
    params[field] = value
    remember()
  }

  return { selectMode, selectOption }
}
