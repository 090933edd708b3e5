/*
 * Checks the rules for prices without a page: which steps are refused, which values are emptied,
 * and what is filled in on reading and saving. `ruleOf` turns short rows into a rule by way of
 * `readRule`, so the steps have passed its defaults before `checkSteps` or `fillSteps` sees them.
 * Both of these change the rule they are given, which is why tests look at the rule afterwards as
 * well as at the result. Numbers stand for stored values and texts for typed ones, and the
 * difference matters for 0.
 */
import { describe, expect, test } from 'vitest'
import type { PriceType, RiderPriceRule } from '@/types/rider'
import { checkSteps, fillSteps, findFault, readRule } from './priceRule'

type Id = number | string
/** Each step is given as its start, its end or raise, and its amount. */
const ruleOf = (base_distance: Id, out: Id[][], weight: Id[][] = [['', '', '']]) =>
  readRule({
    base_distance,
    out: out.map(([out_distance, out_raise, out_amount]) => ({ out_distance, out_raise, out_amount })),
    weight: weight.map(([out_weight, out_weight_raise, out_weight_amount]) => ({
      out_weight,
      out_weight_raise,
      out_weight_amount,
    })),
  } as Partial<RiderPriceRule>)

describe('steps of the way', () => {
  const further = '距离加价规则设置错误'
  const ranges = '区间加价规则设置错误'
  // The columns are the name, the price type, the base distance, the steps, the expected message
  // and the steps as the check leaves them. Type 1 pays per further distance, type 2 by ranges,
  // and 0 stands for a type not known yet. In the overlap case, the range from 5 to 5 loses its
  // end, as 5 is not above 5, and its start, as the range before runs to 6. Among the rising
  // starts, '10' follows '3', which a comparison as text would refuse.
  test.each<[string, PriceType, Id, Id[][], string | undefined, Id[][]]>([
    ['it may be left out', 1, '3', [['3', '', '']], undefined, [['3', '', '']]],
    ['but not in part', 1, '3', [['3', '', '1.5']], further, [['3', '', '1.5']]],
    ['nor the price of a range', 2, '3', [['3', '6', '']], ranges, [['3', '6', '']]],
    ['and ranges not at all', 2, '3', [['3', '', '']], ranges, [['3', '', '']]],
    [
      'nor a later step',
      1,
      '3',
      [
        ['3', '1', '1'],
        ['5', '', ''],
      ],
      further,
      [
        ['3', '1', '1'],
        ['5', '', ''],
      ],
    ],
    ['a 0 is no gap, typed or stored', 1, 0, [[0, '1', 0]], undefined, [[0, '1', 0]]],
    ['one that was left out at first isn’t paid for 0 km', 1, 3, [[3, 0, '1.5']], further, [[3, '', '1.5']]],
    ['a typed 0 is a start', 1, '0', [['0', '1', '1']], undefined, [['0', '1', '1']]],
    ['none starts within the base distance', 1, '3', [['2', '1', '1']], further, [['', '1', '1']]],
    [
      'starts rise as numbers',
      1,
      '3',
      [
        ['3', '1', '1'],
        ['10', '1', '2'],
        ['10', '1', '3'],
      ],
      further,
      [
        ['3', '1', '1'],
        ['10', '1', '2'],
        ['', '1', '3'],
      ],
    ],
    [
      'ranges may touch',
      2,
      3,
      [
        ['3', '10', '5'],
        ['10', '12', '8'],
      ],
      undefined,
      [
        ['3', '10', '5'],
        ['10', '12', '8'],
      ],
    ],
    [
      'ranges never overlap, nor end before they start',
      2,
      3,
      [
        ['3', '6', '5'],
        ['5', '5', '8'],
      ],
      ranges,
      [
        ['3', '6', '5'],
        ['', '', '8'],
      ],
    ],
    [
      'before the price type is known ranges are not looked at',
      0,
      3,
      [['3', '1', 1]],
      undefined,
      [['3', '1', 1]],
    ],
    ['which then are what the message speaks of', 0, 3, [['2', '1', 1]], ranges, [['', '1', 1]]],
  ])('%s', (_rule, type, base, steps, fault, left) => {
    const rule = ruleOf(base, steps)
    expect(checkSteps(rule, type).out).toBe(fault)
    // `Object.values` keeps the order in which `ruleOf` sets the fields: start, end or raise,
    // amount.
    expect(rule.out.map((step) => Object.values(step))).toEqual(left)
  })
})

test('a second step of the load begins above the first, and leaves the way alone', () => {
  const rule = ruleOf(
    '3',
    [['3', '1', '1']],
    [
      ['', '', ''],
      ['', '1', '1'],
    ],
  )
  // The second step lacks its start, so it is refused. The first is wholly empty and passes as
  // left out; the way gets no entry at all.
  expect(checkSteps(rule, 1)).toEqual({ weight: '重量加价规则设置错误' })
  expect(rule.weight.map((step) => Object.values(step))).toEqual([
    ['', '', ''],
    ['', '1', '1'],
  ])
})

// A step is refused if it is filled in part, or if it pays an amount for every further 0 kg, as 5,
// 0, '2' would. Three zeros pass, since that is how a surcharge that was left out is saved.
test.each([
  [['', '', ''], undefined],
  [['5', '1', ''], '重量加价规则设置错误'],
  [['', '1', '2'], '重量加价规则设置错误'],
  [['0', '1', '2'], undefined],
  [[0, 0, 0], undefined],
  [[5, 0, '2'], '重量加价规则设置错误'],
])('a surcharge for the load of %j: %s', (step, fault) =>
  expect(checkSteps(ruleOf('3', [['3', '', '']], [step]), 1).weight).toBe(fault),
)

// The start of the way stays '3', because `fillSteps` fills only the raise and the amount there;
// for the load it fills the start, too.
test('surcharges that were left out are saved as 0', () => {
  const rule = ruleOf('3', [['3', '', '']])
  fillSteps(rule)
  expect([rule.out, rule.weight]).toEqual([
    [{ out_distance: '3', out_raise: 0, out_amount: 0 }],
    [{ out_weight: 0, out_weight_raise: 0, out_weight_amount: 0 }],
  ])
})

test.each([
  ['steps', []],
  ['their start', [{ out_distance: '', out_raise: '', out_amount: '' }]],
])('a rule that came without %s gets one of each, from its base distance on', (_, out) => {
  // The undefined weight overrides the empty list among the defaults, so `readRule` has to cope
  // with a missing list as well as an empty one.
  const rule = readRule({ id: 7, base_distance: 4, out, weight: undefined })
  expect(rule).toMatchObject({
    id: 7,
    out: [{ out_distance: 4, out_raise: '' }],
    weight: [{ out_weight: '' }],
  })
})

// The times are checked before the prices, so an empty rule is told about its start time first. A
// base amount of 0 as a number counts as empty, while the typed text '0' is accepted as a price.
test.each([
  [{}, false, '请选择开始时间'],
  [{ start_time: '08:00' }, false, '请选择结束时间'],
  [{ base_distance: '3' }, true, '请完善基础价格'],
  [{ base_distance: '3', base_amount: 0 }, true, '请完善基础价格'],
  [{ base_distance: '3', base_amount: '0' }, true, undefined],
  [{ base_distance: '3', base_amount: '5', start_time: '08:00', end_time: '09:00' }, false, undefined],
])('%o, default %s: %s', (typed, isDefault, fault) =>
  expect(findFault(readRule(typed), isDefault)).toBe(fault),
)
