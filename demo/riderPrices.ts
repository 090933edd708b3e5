import { found, refuse } from './reply'
import { seedRiderWork, type DemoRule, type DemoScheme } from './seed/riders'
import { clock, seconds } from './time'
import type { Merchant } from './world'

const work = (merchant: Merchant) => merchant.part(seedRiderWork)

export const schemeWith = (merchant: Merchant, id: unknown) =>
  found(
    work(merchant).schemes.find((scheme) => String(scheme.id) === String(id)),
    '计价规则不存在',
  )

export const ruleWith = (merchant: Merchant, id: unknown) =>
  found(
    work(merchant)
      .schemes.flatMap(({ rules }) => rules)
      .find((rule) => String(rule.id) === String(id)),
    '计价规则不存在',
  )

/** Leaves out distance prices for the other price type. They stay stored in case it is chosen again. */
export function readRule(merchant: Merchant, rule: DemoRule): DemoRule {
  const isMeant = Number(rule.price_type) === Number(work(merchant).setting.price_type)
  return isMeant ? rule : { ...rule, out: [] }
}

/** The price scheme of a shop. Shops that are in no other scheme have the default one. */
export function schemeOf(merchant: Merchant, shopId: unknown) {
  const { schemes } = work(merchant)
  const isIn = ({ shops }: DemoScheme) => shops.some((id) => String(id) === String(shopId))
  return schemes.find(isIn) ?? schemes.find(({ isDefault }) => isDefault)!
}

export const shopsOf = (merchant: Merchant, scheme: DemoScheme) =>
  merchant.shops.filter(({ id }) => schemeOf(merchant, id) === scheme)

/** Whether a rule applies at this time. No later end than 23:59 can be chosen, so that minute still belongs to it. */
const covers = ({ start_time, end_time }: DemoRule, time: string) =>
  start_time <= time && (time < end_time || end_time === '23:59')

function ruleAt(merchant: Merchant, shopId: unknown, time: string) {
  const own = schemeOf(merchant, shopId).rules
  const usual = work(merchant).schemes.find(({ isDefault }) => isDefault)!.rules
  const isUsual = ({ is_default }: DemoRule) => Number(is_default) === 1
  const rule =
    own.find((each) => !isUsual(each) && covers(each, time)) ?? own.find(isUsual) ?? usual.find(isUsual)
  return rule && readRule(merchant, rule)
}

const thousandths = (value: unknown) => Math.round(Number(value) * 1000)

/** Adds up the price of each step, from where the step begins to where the next one does. */
const surcharge = (total: number, steps: { from: number; raise: number; amount: number }[]) =>
  steps.reduce((sum, { from, raise, amount }, at) => {
    const part = Math.min(total, steps[at + 1]?.from ?? total) - from
    return part > 0 && raise ? sum + Math.ceil(part / raise) * amount : sum
  }, 0)

/** What a rider earns for an order, in fen. */
export function riderPay(
  merchant: Merchant,
  order: { shop_id: number; delivery_distance: number },
  kilograms: unknown = 1,
  at = seconds(),
) {
  const { setting } = work(merchant)
  const rule = ruleAt(merchant, order.shop_id, clock(at))
  if (!rule) return 0
  const metres = order.delivery_distance
  const ways = rule.out.map((step) => ({
    from: thousandths(step.out_distance),
    raise: thousandths(step.out_raise),
    amount: Number(step.out_amount),
  }))
  const weights = rule.weight.map((step) => ({
    from: thousandths(step.out_weight),
    raise: thousandths(step.out_weight_raise),
    amount: Number(step.out_weight_amount),
  }))
  let yuan = Number(rule.base_amount)
  if (metres > thousandths(rule.base_distance)) {
    // For longer ways than the last range the last price stays: nobody earns less for a longer way.
    if (Number(setting.price_type) === 2) yuan = ways.findLast(({ from }) => from <= metres)?.amount ?? yuan
    else yuan += surcharge(metres, ways)
  }
  yuan += surcharge(thousandths(kilograms), weights)
  if (Number(setting.is_bad_weather)) yuan += Number(rule.weather_amount)
  if (Number(setting.is_holiday)) yuan += Number(rule.holiday_amount)
  return Math.round(yuan * 100)
}

interface SentScheme {
  id: number | string
  title: string
  shops: (number | string)[]
}

/** Creates or changes a price scheme. Its shops must be in no other scheme. */
export function saveScheme(merchant: Merchant, { id, title, shops }: SentScheme) {
  const state = work(merchant)
  const scheme = id ? schemeWith(merchant, id) : undefined
  if (!title?.trim()) throw refuse('请填写规则名称')
  if (state.schemes.some((each) => each !== scheme && each.title === title)) throw refuse('规则名称已存在')
  if (scheme?.isDefault) return Object.assign(scheme, { title })

  const isFree = (shopId: unknown) => [scheme, state.schemes[0]].includes(schemeOf(merchant, shopId))
  const isAll = shops?.length === 1 && Number(shops[0]) === 0
  const chosen = isAll ? merchant.shops.map((shop) => Number(shop.id)) : (shops ?? []).map(Number)
  if (!chosen.length) throw refuse('请选择门店')
  if (chosen.some((shopId) => !merchant.shops.some((shop) => Number(shop.id) === shopId))) {
    throw refuse('门店不存在')
  }
  if (!chosen.every(isFree)) throw refuse('所选门店已有其他计价规则')
  if (scheme) return Object.assign(scheme, { title, shops: chosen })
  const made = { id: state.nextId++, title, shops: chosen, isDefault: false, rules: [] }
  state.schemes.push(made)
  return made
}

/** Why a rule can't be saved in its scheme. */
function objection(rules: DemoRule[], rule: DemoRule) {
  const amounts = [rule.base_distance, rule.base_amount, rule.weather_amount, rule.holiday_amount]
  const all = [...amounts, ...[...rule.out, ...rule.weight].flatMap((step) => Object.values(step))]
  if (all.some((value) => !(Number(value) >= 0))) return '请填写正确的数字'
  if (Number(rule.is_default)) return
  if (!(rule.start_time < rule.end_time)) return '结束时间必须晚于开始时间'
  const overlaps = rules.some(
    (each) =>
      each.id !== rule.id &&
      !Number(each.is_default) &&
      each.start_time < rule.end_time &&
      rule.start_time < each.end_time,
  )
  if (overlaps) return '该时间段与已有时间段重叠'
}

/** Saves a rule and its scheme, which may be new. If one of them is refused, neither is saved. */
export function saveRule(merchant: Merchant, content: DemoRule, sent: SentScheme) {
  const state = work(merchant)
  const known = Number(content.id) ? ruleWith(merchant, content.id) : undefined
  const { price_type = 1 } = state.setting
  const rule = { ...content, id: known?.id ?? 0, is_default: known?.is_default ?? 0, price_type }
  const problem = objection(sent.id ? schemeWith(merchant, sent.id).rules : [], rule)
  if (problem) throw refuse(problem)
  const scheme = saveScheme(merchant, sent)
  if (known) Object.assign(known, rule)
  else scheme.rules.push({ ...rule, id: state.nextId++ })
  scheme.rules.sort((a, b) => a.start_time.localeCompare(b.start_time))
  return scheme.id
}
