/*
 * Opens a sheet with the options of one setting; a tap only changes `chosen`, and the button made
 * by `sendButtons` hands that to `save`.
 */
import RadioGroup from '@/components/rider/RadioGroup.vue'
import { keyOf, titleOf } from '@/components/rider/options'
import { sendButtons } from '@/composables/sendButtons'
import { level } from '@/styles/tokens'
import type { RadioOption, RiderSetting, RiderSettingRow } from '@/types/rider'
import { openSheet } from '@/utils/popup'

type Value = RiderSetting[string]

/** Lets the user choose a value, and stays open until it is saved. Without a tap the marked one counts. */
export const askSetting = (
  row: RiderSettingRow,
  value: Value | undefined,
  save: (value: Value) => Promise<void>,
) =>
  openSheet<void>((sheet) => {
    let chosen = value
    const { buttons, beforeClose } = sendButtons(sheet, async () => {
      // Compared with undefined and null rather than tested for truth, because 0 is a value that
      // can be saved, such as the 0 of a switched-off setting.
      if (chosen === undefined || chosen === null) throw 'close'
      await save(chosen)
    })
    return {
      title: titleOf(row),
      component: RadioGroup,
      options: { popData: { options: row.options, popVal: value }, buttons },
      events: { select: (option: RadioOption) => void (chosen = keyOf(option)) },
      showFooter: true,
      beforeClose,
      zIndex: level.sheet,
    }
  })
