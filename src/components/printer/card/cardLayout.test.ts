/*
 * Checks the arithmetic of greeting cards with plain values, without drawing anything. Most cases
 * start from one whole card of 90 by 140 mm with margins of 10, and change its style or size.
 * Numbers are given partly as strings, since the settings may hold either and the functions have
 * to convert them.
 */
import { expect, test } from 'vitest'
import {
  addedSize,
  fontsOf,
  getTextAlign,
  layCard,
  marginsOf,
  printedTexts,
  sizeOf,
  withChanges,
} from './cardLayout'

const margins = { margin_top: '10', margin_right: 10, margin_bottom: 10, margin_left: 10 }
const card = { width: '90', height: 140, style: 1, ...margins }

// The scale is 355 / (90 * 3.7794), rounded to 1.04, and the height 1.04 * 140 * 3.7794, cut to
// 550. A margin of 10 mm becomes 39.31 pixels. On a half card the inset at the fold is half the
// side plus 26: 355 / 2 + 26 = 203.5, or 550 / 2 + 26 = 301.
test.each([
  [1, undefined, {}],
  ['2', 'upright', { right: 203.5 }],
  [3, 'upright', { left: 203.5 }],
  [4, 'level', { bottom: 301 }],
  [5, 'level', { top: 301 }],
])('a card of style %s fills the width of the screen', (style, fold, changed) => {
  const insets = { top: 39.31, right: 39.31, bottom: 39.31, left: 39.31, ...changed }
  expect(layCard({ ...card, style }, 355)).toEqual({ scale: 1.04, width: 355, height: 550, insets, fold })
})

// An empty width gives an infinite scale, which is greater than 0 and needs a check of its own.
// Two negative sides give a positive height, so there the scale has to be tested.
test.each([{}, { width: '', height: 140 }, { width: 90, height: 0 }, { width: -90, height: -140 }])(
  'there is no card of the size %o',
  (size) => expect(layCard(size, 355)).toBeUndefined(),
)

// A single text ignores `is_right`; among several it wins even over `text_align`. The last text
// goes to the right from three texts on, so the second of two stays justified.
test.each([
  [[{}], ['justify']],
  [[{ is_right: 1 }], ['justify']],
  [
    [{}, {}],
    ['left', 'justify'],
  ],
  [
    [{ is_right: 1, text_align: 'left' }, {}],
    ['right', 'justify'],
  ],
  [
    [{}, {}, { text_align: 'center' }, {}],
    ['left', 'justify', 'center', 'right'],
  ],
])('texts %j are aligned %j', (texts, expected) => {
  const items = texts.map((own) => ({ text: '', font_size: 20, ...own }))
  expect(items.map((item, index) => getTextAlign(item, index, items.length))).toEqual(expected)
})

// Size 7 is the seventh HTML size, 48, unless the maximum cuts it to 40. Size 1 is 10 and is
// raised to the minimum of 14. 26 is beyond the table and counts as pixels.
test.each([
  [{ font_size: '7', min_font_size: 14 }, 48],
  [{ font_size: 7, max_font_size: '40' }, 40],
  [{ font_size: 1, min_font_size: '14' }, 14],
  [{ font_size: 26 }, 26],
])('with the settings %j an added text is %s pixels high', (settings, size) =>
  expect(addedSize(settings)).toBe(size),
)

// 100 / 1.04 gives 96.15, and a place above the content area becomes 0. The first line stays bare,
// each further one gets a div, and fields such as `from` are kept.
test('texts are printed from top to bottom, in the card’s own pixels', () => {
  const own = { font_size: 20, from: 'the service' }
  const texts = [
    { key: 1, item: { ...own, text: 'a\nb\nc' }, y: 100 },
    { key: 2, item: { ...own, text: 'd<br>e' }, y: -20 },
  ]
  expect(printedTexts(texts, 1.04)).toEqual([
    { ...own, text: 'd<br>e', offset: { x: 0, y: 0 } },
    { ...own, text: 'a<div>b</div><div>c</div>', offset: { x: 0, y: 96.15 } },
  ])
})

// Styles 4 and 5 take the margin of the opposite edge: 140 / 2 + 10 from the top is 80, and 70 + 5
// from the bottom is 75.
test.each([
  [2, { margin_right: 55 }],
  [3, { margin_left: 55 }],
  [4, { margin_bottom: 80 }],
  [5, { margin_top: 75 }],
  [1, { margin_top: 10, margin_right: 10, margin_bottom: 10, margin_left: 10 }],
])('style %i brings its margins', (style, expected) =>
  expect(marginsOf({ ...card, style, margin_bottom: '5' })).toEqual(expected),
)

test('a size of one’s own starts as a whole card', () => {
  expect(sizeOf({ value: '0', text: '' })).toEqual({ width: 90, height: 140, style: 1 })
  expect(sizeOf({ value: 2, text: '', extra_data: { width: 100, height: 150 } })).toEqual({
    width: 100,
    height: 150,
  })
})

test.each([
  // A size of the merchant's own begins as a whole card with the usual margins.
  [{ value: 0 }, 4, { width: 90, height: 140, style: 1, margin_bottom: 10 }],
  // The margin keeps texts off the card's other half, whose size has changed as well.
  [{ value: 3, extra_data: { width: 140, height: 90 } }, 4, { width: 140, height: 90, margin_bottom: 55 }],
  [{ value: 3, extra_data: { width: 140, height: 90 } }, 2, { width: 140, height: 90, margin_right: 80 }],
])('the size %j changes the margins of style %i', (size, style, expected) => {
  // The margin at the fold moves by half the change of its side. In style 4 it starts at 80, and
  // the height shrinks from 140 to 90, so 80 - 25 = 55; in style 2 it is 55 + 25 = 80.
  const former = { ...card, style, ...marginsOf({ ...card, style }) }
  expect(sizeOf({ text: '', ...size }, former)).toMatchObject(expected)
})

// A table's key is the font's value. An empty key falls back to the family, as a list entry
// without `value` does.
test.each([
  [{ kai: { text: '楷体', url: '/k' }, '': { name: '宋体', family: 'song' } }],
  [
    [
      { value: 'kai', text: '楷体', url: '/k' },
      { name: '宋体', family: 'song' },
    ],
  ],
])('fonts come as a table or as a list', (fonts) =>
  expect(fontsOf(fonts)).toEqual([
    { text: '楷体', value: 'kai', url: '/k' },
    { text: '宋体', value: 'song', url: undefined },
  ]),
)

const whole = { ...card, card_size: 1, font_size: 5 }
const half = {
  width: 140,
  height: 90,
  style: 4,
  margin_top: 5,
  margin_bottom: 50,
  card_size: 3,
  font_size: 7,
}
// Values are compared as text, so 10 equals the stored '10' and the new layout's 5 wins. A changed
// width brings along the whole shape and all margins, but the font size still comes from the new
// layout.
test.each([
  ['nothing but a value typed again', { margin_top: 10 }, {}],
  ['the font size', { font_size: 6 }, { font_size: 6 }],
  ['a margin', { margin_top: '12' }, { margin_top: '12' }],
  ['the size, on which the margins depend', { width: '100' }, { ...whole, width: '100', font_size: 7 }],
])('what was changed stays when another shop’s layout comes: %s', (_, changed, kept) => {
  expect(withChanges(half, { ...whole, ...changed }, whole)).toEqual({ ...half, ...kept })
})
