import { PER_TYPE_MODEL } from '@/lib/const/make'
import type { MakerPerfRule, MakerPerfRules } from '@/types/make'
import { listOf } from '@/utils/data'
import { exactFen, toYuan } from '@/utils/money'

/** A rule with its amount as users read and type it: in yuan or percent. */
export interface TypedRule extends MakerPerfRule {
  amount_text: string | number
  isTyped?: boolean
}

/** Whether a mode pays a fixed amount for each order, instead of a percentage. */
export const isFixed = (mode: number) => mode === PER_TYPE_MODEL

/** Returns a message if the service would refuse the amount. */
export function faultOf(text: string | number, mode: number) {
  if (Number(text) < 0) return '绩效不能小于0'
  if (isFixed(mode)) return
  if (Number(text) > 100) return '绩效不能大于100%'
  if (/\D/.test(String(text))) return '只能输入整数'
}

/** The stored rules of a mode, by rule type, with amounts as users read them. */
export function readRules(rules: MakerPerfRules[string] = {}, mode: number): Record<string, TypedRule[]> {
  const read = (rule: MakerPerfRule) => ({
    ...rule,
    amount_text: isFixed(mode) ? toYuan(rule.amount) : (rule.amount ?? ''),
  })
  return Object.fromEntries(Object.entries(rules).map(([type, list]) => [type, listOf(list).map(read)]))
}

/**
 * The rules in the service's format. Amounts that the user hasn't typed are taken from `now`, the rules as they are stored
 * by then. Fractions of a fen are rounded up; missing fields are sent as null.
 */
export const writeRules = (rules: TypedRule[], mode: number, now: TypedRule[] = []) =>
  rules
    .map((rule) => (!rule.isTyped && now.find(({ level_id }) => level_id === rule.level_id)) || rule)
    .map(({ amount_text, type, level_id }) => ({
      val: isFixed(mode) ? Math.ceil(exactFen(amount_text)) : Number(amount_text),
      type: type ?? null,
      level: level_id ?? null,
    }))
