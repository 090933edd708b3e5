/*
 * Checks the helpers for copying, comparing, merging and calculating, and those that even out the
 * forms in which the service sends lists. The tables hold one case per row, with the expected
 * result last.
 */
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import {
  count,
  deepClone,
  deepCompare,
  deepMerge,
  isObjectValueEqual,
  listOf,
  partsOf,
  withLists,
} from './data'

test('a copy shares nothing but picked files', () => {
  const file = new File([''], 'a.jpg')
  const source = { at: new Date(0), rows: reactive([{ id: 1 }]), file, none: null }
  const copy = deepClone(source)
  expect(copy).toEqual(source)
  expect(copy.file).toBe(file)
  // Changes the copy at two depths, in a row and in a date; the source must show neither.
  copy.rows[0]!.id = 2
  copy.at.setTime(5)
  expect(source).toMatchObject({ at: new Date(0), rows: [{ id: 1 }] })
})

// Both records in the `undefined` row have one field, and reading the absent one also gives
// undefined, so only the `hasOwn` check tells them apart.
test.each([
  [{ a: 1, b: { c: [2] } }, { b: { c: [2] }, a: 1 }, true],
  [{ a: 1 }, { a: '1' }, false],
  [{ a: null }, { a: {} }, false],
  [{ a: undefined }, { b: undefined }, false],
  [{ a: 1 }, { a: 1, b: 2 }, false],
  [[], {}, false],
])('equal fields: %j and %j', (a, b, isEqual) => {
  expect(isObjectValueEqual(a, b)).toBe(isEqual)
  expect(isObjectValueEqual(b, a)).toBe(isEqual)
})

// Dates are compared by their text, which ends at whole seconds, so 1 ms and 2 ms are alike.
test.each([
  [[1, 2], [2, 1], false],
  [{ a: Number.NaN }, { a: Number.NaN }, true],
  [new Date(2024, 1, 1, 0, 0, 0, 1), new Date(2024, 1, 1, 0, 0, 0, 2), true],
  [new Date(0), {}, false],
  [/a/g, /a/, false],
  [1, '1', false],
])('alike: %s and %s', (x, y, isAlike) => {
  expect(deepCompare(x, y)).toBe(isAlike)
})

test('whatever the service sends for no rows is an empty list', () => {
  expect([undefined, '', {}, []].map((data) => listOf(data))).toEqual([[], [], [], []])
  expect(listOf([{ id: 0 }, null])).toEqual([{ id: 0 }])

  const record = { full: [null], text: '', record: {}, missing: undefined, other: '' }
  // Strict, because `toEqual` would treat an undefined `missing` like an absent field.
  expect(withLists(record, 'full', 'text', 'record', 'missing')).toStrictEqual({
    full: [null],
    text: [],
    record: [],
    missing: undefined,
    other: '',
  })
})

test.each([
  ['12', ['12']],
  [12, ['12']],
  ['12,,7', ['12', '7']],
  [
    [12, 7],
    [12, 7],
  ],
  ['', []],
  ['0', []],
  [0, []],
  [null, []],
  [{}, []],
])('a list that comes as %j is %j', (value, parts) => expect(partsOf(value)).toEqual(parts))

test('merging goes into records and lists', () => {
  const target = { a: { b: 1, c: 2 }, list: [1, 2], text: 'kept', out: 1 }
  // Lists merge by index, so a longer target would keep its tail. The last argument, false, keeps
  // "kept" from being replaced by the empty text.
  deepMerge(target, { a: { b: 3 }, list: [5, 6, 7], text: '', out: 2 }, ['out'], false)
  expect(target).toEqual({ a: { b: 3, c: 2 }, list: [5, 6, 7], text: 'kept', out: 1 })
  // `JSON.parse` creates a real field named `__proto__`; merging into it would change every
  // object's prototype.
  deepMerge({}, JSON.parse('{"__proto__":{"tainted":1}}'))
  expect('tainted' in {}).toBe(false)
})

test('decimal arithmetic leaves no binary remainders', () => {
  expect(count.add(0.1, 0.2)).toBe(0.3)
  expect(count.subtraction(1.1, 0.99)).toBe(0.11)
  // Plain 1.15 * 100 gives 114.99999999999999. Here it is 115 * 100 / (100 * 1).
  expect(count.multiplication(1.15, 100)).toBe(115)
  expect(count.division(0.3, 0.1)).toBe(3)
})
