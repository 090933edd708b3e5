/*
 * Shows and changes how the merchant is told about orders: the mode of a notice, how often a voice
 * plays and the minutes of a reminder. Current values come from the settings store, the user picks
 * in a sheet, and the result goes out through `settingSubmit` or, for reserved orders,
 * `saveLeadTime`. Modes are saved from within the sheet, the other choices after it has answered.
 */
import { useSettingSubmit } from '@/components/setting/useSettingSubmit'
import { openGridSelector, openSelector, pickOne } from '@/composables/pickers'
import { usePageStatistic } from '@/composables/useStatistic'
import {
  LEAD_TIME_TYPES,
  NOTIFY_MODE_MAP,
  ORDER_VOICE_TIMES_MAP,
  type NotifyMode,
  type OrderVoice,
} from '@/lib/const/notify'
import { useSettingStore, type SettingChange } from '@/store/modules/setting'
import { $toast } from '@/utils/toast'
import { SUBSCRIBE_TIME, type ReminderRow } from './rows'

const page = 'settingNotify'
const type = 'notify_setting'
/**
 * The event 'confirm' gives 'order_confirm_play_times'.
 */
const timesField = (event: string) => `order_${event}_play_times`

/** How the merchant is told about orders, and what changes that. */
export function useNotifySetting() {
  const settings = useSettingStore()
  const { settingSubmit, saveLeadTime } = useSettingSubmit()
  const { moduleClick } = usePageStatistic(page)

  // A missing setting becomes NaN, which matches no key, so the callers show their fallback text.
  // Without `?? NaN` a null would turn into 0 and show the entry for 0.
  const entryOf = <Entry>(table: Record<number, Entry>, field: string) =>
    table[Number(settings.setting[field] ?? NaN)]
  const modeOf = (field: string) => entryOf(NOTIFY_MODE_MAP, field)?.name ?? '未设置'
  const timesOf = (event: string) => entryOf(ORDER_VOICE_TIMES_MAP, timesField(event)) ?? '不通知'

  async function chooseMode({ field, heading }: ReminderRow) {
    const { name } = await openSelector<NotifyMode>({
      title: heading,
      value: settings.setting[field] ?? 0,
      options: NOTIFY_MODE_MAP,
      save: ({ value }) => settingSubmit({ type, field, val: value }),
    })
    void moduleClick({ module: `Notify_${field}`, qvr_notice_type: name })
  }

  async function chooseTimes({ field: event, recommend }: OrderVoice) {
    const field = timesField(event)
    const value = settings.setting[field] ?? 0
    const { key } = await pickOne({ itemData: ORDER_VOICE_TIMES_MAP, value, recommend })
    // The play times are saved as 'account_setting', unlike the notices. A failed save ends here
    // and isn't counted.
    if (!(await settingSubmit({ type: 'account_setting', field, val: key }))) return
    void moduleClick({ module: `Notify_${event}`, qvr_notice: key })
  }

  async function chooseMinutes(field: string) {
    const isReserved = field === SUBSCRIBE_TIME
    // For other fields this is `false`, and spreading `false` into `option` adds nothing. Only the
    // reserved order's sheet thus offers a choice of the time to count from.
    const countedFrom = isReserved && {
      timeType: LEAD_TIME_TYPES,
      typeVal: settings.setting[`${field}_type`] ?? 0,
    }
    const option = { key: field, value: settings.setting[field], ...countedFrom }
    const { value, typeVal } = await openGridSelector({ title: '设置时间', type: 'time', page, option })
    // No minutes are stored, and the user has picked none.
    if (value === undefined) return
    // Here 0 and an empty value are passed on; the check for zero below holds for reserved orders
    // alone.
    if (!isReserved) return settingSubmit({ type, field, val: value })
    if (Number(value) === 0) return $toast('时间不能为0')
    // The minutes mean little without the time that they count from, so both are handed over
    // together. `typeVal` was put into `option` above for this field.
    return saveLeadTime({ type, field, val: value }, typeVal!)
  }

  const tellSaved = ({ field, val }: SettingChange) =>
    moduleClick({ module: `Notify_${field}`, onoffkey: val })

  return { modeOf, timesOf, chooseMode, chooseTimes, chooseMinutes, tellSaved }
}
