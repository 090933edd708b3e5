import { reactive } from 'vue'
import type { PERFORMANCE_TYPE_MAP } from '@/lib/const/make'
import { level } from '@/styles/tokens'
import type { MakerPerfRules } from '@/types/make'
import { openSheet } from '@/utils/popup'
import { readRules, type TypedRule } from './perfRules'
import TabsInputGroup from './TabsInputGroup.vue'

export type PerfMode = (typeof PERFORMANCE_TYPE_MAP)[keyof typeof PERFORMANCE_TYPE_MAP]

/** Lets the user change the rules of a mode; answers with those of the rule type on show. */
export const askRules = (
  { title, value }: PerfMode,
  rules: MakerPerfRules[string],
  ruleType?: number | string,
) =>
  openSheet<{ rules: TypedRule[]; chosen: number }>((sheet) => {
    const tpl = reactive(readRules(rules, value))
    let chosen = 1
    return {
      title,
      component: TabsInputGroup,
      options: {
        type: value,
        ruleType,
        tpl,
        buttons: [
          { text: '取消', cb: () => sheet.close('cancel') },
          { text: '确认', class: 'primary', cb: () => sheet.answer({ rules: tpl[chosen] ?? [], chosen }) },
        ],
      },
      events: { changeType: (type: number) => void (chosen = type) },
      showFooter: true,
      zIndex: level.sheet,
    }
  })
