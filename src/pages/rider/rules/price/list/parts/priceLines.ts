import type { PriceType, RiderPrice } from '@/types/rider'
import { listOf } from '@/utils/data'

/** Puts numbers into a text. A missing number counts as 0. */
const told = (texts: TemplateStringsArray, ...numbers: (number | string)[]) =>
  String.raw({ raw: texts }, ...numbers.map((number) => number || 0))

/** The prices of a rule as lines of text. */
export function priceLines(price: RiderPrice, type: PriceType) {
  const { base_distance, base_amount, out, weight, weather_amount, holiday_amount } = price
  const distances = listOf(type ? out : []).map(({ out_distance, out_raise, out_amount }) =>
    type === 1
      ? told`超出${out_distance} 公里后，每增加 ${out_raise} 公里加 ${out_amount} 元；`
      : told`${out_distance} 至 ${out_raise} 公里， ${out_amount} 元；`,
  )
  const weights = listOf(weight).map(
    ({ out_weight, out_weight_raise, out_weight_amount }) =>
      told`超出${out_weight} Kg后，每增加 ${out_weight_raise} Kg 加 ${out_weight_amount} 元；`,
  )
  const extra = (amount: number | string) => (Number(amount) > 0 ? [`加 ${amount} 元；`] : [])

  // Without a surcharge for the way, its title stays: after a change of 加价方式 each rule needs a new one.
  return [
    { title: '基础价格', lines: [told`起步 ${base_distance} 公里内 ${base_amount} 元；`] },
    { title: type === 1 ? '距离加价' : '区间加价', lines: distances },
    { title: '重量加价', lines: weights },
    { title: '恶劣天气', lines: extra(weather_amount) },
    { title: '节假日', lines: extra(holiday_amount) },
  ].filter(({ lines }) => lines.length || lines === distances)
}
