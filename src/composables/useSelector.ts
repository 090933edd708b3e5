import type { MaybeRefOrGetter } from 'vue'
import GridSelector from '@/components/kit/GridSelector.vue'
import type { GridChoice, GridEntry } from '@/components/kit/grids'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { useStatistic } from './useStatistic'

export interface GridQuestion {
  title?: string
  tips?: string
  /** Names a built-in grid, and the click that is reported. */
  type?: string
  /** The current choice, or a setting whose `value` is to be chosen. */
  option?: GridChoice
  /** The grid, in place of the built-in one. */
  options?: GridEntry[]
  agreement?: { recharge_protocol_url?: string; title?: string }
}

/** Asks for one of a few values, or another one. `page` is the name of the page that asks, for the statistics. */
export function useSelector(page: MaybeRefOrGetter<string>) {
  const { moduleClick } = useStatistic(page)

  /** A typed value comes as text, unchecked. */
  const openGridSelector = ({ title, ...question }: GridQuestion) =>
    openSheet<GridChoice>((sheet) => {
      let choice: GridChoice = {}

      function confirm() {
        const { typeVal } = choice
        if (typeVal !== undefined && Number(typeVal) === 0) return $toast('请选择时间类型')
        sheet.answer(choice)
      }

      return {
        title,
        component: GridSelector,
        options: {
          ...question,
          buttons: [
            { text: '取消', class: 'default', cb: () => sheet.close('cancel') },
            { text: '确认', class: 'primary', cb: confirm },
          ],
        },
        events: {
          select(chosen: GridChoice, type?: string) {
            choice = chosen
            if (type) void moduleClick({ module: `Delivery_${type}` })
          },
          close: () => sheet.close(),
        },
        showFooter: true,
        zIndex: level.sheet + 1,
      }
    })

  return { openGridSelector }
}
