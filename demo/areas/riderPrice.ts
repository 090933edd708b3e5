/*
 * Lets a merchant manage the schemes and rules that decide what riders earn. A scheme covers shops
 * and holds rules, and a rule belongs to a time span or is the default one. The template routes
 * describe the form, the others read or change the schemes in `seedRiderWork`. Lookups and saving
 * are left to `prices`, while deleting is done here on the stored arrays.
 */
import type { RiderPriceField, RiderPriceRuleTpl, RiderPriceScheme, RiderShop } from '@/types/rider'
import { refuse } from '../reply'
import * as prices from '../riderPrices'
import { seedRiderWork, type DemoRule } from '../seed/riders'
import { area, type Call } from '../service'

const field = (name: string, title: string, unit: string, describe = '') => ({
  field: name,
  title,
  unit,
  describe,
})

/**
 * Wraps the fields in an extra level, as one step of a list, while plain groups hold their fields
 * directly. The `flag` tells the distance steps from the weight steps.
 */
const steps = (title: string, flag: 'out' | 'weight', ...child: RiderPriceField[]): RiderPriceRuleTpl => ({
  title,
  flag,
  child: [{ child }],
})

/** How the distance is paid, by `price_type`. */
const distanceGroups: Record<string, RiderPriceRuleTpl> = {
  1: steps(
    '距离加价',
    'out',
    field('out_distance', '超出##公里后', '公里'),
    field('out_raise', '每增加##公里', '公里'),
    field('out_amount', '加价##元', '元'),
  ),
  2: steps(
    '区间加价',
    'out',
    field('out_distance', '从##公里', '公里'),
    field('out_raise', '至##公里', '公里'),
    field('out_amount', '配送价##元', '元'),
  ),
}

/**
 * Builds the form for one rule, with the distance group picked by the `price_type` setting, which
 * must be 1 or 2. Both groups use the same field names with different meanings: `out_raise` is the
 * length of a step under 1, but the end of a range under 2.
 */
const ruleTemplate = (priceType: unknown): RiderPriceRuleTpl[] => [
  {
    title: '时间段',
    child: [
      { field: 'start_time', title: '开始时间' },
      { field: 'end_time', title: '结束时间' },
    ],
  },
  {
    title: '基础价格',
    child: [
      field('base_distance', '起步距离', '公里', '起步价包含的配送距离'),
      field('base_amount', '起步价', '元'),
    ],
  },
  distanceGroups[String(priceType)]!,
  steps(
    '重量加价',
    'weight',
    field('out_weight', '超出##公斤后', '公斤'),
    field('out_weight_raise', '每增加##公斤', '公斤'),
    field('out_weight_amount', '加价##元', '元'),
  ),
  {
    title: '特殊加价',
    child: [
      field('weather_amount', '恶劣天气', '元', '每单加价'),
      field('holiday_amount', '节假日', '元', '每单加价'),
    ],
  },
]

/**
 * A missing field is read as empty text, which isn't valid JSON, so it is refused like broken
 * input. The type is just asserted: the shape of the result isn't checked here.
 */
const parse = <T>({ fields }: Call, name: string) => {
  try {
    return JSON.parse(fields[name] ?? '') as T
  } catch {
    throw refuse('参数有误')
  }
}

/** Price rules (计价规则): what riders earn. */
export default area(({ main }) => {
  main.post('/rider/priceScheme/', ({ merchant }): RiderPriceScheme[] =>
    merchant.part(seedRiderWork).schemes.map((scheme) => {
      // With three shops, a scheme that covers three shows 全部门店, one that covers two shows 2家门店,
      // and one that covers none shows an empty text.
      const { length } = prices.shopsOf(merchant, scheme)
      return {
        id: scheme.id,
        title: scheme.title,
        shop_num: length === merchant.shops.length ? '全部门店' : length ? `${length}家门店` : '',
        is_default: scheme.isDefault ? 1 : 0,
      }
    }),
  )

  main.post('/rider/getRiderShops/', ({ merchant, fields }): RiderShop[] => {
    // A missing id or 0 means a scheme not yet saved. Then `own` is undefined and no shop is
    // marked 1.
    const own = Number(fields.scheme_id) ? prices.schemeWith(merchant, fields.scheme_id) : undefined
    const rows = merchant.shops.map(({ id }) => {
      const scheme = prices.schemeOf(merchant, id)
      // Gives 1 for a shop in the scheme being edited, 0 for one under the default scheme and 2
      // for one in another scheme. The first test must come first, or the default scheme's own
      // shops would show as 0 while it is edited.
      return { id, is_check: scheme === own ? 1 : scheme.isDefault ? 0 : 2 }
    })
    return [{ id: 0, is_check: 0 }, ...rows]
  })

  main.post('/rider/submitPriceScheme/', (call) => {
    prices.saveScheme(call.merchant, parse(call, 'scheme'))
  })
  main.post('/rider/priceSchemeDelete/', ({ merchant, fields }) => {
    const scheme = prices.schemeWith(merchant, fields.id)
    // Shops in no other scheme fall under the default one, so it has to stay.
    if (scheme.isDefault) throw refuse('默认规则不可删除')
    const { schemes } = merchant.part(seedRiderWork)
    schemes.splice(schemes.indexOf(scheme), 1)
  })

  // Splits each rule in two: id, times and default flag stay at the top, and whatever else
  // `readRule` gives goes into `content`. A field added to a rule therefore lands in `content` by
  // itself.
  main.post('/rider/price/', ({ merchant, fields }) => ({
    price_type: merchant.part(seedRiderWork).setting.price_type,
    data: prices
      .schemeWith(merchant, fields.scheme_id)
      .rules.map((rule) => prices.readRule(merchant, rule))
      .map(({ id, start_time, end_time, is_default, ...content }) => ({
        id,
        start_time,
        end_time,
        is_default: Number(is_default),
        level: Number(is_default) ? '其他时间' : '每天',
        content,
      })),
  }))
  main.post('/rider/priceDelete/', ({ merchant, fields }) => {
    const rule = prices.ruleWith(merchant, fields.id)
    // Converted first because the flag may be text, and the text `0` would count as true.
    if (Number(rule.is_default)) throw refuse('默认规则不可删除')
    // The call names the rule but not its scheme, so the schemes are searched for the one that
    // holds this very object.
    for (const { rules } of merchant.part(seedRiderWork).schemes) {
      if (rules.includes(rule)) rules.splice(rules.indexOf(rule), 1)
    }
  })

  main.post('/rider/priceRuleTpl/', ({ merchant }) =>
    ruleTemplate(merchant.part(seedRiderWork).setting.price_type),
  )
  main.post('/rider/priceDetail/', ({ merchant, fields }) =>
    prices.readRule(merchant, prices.ruleWith(merchant, fields.id)),
  )
  // Both JSON fields are parsed before `saveRule` is called, so broken input in either changes
  // nothing.
  main.post('/rider/submitPrice/', (call) =>
    prices.saveRule(call.merchant, parse<DemoRule>(call, 'content'), parse(call, 'scheme')),
  )
})
