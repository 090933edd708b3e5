import { reactive } from 'vue'
import type { PERFORMANCE_TYPE_MAP } from '@/lib/const/make'
import { level } from '@/styles/tokens'
import type { MakerPerfRules } from '@/types/make'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { faultOf, readRules, type TypedRule } from './perfRules'
import TabsInputGroup from './TabsInputGroup.vue'

export type PerfMode = (typeof PERFORMANCE_TYPE_MAP)[keyof typeof PERFORMANCE_TYPE_MAP]

/** What was confirmed of a mode: the rules of one rule type. */
export interface ConfirmedRules {
  ruleType: number
  rules: TypedRule[]
}

/** Lets the user change the rules of a mode, from what was confirmed last; answers with those of the rule type on show. */
export const askRules = (
  { title, value }: PerfMode,
  stored: MakerPerfRules[string],
  { ruleType, rules }: { ruleType?: number | string; rules?: TypedRule[] },
) =>
  openSheet<ConfirmedRules>((sheet) => {
    const tpl = reactive(readRules(stored, value))
    if (rules) tpl[ruleType!] = rules.map((rule) => ({ ...rule }))
    let chosen = 1

    function confirm() {
      const typed = tpl[chosen] ?? []
      const fault = typed.map(({ amount_text }) => faultOf(amount_text, value)).find(Boolean)
      if (fault) $toast(fault)
      else sheet.answer({ ruleType: chosen, rules: typed })
    }
    return {
      title,
      component: TabsInputGroup,
      options: {
        type: value,
        ruleType,
        tpl,
        buttons: [
          { text: '取消', cb: () => sheet.close('cancel') },
          { text: '确认', class: 'primary', cb: confirm },
        ],
      },
      events: { changeType: (type: number) => void (chosen = type) },
      showFooter: true,
      zIndex: level.sheet,
    }
  })
