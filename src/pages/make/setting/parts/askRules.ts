import { reactive } from 'vue'
import type { PERFORMANCE_TYPE_MAP } from '@/lib/const/make'
import { level } from '@/styles/tokens'
import type { MakerPerfRules } from '@/types/make'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { faultOf, readRules, type TypedRule } from './perfRules'
import TabsInputGroup from './TabsInputGroup.vue'

export type PerfMode = (typeof PERFORMANCE_TYPE_MAP)[keyof typeof PERFORMANCE_TYPE_MAP]

/** The confirmed rules of a mode, all of one rule type: the same pay for all makers, or pay by level. */
export interface ConfirmedRules {
  ruleType: number
  rules: TypedRule[]
}

/** Lets the user change a mode's rules, starting with those confirmed last. Returns those of the open tab. */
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
