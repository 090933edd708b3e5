import { isUnanswered, showFailure } from '@/api'
import { useSettingSubmit } from '@/components/setting/useSettingSubmit'
import { openSelector } from '@/composables/pickers'
import { useStatistic } from '@/composables/useStatistic'
import type { OrderOption } from '@/lib/const/orderOptions'
import { useInitStore } from '@/store/modules/init'
import { useSettingStore, type SettingChange } from '@/store/modules/setting'
import { untilAnswered } from '@/store/untilAnswered'
import { eventBus } from '@/utils/eventBus'
import { $toast, underMask } from '@/utils/toast'
import type { ChoiceRow } from './rows'

/** These settings decide which tabs the order list has. */
const tabFields = ['auto_confirm', 'show_media', 'show_subscribe']

/** The choices and switches of the basic settings. */
export function useBaseSetting() {
  const settings = useSettingStore()
  const init = useInitStore()
  const { settingSubmit } = useSettingSubmit()
  const { moduleClick } = useStatistic('settingBase')

  /** This setting belongs to the printers, whose settings come with the start-up data. */
  const isPrinting = (field: string) => field === 'order_print_confirm'
  const valueOf = (field: string) =>
    isPrinting(field) ? init.getPrint.order_print_confirm : settings.setting[field]

  const findOut = untilAnswered(() => init.initSetting(true))

  async function savePrinting(val: number) {
    const change = { type: 'printer_setting', field: 'order_print_confirm', val }
    try {
      await underMask(() => settings.settingPrintSubmit(change))
    } catch (error) {
      // The service may have saved it all the same.
      if (isUnanswered(error)) findOut()
      showFailure(error)
      return false
    }
    $toast('设置成功')
    init.getPrint.order_print_confirm = val
    init.initSetting(true).catch(() => {})
    return true
  }

  const choose = ({ field, title, heading = title, options }: ChoiceRow) =>
    openSelector<OrderOption>({
      title: heading,
      value: valueOf(field) ?? 0,
      options,
      save: ({ value }) =>
        isPrinting(field) ? savePrinting(value) : settingSubmit({ type: 'setting', field, val: value }),
    })

  /** Has the order list load its tabs again if the setting changes them, and counts the change for the statistics. */
  function tellSaved({ field, val }: SettingChange) {
    if (tabFields.includes(field)) {
      settings.setOrderTabs([])
      eventBus.$emit('refreshOrderTabs')
    }
    void moduleClick({ module: `Base_${field}`, onoffkey: val })
  }

  return { valueOf, choose, tellSaved }
}
