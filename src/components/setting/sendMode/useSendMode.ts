/*
 * Opens the sheet in which the merchant picks a dispatch mode and its options, and saves the
 * choice. `doSendMode` copies the current settings into `params`, which the sheet shows and `save`
 * sends when the user confirms. `save` also brings the settings store up to date. Taps are counted
 * along the way, and nothing waits for those reports.
 */
import { reactive } from 'vue'
import { $api } from '@/api'
import { sendFrom } from '@/composables/sendButtons'
import { useStatistic } from '@/composables/useStatistic'
import {
  modeTypeOptionsMap,
  MODE_AT_ONCE,
  MODE_ONE,
  MULTI_OPTION_ALL,
  type ModeOptionGroup,
  type SendModeEntry,
  type SendModeType,
} from '@/lib/const/setting_delivery'
import { useSettingStore } from '@/store/modules/setting'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import type { SendModeParams } from './modeMemory'

const titles: Record<SendModeType, string> = {
  hand: '配送下单选择模式',
  auto: '自动发单模式',
  other: '保底发单模式',
  quick: '一键发单模式',
}

/** Names of the modes in the statistics. Only these two types of dispatch are counted. */
const reported = {
  hand: { one: 'DeliveryChooseOneMode', atOnce: 'DeliveryChooseSameMode', more: 'DeliveryChooseMoreMode' },
  quick: {
    one: 'DeliveryQuickOneClickCheap',
    atOnce: 'DeliveryQuickOneClickSame',
    more: 'DeliveryQuickOneClickMore',
  },
}

/** Lets the merchant choose to how many courier companies orders go. Taps are counted for `page`. */
export function useSendMode(page: string) {
  const settings = useSettingStore()
  const { moduleClick } = useStatistic(page)

  function reportMode(type: SendModeType, { value }: SendModeEntry) {
    // Also narrows `type` to the keys of `reported`, so the lookup below can't miss.
    if (type !== 'hand' && type !== 'quick') return
    const { one, atOnce, more } = reported[type]
    void moduleClick({ module: value === MODE_ONE ? one : value === MODE_AT_ONCE ? atOnce : more })
  }

  // For "hand" the value decides what is counted, for "quick" the field. The value itself goes
  // along only with the time, as `time_interval`.
  function reportOption(type: SendModeType, value: number, field: ModeOptionGroup['field']) {
    if (type === 'hand') {
      const module = value === MULTI_OPTION_ALL ? 'DeliveryChooseMoreAll' : 'DeliveryChooseMoreOne'
      void moduleClick({ module })
    } else if (type === 'quick') {
      void moduleClick(
        field === 'checked'
          ? { module: 'DeliveryQuickOneMoreLimit' }
          : { module: 'DeliveryQuickOneMoreTime', time_interval: value },
      )
    }
  }

  async function save({ type, ...choice }: SendModeParams) {
    // Counted before the request, so a save that fails is counted too. The types other than
    // "quick" share one name.
    void moduleClick({ module: type === 'quick' ? 'DeliveryQuickOneMoreSubmit' : 'DeliveryChooseMoreSubmit' })
    // The store keeps the fields under the type's prefix, while the request has them bare: `mode`
    // of "quick" becomes `quick_mode`.
    const values = Object.entries(choice).map(([field, value]) => [`${type}_${field}`, value] as const)
    // The store is given only keys that it already holds. The request below still carries the
    // whole choice.
    const known = values.filter(([field]) => field in settings.setting)
    const request = $api.call('/setting/saveDeliveryMode/', { type, ...choice })
    // If this rejects, the toast is skipped and the error goes on to the caller of `save`.
    await settings.saveBy(request, Object.fromEntries(known))
    $toast('保存成功')
  }

  /** Opens the sheet with the modes, and resolves once the merchant's choice is saved. */
  function doSendMode(type: SendModeType) {
    // A copy, so that a sheet closed without confirming leaves the store as it was. `??` puts 0
    // for a missing setting but keeps an empty text.
    const params: SendModeParams = reactive({
      type,
      mode: settings.setting[`${type}_mode`] ?? 0,
      checked: settings.setting[`${type}_checked`] ?? 0,
      interval_time: settings.setting[`${type}_interval_time`] ?? 0,
    })
    void moduleClick({ module: 'DeliveryOpenMode' })
    return openSheet<void>((sheet) => {
      const { confirm, beforeClose } = sendFrom(sheet, () => save(params))
      return {
        title: titles[type],
        component: () => import('./SendMode.vue'),
        options: {
          params,
          modes: modeTypeOptionsMap[type],
          buttons: [{ text: '确认', class: 'primary', cb: confirm }],
        },
        events: {
          // These two only count the taps; they don't write the choice into `params`.
          selectMode: (mode: SendModeEntry) => reportMode(type, mode),
          selectModeSku: (value: number, field: ModeOptionGroup['field']) => reportOption(type, value, field),
        },
        showFooter: true,
        beforeClose,
        zIndex: level.sheet,
      }
    })
  }

  return { doSendMode }
}
