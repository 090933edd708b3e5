/*
 * Checks, with tables of stored values, which text a settings row shows and what is sent when its
 * sheet is confirmed. The second table feeds the result of `choicesOf` straight into `changeOf`,
 * so it covers a sheet that is confirmed untouched.
 */
import { describe, expect, test } from 'vitest'
import type { ProviderSetting, SettingItem } from '@/types/logisticSetting'
import { changeOf, choicesOf, choiceText } from './settingItems'

const details = (field: string) => [{ name: '尺寸', field, options: [{ name: '大', value: 2 }] }]
/**
 * The values mix numbers and text, as answers may. 丙 has no field of its own, and 甲 alone has
 * details.
 */
const options = [
  { name: '甲', value: 1, field: 'extra_is_direct', children: details('size') },
  { name: '乙', value: 2, field: 'extra_is_cake' },
  { name: '丙', value: '3' },
]
const item = (type: string, more: Partial<SettingItem> = {}): SettingItem => ({
  type,
  field: 'way',
  options,
  ...more,
})

describe('what a row shows', () => {
  // For '1,2' a multiSelect looks for one option with that whole value and finds none. A checkbox
  // splits '3,1' and filters the options, hence 甲 before 丙.
  test.each<[string, SettingItem, ProviderSetting[string], string]>([
    ['a number that came as text', item('select'), '2', '乙'],
    ['its own value in place of 0', item('select', { value: 3 }), 0, '丙'],
    ['its own value in place of nothing', item('checkbox', { value: '1' }), undefined, '甲'],
    ['one of several', item('multiSelect'), '1', '甲'],
    ['no text for two of them', item('multiSelect'), '1,2', ''],
    ['all that are ticked, in the order of the options', item('checkbox'), '3,1', '甲,丙'],
    ['a single tick that came as a number', item('checkbox'), 2, '乙'],
    ['nothing without options', item('select', { options: undefined }), 1, ''],
    ['nothing of options that come as a record', item('select', { options: { 1: '甲' } }), 1, ''],
  ])('%s', (_name, row, stored, text) => expect(choiceText(row, { way: stored })).toBe(text))
})

describe('what is sent when the sheet is confirmed', () => {
  // Fields and values are joined in the same order, so an empty value must keep its place: way 1,
  // no package and size 2 give '1,,2'. With nothing chosen in a multiSelect, the row's field goes
  // alone, even if there is a package. A tick at 0 survives because the text '0' is truthy.
  test.each<[string, SettingItem, ProviderSetting, { field: string; val: string }]>([
    [
      'a choice goes with its package and details',
      item('select', { service_pkg: undefined }),
      { way: 1, size: 2 },
      { field: 'way,service_pkg,size', val: '1,,2' },
    ],
    [
      'those of its own value, while none is stored',
      item('select', { value: 1 }),
      { way: '' },
      { field: 'way,size', val: ',' },
    ],
    ['several', item('multiSelect'), { way: '1,2' }, { field: 'way', val: '1,2' }],
    ['none of several', item('multiSelect', { service_pkg: 'a' }), { way: -1 }, { field: 'way', val: '' }],
    [
      'ticks are saved in the fields of their options',
      item('checkbox'),
      { way: '2,1' },
      { field: 'extra_is_cake,extra_is_direct', val: '2,1' },
    ],
    ['one without a field, in that of the row', item('checkbox'), { way: 3 }, { field: 'way', val: '3' }],
    ['nothing stored', item('checkbox'), {}, { field: 'way', val: '' }],
    ['a tick at 0', item('checkbox'), { way: 0 }, { field: 'way', val: '0' }],
  ])('%s', (_name, row, setting, change) => expect(changeOf(row, choicesOf(row, setting))).toEqual(change))
})
