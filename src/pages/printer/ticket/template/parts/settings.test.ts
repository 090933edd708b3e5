/*
 * Checks which rows of settings the lines of a module lead to, and the rules for changing values:
 * columns, barcodes and the typed width. `groupsOf` derives its rows mainly from which properties
 * exist, so `moduleOf` takes bare properties and the values matter little. The rows are then
 * flattened to titles and compared as one text.
 */
import { expect, test } from 'vitest'
import type { ModuleProperties, TemplateModule } from '@/types/ticket'
import { groupsOf, hasText, readRatio, showLine, toggleColumn } from './settings'

/** A module whose lines have the same names as their fields. */
function moduleOf(type: string, lines: Record<string, ModuleProperties>): TemplateModule {
  const child = Object.entries(lines).map(([field, properties]) => [
    field,
    { name: field, field, properties },
  ])
  return { type, name: type, is_show: 1, sort: 1, child: Object.fromEntries(child) }
}

const text = { font_size: 1, font_color: 1, font_weight: 0 }

// `show_goods` gives no row, as it isn't among the lines that can be switched off. The weight of
// `goods_list` comes last, behind the rows of the other lines.
test.each<[string, Record<string, ModuleProperties>, string]>([
  ['no', { order_no: text }, '文字大小 文字颜色 文字加粗'],
  ['mobile', { mobile_info: { is_plaintext: 0 } }, '显示顾客完整电话'],
  ['user', { user_info: { is_plaintext: 0 }, distance: { is_show: 0 } }, '显示顾客完整地址 distance'],
  ['greeting', { greeting: { content: '', align: 1 } }, '文字布局 +'],
  ['greeting', { greeting: { content: '', is_show: 0 } }, ''],
  ['qrcode', { qrcode: { content: '', is_show: 0 } }, '+'],
  ['picture', { picture: { content: '', print_ratio: 50 } }, ''],
  [
    'goods',
    {
      goods_list: { tpl: { value: [], option: [] }, font_size: 1, font_weight: 1 },
      goods_sort: { rank: 0 },
      show_goods: { is_show: 1 },
      upc: { is_show: 1 },
    },
    'goods_list 文字大小 商品排序 upc 文字加粗',
  ],
])('of %s with %j can be set, with + for a text: %s', (type, lines, rows) => {
  const titles = groupsOf(moduleOf(type, lines), true).flatMap(({ child, controls }) => [
    ...controls.map(({ title }) => title),
    ...(hasText(child) ? ['+'] : []),
  ])
  expect(titles.join(' ')).toBe(rows)
})

test('colours are offered only where printers have them', () => {
  const [group] = groupsOf(moduleOf('no', { order_no: text }), false)
  // `font_color` is among the properties, yet it gets no row.
  expect(group!.controls.map(({ property }) => property)).toEqual(['font_size', 'font_weight'])
})

// Column 1 stands alone: a tap on it drops 2, 3 and 4, and a tap on 4 drops it. The last column
// can be removed too, and an empty text counts as no columns.
test.each([
  [[2, 3], 3, [2]],
  [[2, 3, 4], 1, [1]],
  [[1], 4, [4]],
  [[1], 1, []],
  ['' as never, 4, [4]],
])('of the columns %j a tap on %i leaves %j', (chosen, code, left) => {
  expect(toggleColumn(chosen, code)).toEqual(left)
})

test('one barcode at most is printed', () => {
  const module = moduleOf('barcode', { barcode: { is_show: 1 }, velmora_barcode: { is_show: 0 } })
  const shown = () => Object.values(module.child!).map(({ properties }) => !!properties.is_show)
  showLine(module, 'velmora_barcode', true)
  expect(shown()).toEqual([false, true])
  // Switching a barcode off doesn't bring the other one back, so none may be left.
  showLine(module, 'velmora_barcode', false)
  expect(shown()).toEqual([false, false])
})

// Limits apply to the digits before the point: '150' becomes 100 and '0' becomes 1.
test.each([
  ['150', '100'],
  ['0', '1'],
  ['07', '7'],
  ['5o', '5'],
  ['12.5', '12.'],
  ['abc', ''],
])('a width typed as %s becomes %s', (typed, ratio) => expect(readRatio(typed)).toBe(ratio))
