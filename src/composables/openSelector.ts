import Selector, { type SelectorOption } from '@/components/kit/Selector.vue'
import { level } from '@/styles/tokens'
import { Popup } from '@/utils/popup'

interface Choice<Option extends SelectorOption> {
  title: string
  /** The current choice. */
  value?: string | number
  options: Option[] | Record<string | number, Option>
  /** The sheet closes when this is done, and stays when it answers false. */
  select: (option: Option) => unknown
}

/** Offers a few options with their explanations in a sheet. */
export function openSelector<Option extends SelectorOption>({
  title,
  value,
  options,
  select,
}: Choice<Option>) {
  const popup = Popup.new({
    component: Selector,
    options: { option: { value }, options },
    events: {
      select: async (option: Option) => {
        if ((await select(option)) !== false) popup.destroy()
      },
    },
    position: 'bottom',
    showHeader: true,
    title,
    showClose: true,
    closeOnClickOverlay: true,
    zIndex: level.sheet,
  })
  popup.show()
}
