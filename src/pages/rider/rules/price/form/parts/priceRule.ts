import type { PriceType, RiderPrice, RiderPriceRule, RiderPriceRuleTpl } from '@/types/rider'

type Id = number | string
export type StepFlag = NonNullable<RiderPriceRuleTpl['flag']>

/** A number 0 counts as empty, too: a 0 that the user has typed is a text. */
const isEmpty = (value?: Id) => !value
/** In a step, a 0 is a price or a distance like any other. */
const isMissing = (value?: Id | null) => value === '' || value == null
const isAbove = (value: Id, other: Id) => Number(value) > Number(other)

/** An amount for every further 0 km or kg is never paid. The 0 may come from a surcharge that was left out at first. */
const isForNothing = (raise: Id, amount: Id) => isAbove(amount, 0) && !isAbove(raise, 0)

export const newStep = {
  out: () => ({ out_distance: '', out_raise: '', out_amount: '' }),
  weight: () => ({ out_weight: '', out_weight_raise: '', out_weight_amount: '' }),
}

const newRule = (): RiderPriceRule => ({
  id: '0',
  start_time: '',
  end_time: '',
  base_distance: '',
  base_amount: '',
  out: [],
  weight: [],
  weather_amount: '',
  holiday_amount: '',
  is_default: '0',
})

/**
 * The record that the form edits, with at least one step of each kind. Fields that the form doesn't show are
 * saved unchanged.
 */
export function readRule(stored: Partial<RiderPriceRule> = {}): RiderPriceRule {
  const rule = { ...newRule(), ...stored }
  if (!rule.out?.length) rule.out = [newStep.out()]
  // The user can't edit the start of the first step, so an empty one is filled in here.
  rule.out[0]!.out_distance ||= rule.base_distance
  if (!rule.weight?.length) rule.weight = [newStep.weight()]
  return rule
}

/**
 * Checks the steps of both kinds and gives a message for each kind that is wrong. Wrong values are emptied, so that the
 * user sees where they are.
 */
export function checkSteps({ base_distance, out, weight }: RiderPrice, type: PriceType) {
  const faults: Partial<Record<StepFlag, string>> = {}
  const isRange = type === 2

  function refuse<Step extends object>(flag: StepFlag, step: Step, field: keyof Step) {
    Object.assign(step, { [field]: '' })
    if (flag === 'weight') faults.weight = '重量加价规则设置错误'
    else faults.out = type === 1 ? '距离加价规则设置错误' : '区间加价规则设置错误'
  }
  /** A surcharge may be left out, but not in part: riders would get nothing for it. */
  function refuseHalf<Step extends object>(flag: StepFlag, step: Step, fields: (keyof Step)[]) {
    const missing = fields.filter((field) => isMissing(step[field] as Id))
    if (missing.length && missing.length < fields.length) refuse(flag, step, missing[0]!)
  }

  for (const [at, step] of out.entries()) {
    const before = out[at - 1]
    // The form fills in the first start itself.
    refuseHalf(
      'out',
      step,
      before ? ['out_distance', 'out_raise', 'out_amount'] : ['out_raise', 'out_amount'],
    )
    if (isMissing(step.out_distance) || (!before && isAbove(base_distance, step.out_distance)))
      refuse('out', step, 'out_distance')
    if (isRange ? !isAbove(step.out_raise, step.out_distance) : isForNothing(step.out_raise, step.out_amount))
      refuse('out', step, 'out_raise')
    if (!before) continue
    const isOverlapping = isRange && isAbove(before.out_raise, step.out_distance)
    if (isOverlapping || !isAbove(step.out_distance, before.out_distance)) refuse('out', step, 'out_distance')
  }

  for (const [at, step] of weight.entries()) {
    const before = weight[at - 1]
    refuseHalf('weight', step, ['out_weight', 'out_weight_raise', 'out_weight_amount'])
    if (isForNothing(step.out_weight_raise, step.out_weight_amount))
      refuse('weight', step, 'out_weight_raise')
    if (before && !isAbove(step.out_weight, before.out_weight)) refuse('weight', step, 'out_weight')
  }
  return faults
}

/** Surcharges that were left out are saved as 0. */
export function fillSteps({ out, weight }: RiderPrice) {
  for (const step of out) {
    step.out_raise ||= 0
    step.out_amount ||= 0
  }
  for (const step of weight) {
    step.out_weight ||= 0
    step.out_weight_raise ||= 0
    step.out_weight_amount ||= 0
  }
}

/** The message about what is missing besides the steps; undefined if nothing is. */
export function findFault(rule: RiderPriceRule, isDefault: boolean) {
  if (!isDefault && !rule.start_time) return '请选择开始时间'
  if (!isDefault && !rule.end_time) return '请选择结束时间'
  if (isEmpty(rule.base_distance) || isEmpty(rule.base_amount)) return '请完善基础价格'
}
