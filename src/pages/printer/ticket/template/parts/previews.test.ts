/*
 * Mounts previews and compares their text, then checks the styles that `styleOf` derives from a
 * line's properties. `draw` builds a module from bare properties, so a test names just the lines
 * it is about. The expected words are those of the sample order that the previews have built in.
 */
import { createApp, h } from 'vue'
import { expect, test } from 'vitest'
import type { ModuleProperties, TemplateModule } from '@/types/ticket'
import { styleOf, type Look } from './look'
import { tplMaps } from './previews'

/**
 * The ticket type is fixed to 'houchu', which is why the coupons preview reads 后厨联.
 */
function draw(type: string, lines: Record<string, ModuleProperties> = {}) {
  const child = Object.entries(lines).map(([field, properties]) => [
    field,
    { name: field, field, properties },
  ])
  const item: TemplateModule = { type, name: '', is_show: 1, sort: 1, child: Object.fromEntries(child) }
  const root = document.createElement('div')
  createApp(() => h(tplMaps[type]!, { item, type: 'houchu' })).mount(root)
  return root.textContent.replaceAll(/\s/g, '')
}

test('customers are masked unless they may be printed in full', () => {
  // The pattern is open at its end because further numbers follow the first one.
  expect(draw('mobile', { mobile_info: { is_plaintext: 0 } })).toMatch(/^手机号码:100\*{4}5678/)
  expect(draw('mobile', { mobile_info: { is_plaintext: 1 } })).toMatch(/^手机号码:10012345678/)
  const distance = { is_show: 1 }
  expect(draw('user', { distance, user_info: { is_plaintext: 1 } })).toMatch(
    /^高新区青禾大厦D座705（3.8公里）/,
  )
  // Without `is_plaintext` the address and the distance are masked, just as with 0.
  expect(draw('user', { distance, user_info: {} })).toMatch(/^高新区青禾大厦D座\*{3}（\*\.\*公里）/)
})

test('a ticket names its copy, and has only the barcodes that are on', () => {
  expect(draw('coupons')).toBe('后厨联')
  const shown = { is_show: 1 }
  expect(draw('barcode', { barcode: shown, velmora_barcode: shown })).toBe('3977952842803240Med64a23cc61f67')
  expect(draw('barcode', { barcode: { is_show: 0 } })).toBe('')
})

const columns = (...value: number[]) => ({ tpl: { value, option: [] } })
const shown = { is_show: 1 }
// The total counts pieces, not rows: 5 and 1 give 【x6】.
test.each<[Record<string, ModuleProperties>, string]>([
  [{ goods_list: columns(1), show_goods: shown }, '芒果千层蛋糕/切角x133豆乳糕【x5】48'],
  [{ goods_list: columns(2, 3, 4), show_goods: shown }, '芒果千层蛋糕/切角x123豆乳糕【x5】38合计【x6】73'],
  [
    { goods_list: columns(3), goods_sort: { rank: 1 }, goods_number: shown, show_goods: shown },
    '1.豆乳糕【x5】2.芒果千层蛋糕/切角x1合计【x6】',
  ],
  [{ upc: shown, sku_code: shown, gift: shown }, 'UPC:12345UPC:23456赠送饮料1份x1'],
])('goods with %j', (lines, text) => expect(draw('goods', lines)).toBe(`商品${text}`))

// Size code 4 has no entry in the three default sizes and falls back to `otherSize`. Weight and
// alignment need both the property and the look: `font_weight: 1` stays normal without `weight`.
test.each<[ModuleProperties, Look, object]>([
  [{ font_size: 3, font_weight: 1, font_color: 2 }, {}, { fontSize: '1.2rem', fontWeight: 'normal' }],
  [{ font_size: 4, font_weight: 1 }, { weight: true }, { fontSize: '0.7rem', fontWeight: 'bold' }],
  [{ font_size: 4 }, { otherSize: 1 }, { fontSize: '1rem' }],
  [{ font_color: 2, align: 3 }, { black: '#000000' }, { color: 'var(--red, #000000)', textAlign: undefined }],
  [
    { font_color: 1, align: 3 },
    { black: '#000000', align: true },
    { color: '#000000', textAlign: 'right' },
  ],
])('a line set to %j that follows %j', (properties, look, style) => {
  // A row names just the styles it is about; the others aren't compared.
  expect(styleOf({ name: '', field: '', properties }, look)).toMatchObject(style)
})
