import { keyOf, titleOf } from '@/components/rider/options'
import type { RiderSetting, RiderSettingRow } from '@/types/rider'

/** The text for a setting's value: the name of the option, or the value with its unit. */
export function valueText({ options, res_suffix }: RiderSettingRow, value?: RiderSetting[string]) {
  if (value === undefined) return ''
  const option = Object.values(options ?? {}).find((each) => String(keyOf(each)) === String(value))
  if (option) return titleOf(option)
  return typeof res_suffix === 'string' ? `${value}${res_suffix}` : ''
}
