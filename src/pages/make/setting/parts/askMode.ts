import { shallowReactive } from 'vue'
import RadioGroup from '@/components/rider/RadioGroup.vue'
import { sendButtons } from '@/composables/sendButtons'
import type { RadioOption } from '@/types/rider'
import { PERFORMANCE_TYPE_MAP, RECEIVE_TYPE_MAP, STAFF_BINDING_MAP } from '@/lib/const/make'
import { level } from '@/styles/tokens'
import type { MakerSetting, MakerSettingChange } from '@/types/make'
import { openSheet } from '@/utils/popup'
import type { ConfirmedRules } from './askRules'
import { readRules, writeRules } from './perfRules'
import RidioSlotGroup from './RidioSlotGroup.vue'

/** A setting with two modes. */
export interface Mode {
  /** Name of the setting in the request that saves it. */
  key: string
  field: 'dispatch_type' | 'performance_type' | 'account_bind_type'
  title: string
  tips: string
  options: Record<1 | 2, RadioOption & { value: number; title: string }>
  component: typeof RadioGroup | typeof RidioSlotGroup
}

export const modes: Mode[] = [
  {
    key: 'receive',
    field: 'dispatch_type',
    title: '接单模式',
    tips: '可设置两种不同的模式进行订单的分发',
    options: RECEIVE_TYPE_MAP,
    component: RadioGroup,
  },
  {
    key: 'performance',
    field: 'performance_type',
    title: '绩效模式',
    tips: '可根据不同情况设置订单绩效',
    options: PERFORMANCE_TYPE_MAP,
    component: RidioSlotGroup,
  },
  {
    key: 'AccountBind',
    field: 'account_bind_type',
    title: '员工绑定模式',
    tips: '灵活对员工进行调度，按照门店或者商户进行接单绑定',
    options: STAFF_BINDING_MAP,
    component: RadioGroup,
  },
]

/** Title of the current mode. If the service sends none, it is the second one. */
export function modeTitle({ key, field, options }: Mode, setting: MakerSetting) {
  const value = Number(setting[field])
  if (key === 'performance' && value === 0) return '未设置'
  return options[value === 1 ? 1 : 2].title
}

/**
 * Asks for a mode. The sheet stays open until the mode is saved. "确认" saves even if nothing was changed. `changeOf` takes
 * the settings as they are by then, and keeps what the user hasn't changed: a colleague may have.
 */
export const askMode = (
  { key, field, title, options, component }: Mode,
  setting: MakerSetting,
  save: (changeOf: (now: MakerSetting) => MakerSettingChange) => Promise<unknown>,
) =>
  openSheet<void>((sheet) => {
    const popVal = setting[field]
    let val = popVal ?? 0
    /** Whether the user has chosen the mode or its `rule_type`, which belong together. */
    let isChosen = false
    /** The rules that were confirmed last, by mode. */
    const confirmed = shallowReactive(new Map<number, ConfirmedRules>())

    function changeOf(now: MakerSetting): MakerSettingChange {
      const performance_info = [...confirmed].flatMap(([mode, { ruleType, rules }]) =>
        writeRules(rules, mode, readRules(now.data?.[mode], mode)[ruleType]),
      )
      // `rule_type` is that of the selected mode, even if only another mode's rules were changed.
      const shown = Number(val) === Number(popVal) ? setting.performance_rule_type : 0
      const chosen = confirmed.get(Number(val))?.ruleType ?? shown
      const rule_type = confirmed.size ? Number(isChosen ? chosen : now.performance_rule_type) || 0 : 0
      return { key, val: isChosen ? val : (now[field] ?? 0), performance_info, rule_type }
    }
    const { buttons, beforeClose } = sendButtons(sheet, async () => void (await save(changeOf)))
    return {
      title,
      component,
      options: {
        popData: { options, popVal },
        rulesData: setting.data,
        ruleType: setting.performance_rule_type,
        confirmed,
        buttons,
      },
      events: {
        select({ value }: { value: number }) {
          val = value
          isChosen = true
        },
        success(mode: number, rules: ConfirmedRules) {
          isChosen ||= mode === Number(val) && rules.ruleType !== Number(setting.performance_rule_type)
          confirmed.delete(mode)
          confirmed.set(mode, rules)
        },
      },
      showFooter: true,
      beforeClose,
      zIndex: level.sheet,
    }
  })
