import { sendButtons } from '@/composables/sendButtons'
import { level } from '@/styles/tokens'
import type { RadioOption } from '@/types/rider'
import { openSheet } from '@/utils/popup'
import { keyOf } from './options'
import RadioGroup from './RadioGroup.vue'

interface Question {
  title: string
  options?: RadioOption[] | Record<string, RadioOption>
  /** The option that is marked at first. */
  value?: number | string
}

/**
 * Lets the user choose an option in a sheet, which stays open until the choice is saved. Without a tap, the
 * option that was marked at first is saved.
 */
export const askOption = (
  { title, options, value }: Question,
  save: (value?: number | string) => Promise<unknown>,
) =>
  openSheet<void>((sheet) => {
    let chosen = value
    const { buttons, beforeClose } = sendButtons(sheet, async () => void (await save(chosen)))
    return {
      title,
      component: RadioGroup,
      options: { popData: { options, popVal: value }, buttons },
      events: { select: (option: RadioOption) => void (chosen = keyOf(option)) },
      showFooter: true,
      beforeClose,
      zIndex: level.sheet,
    }
  })
