/*
 * Opens the sheets for three settings of manual dispatch and saves what is picked: the style of
 * the dispatch page, the default remark and the fee limit. The opening of each sheet is counted,
 * and `counted` also records how the question about the remark or the fee ended. The style is
 * saved while its sheet still waits for an answer, the other two after theirs has answered.
 */
import { showFailure } from '@/api'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import { countAnswer } from '@/components/setting/delivery/countAnswer'
import { useSettingSubmit } from '@/components/setting/useSettingSubmit'
import { lostChanges } from '@/composables/lostChanges'
import { openGridSelector } from '@/composables/pickers'
import { useStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import { LOGISTIC_DELIVERY_DISPLAY_MODE_COL } from '@/lib/const/logistic'
import { useRemarkStore } from '@/store/modules/remark'
import { useSettingStore } from '@/store/modules/setting'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { underMask } from '@/utils/toast'

const endings = { confirm: 'Confirm', cancel: 'Cancel' }

/** The settings for manual dispatch that are chosen in sheets. */
export function useDispatchChoices(page: string) {
  const settings = useSettingStore()
  const remarks = useRemarkStore()
  const { settingSubmit } = useSettingSubmit()
  const { openRemarkSelector } = useDeliveryPickers()
  const { moduleClick } = useStatistic(page)

  /** Counts that a question was opened, and whether it was confirmed or cancelled. */
  function counted<Answer>(module: string, question: Promise<Answer>) {
    void moduleClick({ module })
    // The ending is appended to the module's name: 'DeliveryFeeLimit' is counted as
    // 'DeliveryFeeLimitConfirm' or 'DeliveryFeeLimitCancel'.
    return countAnswer(question, (how) => moduleClick({ module: module + endings[how] }))
  }

  function onSelectDeliveryDisplayMode() {
    const { submit } = useSubmit()
    void moduleClick({ module: 'DeliveryOrderStyle' })
    return openSheet<void>((sheet) => {
      const save = async ({ value }: { value: number }) => {
        // After a failed save the sheet gets no answer and the style isn't counted.
        if (!(await settingSubmit({ type: 'setting', field: 'delivery_display_mode', val: value }))) return
        const isColumn = value === LOGISTIC_DELIVERY_DISPLAY_MODE_COL
        void moduleClick({ module: isColumn ? 'DeliveryOrderStyleUp' : 'DeliveryOrderStyleLeft' })
        sheet.answer()
      }
      return {
        title: '发单页面风格',
        component: () => import('./DeliveryDisplayModeSelector.vue'),
        options: { value: Number(settings.setting.delivery_display_mode || 0) },
        events: { select: (style: { value: number }) => submit(() => save(style)) },
        zIndex: level.sheet,
      }
    })
  }

  // Made once for the page rather than at each opening, so that a remark whose save got lost is
  // still known when the sheet opens again.
  const lost = lostChanges()
  async function onSelectDefaultRemark() {
    const { defRemark } = remarks
    const question = openRemarkSelector({ title: '设置默认备注', remark: defRemark })
    const remark = await counted('DeliveryDefaultRemark', question)
    // The sheet may only have served to delete a saved remark, and a colleague may have changed this one meanwhile.
    if (remark === defRemark && !lost.has('remark')) return
    // A save without an answer stays noted under 'remark'. Picking the old remark again is then
    // sent although it equals `defRemark`, because the service may already have the new one.
    const send = () => lost.save(['remark'], () => remarks.setDefRemark(remark))
    await underMask(send).catch(showFailure)
  }

  async function limitFee() {
    const field = 'delivery_fee_limit'
    const option = { key: field, value: settings.setting[field] }
    const question = openGridSelector({ title: '设置金额', type: 'tip', option })
    // An answer without a value is sent as an empty string, so `val` is not undefined.
    const { value = '' } = await counted('DeliveryFeeLimit', question)
    await settingSubmit({ type: 'delivery_setting', field, val: value })
  }

  return { onSelectDeliveryDisplayMode, onSelectDefaultRemark, limitFee }
}
