/*
 * Checks how a stored line becomes an editable one, which lines can't be sent, and how a line is
 * sent. Most cases start from the same stored line with a stock of 12.
 */
import { expect, test } from 'vitest'
import { faultOf, readLine, sentLine, uncountedIn, type LinesKind } from './lines'

const stored = { id: 7, goods_id: 8, number: '12', fee: '3.5' }

test.each<[LinesKind, boolean, number]>([
  ['buy', true, 0],
  ['location', true, 0],
  ['check', true, 12],
  ['check', false, 0],
  ['supplierForm', false, 12],
])('a line of "%s" (what there is may be seen: %s) begins with %d', (kind, isOpenCount, number) =>
  expect(readLine(stored, kind, isOpenCount)).toMatchObject({ number, totalNumber: 12, fee: 3.5 }),
)

// For shift and refund the entered 50 is cut to the stock of 12; out and in keep it.
test('what was entered stays, but no more is transferred or returned than there still is', () => {
  const again = { ...stored, entered: { number: 50 } }
  const numbers = (['shift', 'refund', 'out', 'in'] as const).map(
    (kind) => readLine(again, kind, true).number,
  )
  expect(numbers).toEqual([12, 12, 50, 50])
})

// With a stock of -3 the upper limit alone would give -3, so the result is raised to 0.
test('what was sold before it came in is neither transferred nor returned', () => {
  const begun = (['shift', 'refund'] as const).map(
    (kind) => readLine({ ...stored, number: -3 }, kind, true).number,
  )
  expect(begun).toEqual([0, 0])
})

test.each<[LinesKind, number, number, string | undefined]>([
  ['buy', 1, 0, '数量和单价不能为0'],
  ['buy', 1, -1, '数量和单价不能为0'],
  ['refund', 0, 1, '数量和单价不能为0'],
  ['in', 1, 1, undefined],
  ['shift', 0, 0, '调拨数量不能为0'],
  ['shift', 1, 0, undefined],
  ['check', 0, 0, undefined],
])('"%s" with quantity %d and price %d: %s', (kind, number, unit_price, fault) => {
  const line = { ...readLine(stored, kind, false), number, unit_price }
  expect(faultOf([line], kind)).toBe(fault)
})

// In a blind count the first line starts at 0 against a stock of 12 and is told; the second has 0
// on both sides, and the third was entered as 0. In an open count the first starts at 12, so
// nothing differs.
test('a blind count tells what nobody has counted, but not what has run out', () => {
  const begun = [stored, { ...stored, number: 0 }, { ...stored, entered: { number: 0 } }]
  const count = (isOpen: boolean) => uncountedIn(begun.map((line) => readLine(line, 'check', isOpen)))
  expect([count(false), count(true)]).toEqual([1, 0])
})

// 200 × 0.0455 = 9.1 is the amount. fee is the typed price, not the stored 3.5.
test('what is sent costs the whole product, in yuan', () => {
  const line = { ...readLine(stored, 'buy', false), number: 200, unit_price: '0.0455' }
  expect(sentLine(line)).toEqual({
    id: 7,
    goods_id: 8,
    number: 200,
    amount: 9.1,
    fee: 0.0455,
    supplier: '0',
  })
})
